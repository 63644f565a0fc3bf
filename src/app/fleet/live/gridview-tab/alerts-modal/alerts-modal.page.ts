import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { PageSearchComponent } from '@app/blocks/page-search/page-search.component';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { AlertsComponent } from '@app/components/alerts/alerts.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { formatCount } from '@app/services/numbers';
import { utcToday } from '@app/services/today';

/** Popup with today's alerts of the selected vehicle. */
@Component({
  selector: 'app-alerts-modal',
  imports: [AlertsComponent, PageSearchComponent, PopupComponent],
  template: `
    <app-popup [heading]="heading()">
      <div><app-page-search label="Search alerts" [(text)]="search" /></div>
      <app-alerts mode="vin" [searchInput]="search()" (total)="count.set($event)" />
    </app-popup>
  `,
  styles: `
    /* On phones, the search box opens on top of this element. */
    div {
      position: relative;
      min-height: 40px;
    }
  `,
})
export class AlertsModalPage {
  protected readonly plateNo = inject(SelectedVehicle).record()?.plateNo || 'Vehicle';
  protected readonly search = signal('');
  /** Number of alerts. 0 while they load, and reset at midnight. */
  protected readonly count = linkedSignal(() => (utcToday(), 0));
  protected readonly heading = computed(
    () => `${this.plateNo}: ${this.count() ? formatCount(this.count(), 'alert') : 'alerts'} today`,
  );
}
