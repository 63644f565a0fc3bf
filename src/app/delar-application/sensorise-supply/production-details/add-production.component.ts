import { Component, inject } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { lineCollection } from '@app/blocks/collection/collect';
import { CollectionComponent } from '@app/blocks/collection/collection.component';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { choicesResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { createBoxNumberResource } from '../../shared/supply/box-number';
import { PackedDevice } from '../packed-device';
import { showAsReceived } from '../../shared/show-as-received';

/** Request body for saving a new box. */
export interface NewProviderBox {
  companyid: string;
  branchid: string;
  serialno: string | number;
  quantity: number;
  createdby: string;
  createddate: null;
  updatedby: string;
  salesdetail: readonly PackedDevice[];
  devicemodel: string;
}

/** Form for packing a new box of devices that use the provider's SIM cards. */
@Component({
  selector: 'app-add-production',
  imports: [ResourceStatusComponent, CollectionComponent, recordParts],
  template: `
    <app-record-form popup noun="box" [record]="boxForm">
      <app-resource-status [resource]="boxNumber" failureMessage="The box number could not be loaded.">
        <h3>Box {{ boxNumber.value() }}</h3>
      </app-resource-status>
      <app-choice-field label="Device model" [choices]="models" [formField]="boxForm.entries.devicemodel" />
      <app-collection [collection]="devices" />
    </app-record-form>
  `,
})
export class AddProductionComponent {
  private readonly dealer = inject(DealerSession).dealer;

  protected readonly boxNumber = createBoxNumberResource('/sensorise/generateSerialno');
  protected readonly models = choicesResource(() => get('/sensorise/getModel'));

  protected readonly devices = lineCollection<PackedDevice>({
    fields: { imei: 'Imei Number' },
    missingMessage: 'Enter the Imei Number',
    duplicateMessage: 'Imei No Already Assigned',
    check: {
      request: ({ imei }) =>
        get('/sensorise/getSingleSensoriseManufactureByImei', { companyid: this.dealer.companyId, imei }),
      refusalMessages: showAsReceived('Invalid IMEI', 'IMEI Already Exists'),
      toLine: response => {
        const { imei, iccidno, vltdsno } = response as Partial<PackedDevice>;
        return imei && iccidno ? { imei, iccidno, vltdsno: vltdsno ?? '' } : undefined;
      },
    },
  });

  protected readonly boxForm = recordForm({
    defaults: () => ({ devicemodel: '' }),
    validate: ({ devicemodel }) => {
      if (!this.boxNumber.loaded()) return 'The box number has not been loaded yet.';
      if (!devicemodel) return 'Please select the device model';
      return this.devices.lines().length ? undefined : 'Enter the Imei Number';
    },
    request: ({ devicemodel }) => {
      const { companyId, userId } = this.dealer;
      const devices = this.devices.lines();
      const box: NewProviderBox = {
        companyid: companyId,
        branchid: companyId,
        serialno: this.boxNumber.value(),
        quantity: devices.length,
        createdby: userId,
        createddate: null,
        updatedby: userId,
        salesdetail: devices,
        devicemodel,
      };
      return post('/sensorise/saveSensoriseProduction', box, { companyid: companyId, branchid: companyId });
    },
    successResponse: { 'Production Saved Successfully': 'Production Added Succesfully' },
    refusalMessages: 'Please Contact Support Team',
    loader: false,
  });
}
