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
      @let count = filter.matches().length;
      <!-- If nothing is selected, the grid keeps its current vehicles. -->
      <ion-button foot [disabled]="filter.hasChoice() && !count" (click)="show(filter)">
        @if (!filter.hasChoice()) {
          Show vehicles
        } @else {
          {{ count ? 'Show ' + counted(count, 'vehicle') : 'No vehicle matches' }}
        }
      </ion-button>
    </app-popup>
  `,
})
export class GridFilterPage {
  readonly popup = inject<Popup<'applied'>>(Popup);

  protected readonly counted = formatCount;

  protected show(filter: GridfilterComponent) {
    filter.apply();
    void this.popup.close('applied');
  }
}
