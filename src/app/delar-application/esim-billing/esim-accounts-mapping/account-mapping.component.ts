import { Component, inject } from '@angular/core';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { serverResource } from '@app/services/server-resource';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { cardSellers } from '../card-sellers';

/** Assigns the SIM cards in a spreadsheet to the account that they are billed to. */
@Component({
  selector: 'app-account-mapping',
  imports: [recordParts, SheetRowsComponent],
  template: `
    @let entries = mapping.entries;
    <app-record-form popup heading="Map SIMs to an account" submitLabel="Submit" [record]="mapping">
      <app-choice-field label="SIM provider" [choices]="providers" [formField]="entries.provider" />
      <app-input label="Account number" [formField]="entries.accountno" />
      <app-sheet-rows [upload]="sheet" />
    </app-record-form>
  `,
})
export class AccountMappingComponent {
  private readonly createdby = inject(DealerSession).dealer.userId;

  protected readonly providers = serverResource(cardSellers(), []);
  protected readonly sheet = sheetUpload<{ simno: string }>({ columns: { simno: 'required' } });
  protected readonly mapping = recordForm({
    defaults: () => ({ provider: '', accountno: '' }),
    sheet: this.sheet,
    request: ({ provider, accountno }) =>
      post(
        '/esim/saveEsimAccountMapping',
        this.sheet.records().map(({ simno }) => ({ provider, accountno, simno, createdby: this.createdby })),
      ),
    successResponse: 'Esim Account Mapping Saved Successfully',
  });
}
