import { Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { GaugeComponent } from '@app/blocks/chart/gauge.component';
import { LiveFleet } from '@app/services/live/live-fleet';
import { Session } from '@app/services/session/session';
import { createStatusSummary } from './status-summary';

/** Tiles with the live number of vehicles in each status. Clicking a tile lists its vehicles. */
@Component({
  selector: 'app-status-tiles',
  host: { class: 'panel' },
  imports: [GaugeComponent, RouterLink],
  template: `
    @for (tile of tiles(); track tile.type) {
      <a
        [routerLink]="['/tabs/gridview', tile.type]"
        [attr.aria-label]="fleet.loaded() ? tile.count + ' ' + tile.label : tile.label"
        [class.none]="!tile.count"
        [style.--gauge-colour]="tile.color"
        (click)="rememberStatus(tile.type)"
      >
        <app-gauge
          [label]="tile.label"
          [part]="fleet.loaded() ? tile.count : undefined"
          [whole]="fleet.counts()['Total']"
        />
      </a>
    }
  `,
  styleUrl: './status-tiles.component.css',
})
export class StatusTilesComponent {
  protected readonly fleet = inject(LiveFleet);
  private readonly session = inject(Session);

  private readonly statuses = createStatusSummary();
  protected readonly tiles = computed(() => [
    { type: 'All', label: 'Total', count: this.fleet.counts()['Total'], color: 'var(--ink-faint)' },
    ...this.statuses(),
  ]);

  protected rememberStatus(status: string) {
    this.session.write('filterActive', status);
  }
}
