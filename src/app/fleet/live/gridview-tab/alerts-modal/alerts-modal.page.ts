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
      <div><app-page-search label="Search alerts" [(text)]="searchText" /></div>
      <app-alerts mode="vin" [searchInput]="searchText()" (total)="alertCount.set($event)" />
    </app-popup>
  `,
  styles: `
    /* Anchors the search field, which expands to fill this element on phones. */
    div {
      position: relative;
      min-height: 40px;
    }
  `,
})
export class AlertsModalPage {
  protected readonly plateNo = inject(SelectedVehicle).record()?.plateNo || 'Vehicle';
  protected readonly searchText = signal('');
  /** Number of alerts today. Stays 0 until they have loaded, and resets at midnight UTC. */
  protected readonly alertCount = linkedSignal({ source: utcToday, computation: () => 0 });
  protected readonly heading = computed(() => {
    const alerts = this.alertCount() ? formatCount(this.alertCount(), 'alert') : 'alerts';
    return `${this.plateNo}: ${alerts} today`;
  });
}
