import { inject, Injectable } from '@angular/core';
import { FleetSession } from './fleet-session';
import { assetLists, Assets, DealerLogin } from './login-response';
import { manufacturer } from './manufacturer';
import { Session } from './session';

/** The session of a dealer or the back office. To end it, call `FleetSession.end`, as for any other session. */
@Injectable({ providedIn: 'root' })
export class DealerSession {
  private readonly fleetSession = inject(FleetSession);
  private readonly session = inject(Session);

  /** The logged-in dealer. Only use this on pages behind the `dealerSession` guard, which ensures that there is one. */
  get dealer() {
    return this.session.adminLocalStorage.dealerLoginData!;
  }

  get isBackOffice() {
    return this.dealer.userId === manufacturer.userId;
  }

  /**
   * Starts the session. Keeps the dealer's password in memory. If the server's response doesn't include it, we use the
   * one that was typed.
   */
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

  /** Checks the password that dealers have to enter again before they delete a vehicle or company. */
  isPassword(typedPassword: string) {
    const { password } = this.session.storageVariable;
    return !!password && typedPassword === password;
  }

  /** After a password change, updates the password in memory if it belongs to the logged-in user. */
  updatePassword(userId: string, password: string) {
    if (userId === this.dealer.userId) this.session.storageVariable.password = password;
  }

  /** Removes a deleted device from the dealer's lists, which are only loaded at login. */
  removeDevice(imeiNo: string) {
    const { assets } = this.dealer;
    for (const list of assetLists) assets[list] = assets[list].filter(device => device.imeiNo !== imeiNo);
  }
}
