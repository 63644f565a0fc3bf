import { Component, inject, signal } from '@angular/core';
import { PageSearchComponent } from '@app/blocks/page-search/page-search.component';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { AlertsComponent } from '@app/components/alerts/alerts.component';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';

/** Today's alerts of the chosen vehicle. */
@Component({
  selector: 'app-alerts-modal',
  imports: [AlertsComponent, PageSearchComponent, PopupComponent],
  template: `
    <app-popup [heading]="currentPlateno + ': ' + totalAlert() + ' alerts today'">
      <div><app-page-search label="Search alerts" [(text)]="searchInput" /></div>
      <app-alerts mode="vin" [searchInput]="searchInput()" (total)="totalAlert.set($event)" />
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
  protected readonly currentPlateno = inject(ChosenVehicle).record()?.plateNo;
  protected readonly searchInput = signal('');
  protected readonly totalAlert = signal(0);
}
