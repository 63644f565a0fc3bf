import { Component, inject, input } from '@angular/core';
import { readonly } from '@angular/forms/signals';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { EsimDevice } from './esim-device';

/** Changes the numbers of a device's two SIMs. */
@Component({
  selector: 'app-sim-update',
  imports: [recordParts],
  template: `
    @let entries = sims.entries;
    <app-record-form popup heading="SIM numbers" [about]="value().imei" [record]="sims">
      <app-input label="VLTD No" [formField]="entries.vltdsno" />
      <app-input label="SIM 1" inputmode="numeric" [formField]="entries.sim1" />
      <app-input label="SIM 2" inputmode="numeric" [formField]="entries.sim2" />
    </app-record-form>
  `,
})
export class SimUpdateComponent {
  private readonly user = inject(DealerSession).dealer;

  readonly value = input.required<EsimDevice>();

  protected readonly sims = recordForm({
    opened: this.value,
    fresh: () => ({ vltdsno: '', sim1: '', sim2: '' }),
    // Another one would change the SIMs of another device.
    rules: ({ vltdsno }) => readonly(vltdsno, () => !!this.value().vltdsno),
    request: ({ vltdsno, sim1: simno1, sim2: simno2 }) =>
      get('/esim/updatesimno', { vltdsno, simno1, simno2, changedby: this.user.userId }),
    accepted: 'Changed Successfully',
    loader: false,
  });
}
