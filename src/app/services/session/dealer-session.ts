import { inject, Injectable } from '@angular/core';
import { FleetSession } from './fleet-session';
import { assetLists, Assets, DealerLogin } from './login-response';
import { manufacturer } from './manufacturer';
import { Session } from './session';

/** The session of a dealer or the back office. It ends with `FleetSession.end`, like all sessions. */
@Injectable({ providedIn: 'root' })
export class DealerSession {
  private readonly fleetSession = inject(FleetSession);
  private readonly session = inject(Session);

  /** The dealer who is logged in. Only use it on pages behind the guard `dealerSession`, where it always exists. */
  get dealer() {
    return this.session.adminLocalStorage.dealerLoginData!;
  }

  get isBackOffice() {
    return this.dealer.userId === manufacturer.userId;
  }

  /** Starts the session. Servers may leave out the password in their response; then the typed one is kept in memory. */
  begin({ password, ...dealer }: DealerLogin & { password?: string | null }, typedPassword: string) {
    const { session } = this;
    const { companyId, userId, logo } = dealer;
    // Some servers send the suffix as a number.
    const companySuffix = String(dealer.companySuffix ?? '');
    this.fleetSession.tearDown();
    session.begin({
      companyId,
      corpId: companyId,
      pdfDownloadLogo: companyId,
      companySuffix,
      userId,
      userName: userId,
      mainMenu: dealer.mainmenu,
      esimremovemenu: dealer.esimremovemenu,
      esimdashboardmenu: dealer.esimdashboardmenu,
      zohoInvoice: dealer.zohoInvoice === undefined ? undefined : String(dealer.zohoInvoice),
      companyLogo: logo,
    });
    session.storageVariable.password = password || typedPassword;
    // Servers send `null` for an empty list, or leave it out.
    const assets = Object.fromEntries(assetLists.map(name => [name, dealer.assets?.[name] ?? []])) as Assets;
    session.adminLocalStorage.dealerLoginData = { ...dealer, companySuffix, assets };
  }

  /** Whether this is the dealer's password, which must be typed again before something is deleted. */
  isPassword(typedPassword: string) {
    const { password } = this.session.storageVariable;
    return !!password && typedPassword === password;
  }

  /** Keeps the new password of a user in memory, if that is the logged-in user. */
  updatePassword(userId: string, password: string) {
    if (userId === this.dealer.userId) this.session.storageVariable.password = password;
  }

  /** Removes a deleted device from the dealer's lists, because they are only loaded at the login. */
  removeDevice(imeiNo: string) {
    const { assets } = this.dealer;
    for (const list of assetLists) assets[list] = assets[list].filter(device => device.imeiNo !== imeiNo);
  }
}
