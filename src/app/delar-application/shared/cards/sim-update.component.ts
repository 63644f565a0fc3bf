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

/** Changes the numbers of a device's two SIMs. */
@Component({
  selector: 'app-sim-update',
  imports: [recordParts],
  template: `
    @let entries = simForm.entries;
    <app-record-form popup heading="SIM numbers" [subject]="value().imei" [record]="simForm">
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

  /**
   * Reloads the device, because both numbers are sent and the list may be out of date. If the search doesn't find the
   * device, the data of the list is used.
   */
  private readonly device = serverResource<StagedDevice | undefined>(() => {
    const { imei: imeino, renewalrequestid, renewalno } = this.value();
    const request = renewalrequestid
      ? get('/esim/getDealerRenewalRequest', { imeino, renewalno })
      : get('/esim/getDealerCARequest', { imeino });
    return this.server.loadParsed(request, response => {
      const isErrorText = typeof response === 'string' && response !== '';
      if (isErrorText) return undefined;
      const firstRecord: unknown = Array.isArray(response) ? response[0] : response;
      const device = firstRecord as (StagedDevice & { error?: string }) | null | undefined;
      if (device?.error) return undefined;
      const isFound = !!device?.imei;
      return isFound ? device : this.value();
    });
  }, undefined);

  protected readonly simForm = recordForm({
    record: this.device,
    defaults: () => ({ vltdsno: '', sim1: '', sim2: '' }),
    optional: ['sim2'],
    rules: ({ vltdsno, sim2 }) => {
      // Must not be edited, because it identifies the device whose SIMs are changed.
      readonly(vltdsno, () => !!textOrEmpty(this.device.value()?.vltdsno));
      required(sim2, { when: () => !!textOrEmpty(this.device.value()?.sim2) });
    },
    request: ({ vltdsno, sim1: simno1, sim2: simno2 }) =>
      get('/esim/updatesimno', { vltdsno, simno1, simno2, changedby: this.dealer.userId }),
    successResponse: 'Changed Successfully',
    loader: false,
  });
}
