import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { formatCount } from '@app/services/numbers';
import { GridfilterComponent } from './gridfilter/gridfilter.component';

/** Popup that filters the vehicle grid. The grid reads the result from the session. */
@Component({
  selector: 'app-grid-filter',
  imports: [GridfilterComponent, IonButton, PopupComponent],
  template: `
    <app-popup heading="Filter vehicles">
      <app-gridfilter #filter />
      @let matchCount = filter.matchingVehicles().length;
      <!-- Keep the button enabled if no options are selected, so that the user can remove the grid's filter. -->
      <ion-button foot [disabled]="filter.hasSelection() && !matchCount" (click)="applyFilter(filter)">
        @if (!filter.hasSelection()) {
          Show vehicles
        } @else {
          {{ matchCount ? 'Show ' + formatCount(matchCount, 'vehicle') : 'No vehicle matches' }}
        }
      </ion-button>
    </app-popup>
  `,
})
export class GridFilterPage {
  readonly popup = inject<Popup<'applied'>>(Popup);

  protected readonly formatCount = formatCount;

  protected applyFilter(filter: GridfilterComponent) {
    filter.storeResult();
    void this.popup.close('applied');
  }
}
