import { afterRenderEffect, Component, computed, ElementRef, inject } from '@angular/core';
import { LiveStateComponent } from '@app/components/live-state/live-state.component';
import { LiveFleet } from '@app/services/live/live-fleet';
import { isPhoneLayout } from '@app/services/phone/device';
import { statusColor } from '@app/services/live/vehicle-outlines';
import { VehicleList } from '../vehicle-list';

/** Shows how many vehicles have each status. Clicking a status limits the list to its vehicles. */
@Component({
  selector: 'app-status-bar',
  imports: [LiveStateComponent],
  template: `
    @if (isPhone()) {
      <app-live-state />
    }
    @for (status of statuses(); track status.type) {
      <button
        type="button"
        [class.none]="!status.count"
        [attr.aria-pressed]="status.isSelected"
        (click)="list.selectStatus(status)"
      >
        <i [style.background]="status.colour"></i>
        {{ status.type.replaceAll('_', ' ') }} <b>{{ fleet.loaded() ? status.count : '–' }}</b>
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

  /** Phones show the live state in this bar, because the page's toolbar has no room for it. */
  protected readonly isPhone = isPhoneLayout;
  protected readonly statuses = computed(() =>
    Object.entries(this.fleet.counts()).map(([type, count]) => ({
      type,
      count,
      colour: statusColor[type],
      isSelected: this.list.activeStatus() === (type === 'Total' ? 'All' : type),
    })),
  );

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Phones only have room for a few buttons, so scroll the active one into view.
    afterRenderEffect(() => {
      if (!this.list.activeStatus() && !this.list.isLimitedToVins()) return;
      const selectedButton = host.querySelector('[aria-pressed=true], .picked');
      selectedButton?.scrollIntoView({ block: 'nearest', inline: 'center' });
    });
  }
}
