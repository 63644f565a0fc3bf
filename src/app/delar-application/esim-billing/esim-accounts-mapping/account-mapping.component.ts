import { Component, inject } from '@angular/core';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { serverResource } from '@app/services/server-resource';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { createCardSellersLoader } from '../card-sellers';

/** Assigns all SIM cards in a spreadsheet to the provider account that they're billed to. */
@Component({
  selector: 'app-account-mapping',
  imports: [recordParts, SheetRowsComponent],
  template: `
    @let entries = mappingForm.entries;
    <app-record-form popup heading="Map SIMs to an account" submitLabel="Submit" [record]="mappingForm">
      <app-choice-field label="SIM provider" [choices]="providers" [formField]="entries.provider" />
      <app-input label="Account number" [formField]="entries.accountno" />
      <app-sheet-rows [upload]="simUpload" />
    </app-record-form>
  `,
})
export class AccountMappingComponent {
  private readonly createdby = inject(DealerSession).dealer.userId;

  protected readonly providers = serverResource(createCardSellersLoader(), []);
  protected readonly simUpload = sheetUpload<{ simno: string }>({ columns: { simno: 'required' } });
  protected readonly mappingForm = recordForm({
    defaults: () => ({ provider: '', accountno: '' }),
    sheet: this.simUpload,
    request: ({ provider, accountno }) =>
      post(
        '/esim/saveEsimAccountMapping',
        this.simUpload.records().map(({ simno }) => ({ provider, accountno, simno, createdby: this.createdby })),
      ),
    successResponse: 'Esim Account Mapping Saved Successfully',
  });
}
