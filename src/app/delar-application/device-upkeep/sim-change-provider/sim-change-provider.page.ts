import { Component, inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { SheetPageComponent } from '@app/blocks/sheet/sheet-page.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';

export interface SimChange {
  iccidno1: string;
  iccidno2: string;
  /** Phone number of the second SIM. */
  sim2: string;
  provider2: string;
}

/** Changes devices' second SIMs and their providers, in bulk from a spreadsheet. */
@Component({
  selector: 'app-sim-change-provider',
  imports: [SheetPageComponent],
  template: `<app-sheet-page heading="SIM provider change" [upload]="upload" />`,
})
export class SimChangeProviderPage {
  private readonly serverActions = inject(ServerActions);
  private readonly userId = inject(DealerSession).dealer.userId;

  protected readonly upload = sheetUpload<SimChange>(
    {
      columns: { iccidno1: 'required', iccidno2: 'required', sim2: 'required', provider2: 'required' },
      messages: { wrongFile: 'please insert only excel file (.xlsx)' },
    },
    simChanges =>
      this.serverActions.submit(post('/esim/SimProviderChange', simChanges, { createdby: this.userId }), {
        successResponse: 'Sim Changed Successfully',
        isIdempotent: true,
      }),
  );
}
