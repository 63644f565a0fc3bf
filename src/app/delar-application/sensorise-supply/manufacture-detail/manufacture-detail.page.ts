import { Component, inject } from '@angular/core';
import { upToToday } from '@app/blocks/form/days';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate } from '@app/services/dates';
import { listResource, choicesByKeyResource, choicesResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { AuditFields, createSupplyUpload } from '../../shared/supply/supply-sheet';

/** A manufactured device, with its SIM card and the manufacturing run it came from. */
export interface MadeDevice {
  orderno: string;
  iccidno: string;
  imei: string;
  vltdsno: string;
  mfgslot: string;
  mfgquantity: string;
  mfgdate: string;
  mfgunit: string;
}

/** A SIM card and the device it was fitted into, from a row of the uploaded spreadsheet. */
export interface PairedCard extends AuditFields {
  iccidno1: string;
  imei: string;
}

/**
 * Lists manufactured devices and records new manufacturing runs. For each run, users upload a spreadsheet that shows
 * which SIM card went into which device.
 */
@Component({
  selector: 'app-manufacture-detail',
  imports: [ListPage, recordParts, SheetRowsComponent],
  template: `
    <app-list-page heading="Manufacture" [table]="table">
      @let entries = manufacturingForm.entries;
      <app-record-form noun="manufacturing run" [record]="manufacturingForm">
        <app-choice-field label="Purchase order" [choices]="orders" [formField]="entries.orderno" />
        <app-input label="Quantity" inputmode="numeric" [formField]="entries.mfgquantity" />
        <app-input label="Manufacturing date" type="date" [formField]="entries.mfgdate" />
        <app-choice-field label="Manufacturing unit" [choices]="units" [formField]="entries.mfgunit" />
        <app-sheet-rows [upload]="sheet" />
      </app-record-form>
    </app-list-page>
  `,
})
export class ManufactureDetailPage {
  private readonly companyId = inject(DealerSession).dealer.companyId;

  protected readonly devices = listResource<MadeDevice>(() =>
    get('/sensorise/getSensoriseManufactureAll', { companyid: this.companyId }),
  );
  protected readonly orders = choicesByKeyResource(
    () => get('/sensorise/getPurchase', { companyid: this.companyId }),
    'orderno',
  );
  protected readonly units = choicesResource(() => get('/sensorise/getMFGUnit'));

  protected readonly sheet = createSupplyUpload<PairedCard>({
    columns: { iccidno1: { column: 'iccidno', kind: 'required' }, imei: 'required' },
    template: { url: 'assets/sensorise/Manufacturer.xlsx', name: 'Manufacturer.xlsx' },
  });

  protected readonly manufacturingForm = recordForm({
    defaults: () => ({ orderno: '', mfgquantity: '', mfgdate: toIsoDate(), mfgunit: '' }),
    rules: ({ mfgdate }) => upToToday(mfgdate),
    numberFields: ['mfgquantity'],
    sheet: this.sheet,
    request: entries =>
      post('/sensorise/saveSensoriseManufacture', this.sheet.records(), {
        companyid: this.companyId,
        branchid: this.companyId,
        ...entries,
        mfgunit: entries.mfgunit.toUpperCase(),
      }),
    successResponse: { 'Manufacture Saved Successfully': 'Manufacture Saved Sucessfully' },
    loader: false,
  });

  protected readonly table: Table<MadeDevice> = {
    rows: this.devices,
    key: 'imei',
    emptyCells: { text: '-----', alsoEmpty: [0] },
    columns: [
      { field: 'orderno', title: 'Purchase Order Number' },
      { field: 'iccidno', title: 'ICCID Number' },
      { field: 'imei', title: 'IMEI Number', rowHeader: true },
      { field: 'vltdsno', title: 'VLTD No' },
      { field: 'mfgslot', title: 'Mfg Slot' },
      { field: 'mfgquantity', title: 'Mfg Quantity', kind: 'number' },
      { field: 'mfgdate', title: 'Mfg Date', kind: 'date' },
      { field: 'mfgunit', title: 'Mfg Unit' },
    ],
  };
}
