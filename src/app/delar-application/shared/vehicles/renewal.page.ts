import { Component, computed, inject, input } from '@angular/core';
import { ownWords } from '@app/blocks/answers';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { dayText } from '@app/services/dates';
import { latest } from '@app/services/latest';
import { openPaths } from '@app/services/server/open-paths';
import { post } from '@app/services/server/request';
import { DealerLists } from '../dealers/dealer-lists';

/** What is known of the device: its IMEI, or the company's vehicle that it is in. */
export interface RenewedDevice {
  imeiNo?: string;
  CompanyId?: string;
  Vin?: string;
}

/** Renews the subscription of one device. */
@Component({
  selector: 'app-renewal',
  imports: [recordParts],
  template: `
    @let entries = renewal.entries;
    <app-record-form popup size="small" heading="Subscription renewal" verb="Submit" [record]="renewal">
      <app-field label="IMEI No" [of]="entries.imeiNo()">
        <input readonly placeholder="IMEI No" [value]="entries.imeiNo().value()" />
      </app-field>
      <app-input label="Renewal date" type="date" [formField]="entries.todayDate" />
    </app-record-form>
  `,
})
export class RenewalPage {
  private readonly lists = inject(DealerLists);

  readonly value = input<RenewedDevice>({});

  /** Some lists name the vehicle only. */
  private readonly vehicles = latest(() => {
    const { imeiNo, CompanyId } = this.value();
    return imeiNo || !CompanyId ? undefined : this.lists.vehiclesOf(CompanyId);
  }, []);
  private readonly device = computed(() => {
    const { imeiNo, Vin } = this.value();
    return { imeiNo: imeiNo || this.vehicles.value().find(({ vin }) => vin === Vin)?.imei };
  });

  protected readonly renewal = recordForm({
    needs: this.vehicles,
    proposed: this.device,
    fresh: () => ({ imeiNo: '', todayDate: dayText() }),
    missing: ({ imeiNo }) => !imeiNo && 'The device of this vehicle could not be found',
    request: entries => post(openPaths.subscriptionRenewal, entries),
    // Another day makes no other renewal.
    knownBy: ({ imeiNo }) => imeiNo,
    accepted: ownWords('Subscription renewed successfully'),
    unsure: 'Please show the list again to see whether it was renewed.',
    by: 'toast',
  });
}
