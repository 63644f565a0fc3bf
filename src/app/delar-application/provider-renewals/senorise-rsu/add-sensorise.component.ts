import { Component, inject } from '@angular/core';
import { Popups } from '@app/blocks/popup/popups';
import { SheetPageComponent } from '@app/blocks/sheet/sheet-page.component';
import { createBatchUpload } from '../renewal-batch';
import { SensoriseListComponent } from './sensorise-list.component';

/** Uploads a spreadsheet of cards to renew. Once the server confirms the batch, a popup lists its cards. */
@Component({
  selector: 'app-add-sensorise',
  imports: [SheetPageComponent],
  template: `<app-sheet-page heading="New renewal batch" [upload]="batchUpload" />`,
})
export class AddSensoriseComponent {
  private readonly popups = inject(Popups);

  protected readonly batchUpload = createBatchUpload((isSaved, cards) => {
    if (isSaved) void this.popups.open(SensoriseListComponent, { value: cards });
  });
}
