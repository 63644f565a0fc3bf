import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { formatCount } from '@app/services/numbers';
import { GridfilterComponent } from './gridfilter/gridfilter.component';

/** The filter of the vehicle grid, which finds the result in the session. */
@Component({
  selector: 'app-grid-filter',
  imports: [GridfilterComponent, IonButton, PopupComponent],
  template: `
    <app-popup heading="Filter vehicles">
      <app-gridfilter #filter />
      @let count = filter.matches().length;
      <!-- Without a choice the grid goes on as it is, by its own status. -->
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
