import { Component, inject } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { Popups } from '@app/blocks/popup/popups';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { batchSheet } from '../renewal-batch';
import { SensoriseListComponent } from './sensorise-list.component';

/** Sends the cards of a spreadsheet for renewal, and lists those that were sent. */
@Component({
  selector: 'app-add-sensorise',
  imports: [PageComponent, SheetRowsComponent],
  template: `
    <app-page width="reading" heading="New renewal batch">
      <app-sheet-rows [of]="cards" />
    </app-page>
  `,
})
export class AddSensoriseComponent {
  private readonly popups = inject(Popups);

  protected readonly cards = batchSheet(
    (isSaved, value) => isSaved && this.popups.open(SensoriseListComponent, { value }),
  );
}
