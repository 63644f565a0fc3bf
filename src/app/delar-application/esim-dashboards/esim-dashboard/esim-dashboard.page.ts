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
 * Menu of the eSIM pages that the login response contains. If it contains none, the back office gets all of its pages.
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

  /** The pages under their headings. These are the default pages if the login response contains no known page. */
  protected readonly areas = groupByArea(this.pagesOfLogin?.length ? this.pagesOfLogin : this.defaultPages);
}
