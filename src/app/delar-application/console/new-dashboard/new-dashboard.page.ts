import { Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { GaugeComponent } from '@app/blocks/chart/gauge.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { DealerSession } from '@app/services/session/dealer-session';
import { AssetList } from '@app/services/session/login-response';
import { MenuTilesComponent } from '../../shared/menu-tiles.component';

const menuNames = [
  'Company',
  'Subscription',
  'SalesReport',
  'CompanyCreation',
  'DealerCreation',
  'VehicleCreation',
  'DeviceActivation',
];

const countersHiddenOnPhones = ['Online', 'Offline'];

const counters: { name: string; list: AssetList; route?: string }[] = [
  { name: 'Total', list: 'All' },
  { name: 'Online', list: 'Online' },
  { name: 'Offline', list: 'Offline' },
  { name: 'Stocks', list: 'Stocks', route: '/stocks' },
  { name: 'Expiry', list: 'Expiry' },
];

/**
 * Whether the window is as narrow as a phone. The breakpoint is lower than the one for the phone layout, because small
 * tablets use that layout, too.
 */
const isPhone = () => matchMedia('(max-width: 599px)').matches;

/** The dealer's start page, with device counts and links to the most common tasks. */
@Component({
  selector: 'app-new-dashboard',
  imports: [GaugeComponent, IonIcon, MenuTilesComponent, PageComponent, RouterLink],
  templateUrl: './new-dashboard.page.html',
  styleUrl: './new-dashboard.page.css',
})
export class NewDashboardPage {
  private readonly session = inject(DealerSession);
  private readonly dealer = this.session.dealer;

  protected readonly companyName = this.dealer.companyName;
  protected readonly tileNames = [...menuNames, ...(this.session.isBackOffice ? ['EsimMenus'] : [])];
  protected readonly deviceCount = this.dealer.assets.All.length;
  protected readonly counters = counters
    .filter(({ name }) => !isPhone() || !countersHiddenOnPhones.includes(name))
    .map(({ name, list, route = `/assert-status-list/${list}` }) => ({
      name,
      route,
      count: this.dealer.assets[list].length,
    }));
}
