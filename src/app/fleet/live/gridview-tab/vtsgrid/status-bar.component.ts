import { afterRenderEffect, Component, computed, ElementRef, inject } from '@angular/core';
import { LiveStateComponent } from '@app/components/live-state/live-state.component';
import { LiveFleet } from '@app/services/live/live-fleet';
import { phoneLayout } from '@app/services/phone/device';
import { statusColor } from '@app/services/live/vehicle-outlines';
import { VehicleList } from '../vehicle-list';

/** The number of vehicles in each status. A click on a status shows only its vehicles. */
@Component({
  selector: 'app-status-bar',
  imports: [LiveStateComponent],
  template: `
    @if (isPhone) {
      <app-live-state />
    }
    @for (entry of entries(); track entry.type) {
      <button
        type="button"
        [class.none]="!entry.count"
        [attr.aria-pressed]="entry.isShown"
        (click)="list.openStatus(entry)"
      >
        <i [style.background]="entry.colour"></i>
        {{ entry.type.replaceAll('_', ' ') }} <b>{{ fleet.loaded() ? entry.count : '–' }}</b>
      </button>
    }
    <ng-content />
  `,
  styleUrl: './status-bar.component.css',
  host: { role: 'group', 'aria-label': 'Show vehicles by status' },
})
export class StatusBarComponent {
  protected readonly fleet = inject(LiveFleet);
  protected readonly list = inject(VehicleList);

  /** On phones, this bar shows the live state, because the page's toolbar has no room for it. */
  protected readonly isPhone = phoneLayout.matches;
  protected readonly entries = computed(() =>
    Object.entries(this.fleet.counts()).map(([type, count]) => ({
      type,
      count,
      colour: statusColor[type],
      isShown: this.list.status() === (type === 'Total' ? 'All' : type),
    })),
  );

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Scroll the selected status into view, because phones have room for a few only.
    afterRenderEffect(() => {
      if (!this.list.status() && !this.list.isPicked()) return;
      const chosen = element.querySelector('[aria-pressed=true], .picked');
      chosen?.scrollIntoView({ block: 'nearest', inline: 'center' });
    });
  }
}
