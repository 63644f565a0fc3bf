import { Component, inject, linkedSignal, signal } from '@angular/core';
import { PageSearchComponent } from '@app/blocks/page-search/page-search.component';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { AlertsComponent } from '@app/components/alerts/alerts.component';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { utcToday } from '@app/services/today';

/** Today's alerts of the chosen vehicle. */
@Component({
  selector: 'app-alerts-modal',
  imports: [AlertsComponent, PageSearchComponent, PopupComponent],
  template: `
    <app-popup [heading]="plateNo + ': ' + count() + ' alerts today'">
      <div><app-page-search label="Search alerts" [(text)]="search" /></div>
      <app-alerts mode="vin" [searchInput]="search()" (total)="count.set($event)" />
    </app-popup>
  `,
  styles: `
    /* On phones the search box opens over this. */
    div {
      position: relative;
      min-height: 40px;
    }
  `,
})
export class AlertsModalPage {
  protected readonly plateNo = inject(ChosenVehicle).record()?.plateNo || 'Vehicle';
  protected readonly search = signal('');
  /** The list tells how many there are, but not that a day has none. */
  protected readonly count = linkedSignal(() => (utcToday(), 0));
}
