import { Component, computed, inject, input } from '@angular/core';
import { anySuccess } from '@app/blocks/server-actions';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate } from '@app/services/dates';
import { serverResource } from '@app/services/server-resource';
import { serverPaths } from '@app/services/server/server-paths';
import { post } from '@app/services/server/request';
import { DealerLists } from '../dealers/dealer-lists';

/** Identifies a device by its IMEI, or by its vehicle's company and VIN. */
export interface DeviceToRenew {
  imeiNo?: string;
  CompanyId?: string;
  Vin?: string;
}

/** Renews the subscription of one device. */
@Component({
  selector: 'app-renewal',
  imports: [recordParts],
  template: `
    @let entries = renewalForm.entries;
    <app-record-form popup size="small" heading="Subscription renewal" submitLabel="Submit" [record]="renewalForm">
      <app-field label="IMEI No" [fieldState]="entries.imeiNo()">
        <input readonly placeholder="IMEI No" [value]="entries.imeiNo().value()" />
      </app-field>
      <app-input label="Renewal date" type="date" [formField]="entries.todayDate" />
    </app-record-form>
  `,
})
export class RenewalPage {
  private readonly dealerLists = inject(DealerLists);

  readonly value = input<DeviceToRenew>({});
  private readonly deviceToRenew = this.value;

  /**
   * The company's vehicles. Only loaded if the popup was opened from a list without IMEIs, because we then have to look
   * up the IMEI.
   */
  private readonly vehicles = serverResource(() => {
    const { imeiNo, CompanyId } = this.deviceToRenew();
    const needsVehicles = !imeiNo && CompanyId;
    return needsVehicles ? this.dealerLists.loadVehicles(CompanyId) : undefined;
  }, []);
  private readonly device = computed(() => {
    const { imeiNo, Vin } = this.deviceToRenew();
    if (imeiNo) return { imeiNo };
    const vehicle = this.vehicles.value().find(({ vin }) => vin === Vin);
    return { imeiNo: vehicle?.imei };
  });

  protected readonly renewalForm = recordForm({
    waitFor: this.vehicles,
    prefillFrom: this.device,
    defaults: () => ({ imeiNo: '', todayDate: toIsoDate() }),
    validate: ({ imeiNo }) => (imeiNo ? undefined : 'The device of this vehicle could not be found'),
    request: entries => post(serverPaths.subscriptionRenewal, entries),
    // Leave the date out of the key, so that a retry with another date still counts as the same renewal.
    dedupeKey: ({ imeiNo }) => imeiNo,
    successResponse: anySuccess({ message: 'Subscription renewed successfully' }),
    noResponseHint: 'Please show the list again to see whether it was renewed.',
    showMessageAs: 'toast',
  });
}
