import { inject, Injectable } from '@angular/core';
import { FleetSession } from './fleet-session';
import { assetLists, DealerLogin } from './login-response';
import { manufacturer } from './manufacturer';
import { Session } from './session';

/** The dealer who is logged in. `FleetSession` ends this session too. */
@Injectable({ providedIn: 'root' })
export class DealerSession {
  private readonly fleetSession = inject(FleetSession);
  private readonly session = inject(Session);

  /** There is one behind the guard `dealerSession`; screens read it when they are created. */
  get dealer() {
    return this.session.adminLocalStorage.dealerLoginData!;
  }

  get isBackOffice() {
    return this.dealer.userId === manufacturer.userId;
  }

  /** The password stays in memory, apart from the answer that brought it. Some leave it out, and the typed one holds. */
  begin({ password, ...dealer }: DealerLogin & { password?: string | null }, typed: string) {
    const { session } = this;
    const { companyId, userId, logo } = dealer;
    // Some servers write it as a number.
    const companySuffix = String(dealer.companySuffix ?? '');
    this.fleetSession.leave();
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
    session.storageVariable.password = password || typed;
    // Servers write null in place of an empty list, or leave it out.
    const lists = assetLists.map(list => [list, dealer.assets?.[list] ?? []]);
    session.adminLocalStorage.dealerLoginData = { ...dealer, companySuffix, assets: Object.fromEntries(lists) };
  }

  /** Before something is deleted the dealer types the password again. */
  isPassword(typed: string) {
    const held = this.session.storageVariable.password;
    return !!held && typed === held;
  }

  /** Whoever has changed his own password types the new one from then on. */
  updatePassword(userId: string, password: string) {
    if (userId === this.dealer.userId) this.session.storageVariable.password = password;
  }

  /** Takes a deleted device out of the lists, which are otherwise those of the login. */
  removeDevice(imeiNo: string) {
    const { assets } = this.dealer;
    for (const list of assetLists) assets[list] = assets[list].filter(device => device.imeiNo !== imeiNo);
  }
}
