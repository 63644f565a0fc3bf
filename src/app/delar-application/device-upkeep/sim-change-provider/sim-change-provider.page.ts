import { Component, inject } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { PageComponent } from '@app/blocks/page/page.component';
import { SheetChooserComponent } from '@app/blocks/sheet/sheet-chooser.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { SheetPreviewComponent } from '@app/blocks/sheet/sheet-preview.component';

export interface SimChange {
  iccidno1: string;
  iccidno2: string;
  /** The number of the second SIM. */
  sim2: string;
  provider2: string;
}

/** Gives many devices a second SIM of another provider. */
@Component({
  selector: 'app-sim-change-provider',
  imports: [PageComponent, SheetChooserComponent, SheetPreviewComponent],
  template: `
    <app-page fills heading="SIM provider change">
      <div><app-sheet-chooser [upload]="upload" /></div>
      @if (upload.records().length) {
        <app-sheet-preview [of]="upload" />
      }
    </app-page>
  `,
  styles: `
    div {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 8px;
      padding: 8px 16px;
    }

    app-sheet-preview {
      flex: 1;
      min-height: 0;
      margin: 0 16px 16px;
    }

    @media (max-width: 767px) {
      div {
        padding: 8px;
      }

      app-sheet-preview {
        margin: 0;
      }
    }
  `,
})
export class SimChangeProviderPage {
  private readonly answers = inject(Answers);
  private readonly createdby = inject(DealerSession).dealer.userId;

  protected readonly upload = sheetUpload<SimChange>(
    {
      columns: { iccidno1: 'required', iccidno2: 'required', sim2: 'required', provider2: 'required' },
      texts: { wrongFile: 'please insert only excel file (.xlsx)' },
    },
    changes =>
      this.answers.tell(post('/esim/SimProviderChange', changes, { createdby: this.createdby }), {
        accepted: 'Sim Changed Successfully',
      }),
  );
}
