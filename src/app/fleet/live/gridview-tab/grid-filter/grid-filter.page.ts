import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popups } from '@app/blocks/popup/popups';
import { GridfilterComponent } from './gridfilter/gridfilter.component';

/** The filter of the vehicle grid, which finds the result in the session. */
@Component({
  selector: 'app-grid-filter',
  imports: [GridfilterComponent, IonButton, PopupComponent],
  template: `
    <app-popup heading="Filter vehicles">
      <app-gridfilter #filter />
      <ion-button foot [disabled]="!filter.matches().length" (click)="show(filter)">
        {{ filter.matches().length ? 'Show ' + filter.matches().length + ' vehicles' : 'No vehicle matches' }}
      </ion-button>
    </app-popup>
  `,
})
export class GridFilterPage {
  private readonly popups = inject(Popups);

  protected show(filter: GridfilterComponent) {
    filter.apply();
    void this.popups.close('applied');
  }
}
