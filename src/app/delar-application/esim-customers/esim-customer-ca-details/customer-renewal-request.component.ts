import { Component, computed, inject } from '@angular/core';
import { Popup } from '@app/blocks/popup/popup';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { noMessage } from '@app/blocks/server-actions';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { validityPeriods } from '../../shared/cards/plan.component';
import {
  manufacturerCompanyId,
  renewalSuccessText,
  getNoResponseHint,
} from '../../shared/service-requests/request-lines';

/** Requests renewals for all devices in a spreadsheet. The popup then closes and returns those devices. */
@Component({
  selector: 'app-customer-renewal-request',
  imports: [recordParts, SheetRowsComponent],
  template: `
    <app-record-form popup heading="Bulk renewal" submitLabel="Submit" [record]="renewalForm">
      <app-choice-field label="Validity" [choices]="years" [formField]="renewalForm.entries.validityperiod" />
      <app-sheet-rows [upload]="sheet" />
    </app-record-form>
  `,
})
export class CustomerRenewalRequestComponent {
  private readonly userId = inject(DealerSession).dealer.userId;
  readonly popup = inject<Popup<readonly { imei: string }[]>>(Popup);

  protected readonly years = validityPeriods;
  protected readonly sheet = sheetUpload<{ imei: string }>({ columns: { imei: 'required' } });
  /** The devices in the spreadsheet. If one is listed twice, it must still only be renewed and invoiced once. */
  private readonly devices = computed(() => {
    const imeis = new Set(this.sheet.records().map(({ imei }) => imei));
    return [...imeis].map(imei => ({ imei }));
  });
  protected readonly renewalForm = recordForm({
    defaults: () => ({ validityperiod: '' }),
    sheet: this.sheet,
    request: ({ validityperiod }) =>
      post('/esim/saveEsimBulkRenewalRequest', this.devices(), {
        companyid: manufacturerCompanyId,
        dealerid: this.userId,
        validityperiod,
      }),
    successResponse: { [renewalSuccessText]: noMessage },
    noResponseHint: getNoResponseHint('renewal'),
    // Clear the spreadsheet, because the user has to correct the file and select it again.
    afterRefusal: () => this.sheet.clear(),
    afterSaving: () => this.popup.close(this.devices()),
  });
}
