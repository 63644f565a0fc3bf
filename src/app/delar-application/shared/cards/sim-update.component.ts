import { Component, inject, input } from '@angular/core';
import { readonly, required } from '@angular/forms/signals';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { textOrEmpty } from '@app/services/missing-values';
import { serverResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { StagedDevice } from './card-stages';

/** Form for changing a device's two SIM numbers. */
@Component({
  selector: 'app-sim-update',
  imports: [recordParts],
  template: `
    @let entries = simForm.entries;
    <app-record-form popup heading="SIM numbers" [subject]="listedDevice().imei" [record]="simForm">
      <app-input label="VLTD No" [formField]="entries.vltdsno" />
      <app-input label="SIM 1" inputmode="numeric" [formField]="entries.sim1" />
      <app-input label="SIM 2" inputmode="numeric" [formField]="entries.sim2" />
    </app-record-form>
  `,
})
export class SimUpdateComponent {
  private readonly server = inject(Server);
  private readonly dealer = inject(DealerSession).dealer;

  readonly value = input.required<StagedDevice>();
  protected readonly listedDevice = this.value;

  /**
   * The device, reloaded to get its latest SIM numbers. The form always sends both, so a stale number from the list
   * could overwrite a newer one.
   */
  private readonly currentDevice = serverResource<StagedDevice | undefined>(() => {
    const { imei: imeino, renewalrequestid, renewalno } = this.listedDevice();
    const request = renewalrequestid
      ? get('/esim/getDealerRenewalRequest', { imeino, renewalno })
      : get('/esim/getDealerCARequest', { imeino });
    return this.server.loadParsed(request, response => {
      if (isErrorResponse(response)) return undefined;
      // If the server doesn't find the device, fall back to the SIM numbers from the list.
      return parseFoundDevice(response) ?? this.listedDevice();
    });
  }, undefined);

  protected readonly simForm = recordForm({
    editedRecord: this.currentDevice,
    defaults: () => ({ vltdsno: '', sim1: '', sim2: '' }),
    optionalFields: ['sim2'],
    rules: ({ vltdsno, sim2 }) => {
      // The serial number tells the server which device to update, so users can only enter it if it's missing.
      readonly(vltdsno, () => !!textOrEmpty(this.currentDevice.value()?.vltdsno));
      required(sim2, { when: () => !!textOrEmpty(this.currentDevice.value()?.sim2) });
    },
    request: ({ vltdsno, sim1: simno1, sim2: simno2 }) =>
      get('/esim/updatesimno', { vltdsno, simno1, simno2, changedby: this.dealer.userId }),
    successResponse: 'Changed Successfully',
    loader: false,
  });
}

/** Returns the first record of a response if it's a device, otherwise `undefined`. */
function parseFoundDevice(response: unknown) {
  const device = (Array.isArray(response) ? response[0] : response) as StagedDevice | null | undefined;
  return device?.imei ? device : undefined;
}

/** Whether the server sent an error, either as plain text or in a record's `error` field. */
function isErrorResponse(response: unknown) {
  if (typeof response === 'string') return response !== '';
  const firstRecord = (Array.isArray(response) ? response[0] : response) as { error?: string } | null | undefined;
  return !!firstRecord?.error;
}
