/*
 * Builds the request for a new box from a box number generated by the server, a device model and a
 * list of devices. The devices come from a spreadsheet or from lines entered by hand. Whether a
 * file is chosen decides which, and the template, `validate` and `request` all test this in the
 * same way. `validate` checks what `request` takes for granted: a loaded box number, a valid
 * spreadsheet and a model.
 */
import { Component, inject } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { lineCollection } from '@app/blocks/collection/collect';
import { CollectionComponent } from '@app/blocks/collection/collection.component';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { SheetChooserComponent } from '@app/blocks/sheet/sheet-chooser.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { choicesResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { createBoxNumberResource } from '../../shared/supply/box-number';
import { SheetPreviewComponent } from '@app/blocks/sheet/sheet-preview.component';
import { NewBox, DeviceLine } from '../boxes';

/** Form for adding a box. Its devices are entered one by one or imported from a spreadsheet. */
@Component({
  selector: 'app-esim-add-production',
  imports: [ResourceStatusComponent, CollectionComponent, recordParts, SheetChooserComponent, SheetPreviewComponent],
  template: `
    <app-record-form popup noun="box" [record]="boxForm">
      <app-resource-status [resource]="boxNumber" failureMessage="The box number could not be loaded.">
        <h3>Box {{ boxNumber.value() }}</h3>
      </app-resource-status>
      <app-choice-field label="Device model" [choices]="models" [formField]="boxForm.entries.devicemodel" />
      <app-sheet-chooser [upload]="sheet" />
      @if (sheet.file()) {
        <app-sheet-preview [upload]="sheet" />
      } @else {
        <app-collection [collection]="devices" />
      }
    </app-record-form>
  `,
})
export class EsimAddProductionComponent {
  private readonly dealer = inject(DealerSession).dealer;

  protected readonly boxNumber = createBoxNumberResource('/esim/generateSerialno');
  protected readonly models = choicesResource(() => get('/esim/getModel'));

  /**
   * Has the same line type as `sheet`, so `request` can put either list into the body without
   * converting it.
   */
  protected readonly devices = lineCollection<DeviceLine>({
    fields: { iccidno: 'ICCID No', imei: 'IMEI No', vltdsno: 'VLTD No' },
    missingMessage: 'Enter the ICCID, IMEI and VLTD number',
    duplicateMessage: 'This device is already in the box',
  });

  protected readonly sheet = sheetUpload<DeviceLine>({
    columns: { iccidno: 'required', imei: 'required', vltdsno: 'required' },
    chooseLabel: 'Choose spreadsheet',
    messages: { noRecords: "check your excell file,don't enter blank spaces" },
    template: { url: 'assets/sensorise/Esimproduction.xlsx', name: 'Esimproduction.xlsx' },
  });

  protected readonly boxForm = recordForm({
    defaults: () => ({ devicemodel: '' }),
    // Returns the text of the first problem, or `undefined` if there is none. The model comes
    // last, so a problem in the spreadsheet is reported before a missing model.
    validate: async ({ devicemodel }) => {
      // `request` reads the box number without checking it, so saving has to wait until the real
      // number is there.
      if (!this.boxNumber.loaded()) return 'The box number has not been loaded yet.';
      const isFromSheet = !!this.sheet.file();
      // An empty string means that the spreadsheet has no error. It also stands in for the check
      // when the devices are entered by hand.
      const sheetError = isFromSheet ? await this.sheet.validate() : '';
      if (sheetError) return sheetError;
      return devicemodel ? undefined : 'Please select the device model';
    },
    request: ({ devicemodel }) => {
      const { companyId, userId } = this.dealer;
      const isFromSheet = !!this.sheet.file();
      // While a file is chosen, only its records are sent. Lines entered by hand are left out of
      // the request, not merged with them.
      const devices = isFromSheet ? this.sheet.records() : this.devices.lines();
      // The quantity is counted from the devices being sent, so the two can't disagree: three
      // lines give a quantity of 3. The company also serves as the branch.
      const box: NewBox = {
        companyid: companyId,
        branchid: companyId,
        serialno: this.boxNumber.value(),
        quantity: devices.length,
        createdby: userId,
        salesdetail: devices,
        devicemodel,
      };
      // Both paths get a body of the same shape. Only the source of the devices decides between
      // them.
      const path = isFromSheet ? '/esim/saveEsimBulkProduction' : '/esim/saveEsimProduction';
      return post(path, box, { companyid: companyId, branchid: companyId });
    },
    successResponse: { 'Production Saved Successfully': 'Box Detail Added Succesfully' },
    // A function, because the user can choose or remove a file after the form has been created.
    loader: () => !!this.sheet.file(),
  });
}
