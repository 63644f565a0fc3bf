import { Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { PageComponent } from '@app/blocks/page/page.component';
import { LiveFleet } from '@app/services/live-fleet';

/** How many vehicles are in which state, live. */
@Component({
  selector: 'app-dashboard',
  imports: [PageComponent, RouterLink],
  template: `
    <app-page heading="Dashboard">
      <div class="tiles">
        @for (tile of tiles(); track tile.status) {
          <a [routerLink]="['/tabs/gridview', tile.status === 'Total' ? 'All' : tile.status]">
            <strong>{{ tile.count }}</strong> {{ tile.status }}
          </a>
        }
      </div>
    </app-page>
  `,
  styleUrl: './dashboard.page.css',
})
export class DashboardPage {
  private readonly fleet = inject(LiveFleet);

  protected readonly tiles = computed(() =>
    Object.entries(this.fleet.counts()).map(([status, count]) => ({ status, count })),
  );
}
