import { Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { GaugeComponent } from '@app/blocks/chart/gauge.component';
import { LiveFleet } from '@app/services/live-fleet';
import { Session } from '@app/services/session';
import { statusSummary } from './status-summary';

/** How many vehicles are in which state, live. Each tile leads to its vehicles. */
@Component({
  selector: 'app-status-tiles',
  imports: [GaugeComponent, RouterLink],
  template: `
    @for (tile of tiles(); track tile.type) {
      <a
        [routerLink]="['/tabs/gridview', tile.filter]"
        [attr.aria-label]="fleet.known() ? tile.count + ' ' + tile.label : tile.label"
        [class.none]="!tile.count"
        [style.--gauge-colour]="tile.color"
        (click)="filterClick(tile.filter)"
      >
        <app-gauge [label]="tile.label" [part]="tile.count" [whole]="fleet.counts()['Total']" />
      </a>
    }
  `,
  styleUrl: './status-tiles.component.css',
  host: { '[class.unknown]': '!fleet.known()' },
})
export class StatusTilesComponent {
  protected readonly fleet = inject(LiveFleet);
  private readonly session = inject(Session);

  protected readonly tiles = computed(() => {
    this.session.writes();
    const counts = this.fleet.counts();
    const total = { type: 'Total', label: 'Total', filter: 'All', count: counts['Total'], color: 'var(--ink-faint)' };
    const statuses = statusSummary(counts, this.session.data('appSettings')?.statusColor);
    return [total, ...statuses.map(status => ({ ...status, filter: status.type }))];
  });

  protected filterClick(filter: string) {
    this.session.write('filterActive', filter);
  }
}
