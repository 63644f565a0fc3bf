import { Component, inject } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { dealerMenu, underHeadings } from '@app/menu';
import { Session } from '@app/services/session/session';
import { MenuTilesComponent } from '../../shared/menu-tiles.component';

/** What the login may open of the eSIM side. */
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
  private readonly named = inject(Session).data('esimdashboardmenu') ?? [];

  protected readonly areas = underHeadings(Object.keys(dealerMenu).filter(name => this.named.includes(name)));
}
