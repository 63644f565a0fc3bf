import { Component, inject } from '@angular/core';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { collect } from '@app/blocks/collection/collect';
import { CollectionComponent } from '@app/blocks/collection/collection.component';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { SheetChooserComponent } from '@app/blocks/sheet/sheet-chooser.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { listedWords } from '@app/services/latest';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { boxNumber } from '../../shared/supply/box-number';
import { SheetPreviewComponent } from '@app/blocks/sheet/sheet-preview.component';
import { Box, DeviceLine } from '../boxes';

/** Packs one box, with devices typed in one by one, or all at once from a spreadsheet. */
@Component({
  selector: 'app-esim-add-production',
  imports: [AnswerComponent, CollectionComponent, recordParts, SheetChooserComponent, SheetPreviewComponent],
  template: `
    <app-record-form popup noun="box" [record]="box">
      <app-answer [of]="number" failure="The box number could not be loaded.">
        <h3>Box {{ number.value() }}</h3>
      </app-answer>
      <app-choice-field label="Device model" [choices]="models" [formField]="box.entries.devicemodel" />
      <app-sheet-chooser [upload]="sheet" />
      @if (sheet.file()) {
        <app-sheet-preview [of]="sheet" />
      } @else {
        <app-collection [of]="devices" />
      }
    </app-record-form>
  `,
})
export class EsimAddProductionComponent {
  private readonly user = inject(DealerSession).dealer;

  protected readonly number = boxNumber('/esim/generateSerialno');
  protected readonly models = listedWords(() => get('/esim/getModel'));

  protected readonly devices = collect<DeviceLine>({
    typed: { iccidno: 'ICCID No', imei: 'IMEI No', vltdsno: 'VLTD No' },
    empty: 'Enter the ICCID, IMEI and VLTD number',
    twice: 'This device is already in the box',
  });

  protected readonly sheet = sheetUpload<DeviceLine>({
    columns: { iccidno: 'required', imei: 'required', vltdsno: 'required' },
    label: 'Choose spreadsheet',
    texts: { noRecords: "check your excell file,don't enter blank spaces" },
    template: { address: 'assets/sensorise/Esimproduction.xlsx', name: 'Esimproduction.xlsx' },
  });

  protected readonly box = recordForm({
    fresh: () => ({ devicemodel: '' }),
    missing: async ({ devicemodel }) =>
      (!this.number.known() && 'The box number has not been loaded yet.') ||
      (this.sheet.file() && (await this.sheet.missing())) ||
      (!devicemodel && 'Please select the device model'),
    request: ({ devicemodel }) => {
      const { companyId, userId } = this.user;
      const salesdetail = this.sheet.file() ? this.sheet.records() : this.devices.lines();
      const box: Box = {
        companyid: companyId,
        branchid: companyId,
        serialno: this.number.value(),
        quantity: salesdetail.length,
        createdby: userId,
        salesdetail,
        devicemodel,
      };
      const path = this.sheet.file() ? '/esim/saveEsimBulkProduction' : '/esim/saveEsimProduction';
      return post(path, box, { companyid: companyId, branchid: companyId });
    },
    accepted: { 'Production Saved Successfully': 'Box Detail Added Succesfully' },
    loader: () => !!this.sheet.file(),
  });
}
