import { Component, inject } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { dealerMenu, groupByArea } from '@app/menu';
import { readChoices } from '@app/services/server/choices';
import { DealerSession } from '@app/services/session/dealer-session';
import { Session } from '@app/services/session/session';
import { MenuTilesComponent } from '../../shared/menu-tiles.component';

const thisPage = 'EsimMenus';
const backOfficePages = Object.keys(dealerMenu).filter(name => dealerMenu[name].isBackOffice && name !== thisPage);

/**
 * Menu of the eSIM pages listed in the login response. If it doesn't list any, the back office gets all other
 * back-office pages instead.
 */
@Component({
  selector: 'app-esim-dashboard',
  imports: [MenuTilesComponent, PageComponent],
  template: `
    <app-page heading="Esim Menus">
      @for (area of areas; track area.name) {
        <section>
          <h2>{{ area.name }}</h2>
          <app-menu-tiles [label]="area.name" [names]="area.names" />
        </section>
      } @empty {
        <p>Your login has no eSIM menus.</p>
      }
    </app-page>
  `,
  styles: `
    section {
      max-width: 1200px;
      margin: 0 auto 24px;
    }

    h2 {
      margin-bottom: 8px;
    }
  `,
})
export class EsimDashboardPage {
  private readonly pagesOfLogin = readChoices(inject(Session).getData('esimdashboardmenu'))?.filter(
    name => name in dealerMenu,
  );
  private readonly defaultPages = inject(DealerSession).isBackOffice ? backOfficePages : [];

  /**
   * The pages, grouped by area. Falls back to the default pages if the login response doesn't list any that we know.
   */
  protected readonly areas = groupByArea(this.pagesOfLogin?.length ? this.pagesOfLogin : this.defaultPages);
}
