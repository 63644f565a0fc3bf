/*
 * Offers a panel of two spreadsheet uploads for each card stage. The first upload differs by
 * stage: activation takes a bare list of devices, while a renewal takes devices with their request
 * dates. The second one comes from `createStatusUpload` and sets the card's dates and comment. The
 * uploads are created once, with the page. Rows from the first kind of sheet come back to the save
 * methods here, which post them together with the user's ID.
 */
import { Component, inject } from '@angular/core';
import { ServerActions, anySuccess } from '@app/blocks/server-actions';
import { PageComponent } from '@app/blocks/page/page.component';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { serverPaths } from '@app/services/server/server-paths';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { createStatusUpload } from '../../shared/cards/card-sheets';
import { activationStage, CardStage, cardStages } from '../../shared/cards/card-stages';

/** A spreadsheet row with the date when a device's renewal was requested. */
export interface RequestDateRow {
  /**
   * The names in this interface serve both as column keys of the sheets and as field names in the
   * posted rows, so renaming one changes what the server receives.
   */
  imeino: string;
  renewalrequestdate: string;
}

/** For renewals, the card stage is the renewal number. */
type RenewalNumber = Exclude<CardStage, typeof activationStage>;

/**
 * `as const` keeps 'toast' as a literal type. Without it, the type would widen to `string` when
 * the options are spread into an upload.
 */
const commonOptions = { includeOtherColumns: true, showErrorsAs: 'toast' } as const;
/**
 * Columns that both kinds of status sheet require. Activation adds `cardstatus` and `comment` to
 * these, and renewals add just `comment`.
 */
const statusColumns = { imeino: 'required', cardactivationdate: 'required', cardenddate: 'required' } as const;

/** Updates cards in bulk from spreadsheets. There are two different spreadsheets for each card stage. */
@Component({
  selector: 'app-esim-device-detail-update',
  imports: [PageComponent, SheetRowsComponent],
  template: `
    <app-page heading="Card data upload">
      <div class="stages">
        @for (stage of stages; track stage.name) {
          <section class="panel">
            <h2>{{ stage.name }}</h2>
            @for (sheet of stage.sheets; track sheet) {
              <div><app-sheet-rows [upload]="sheet" /></div>
            }
          </section>
        }
      </div>
    </app-page>
  `,
  styles: `
    .stages {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(100%, 480px), 1fr));
      align-items: start;
      gap: 16px;
    }

    section {
      display: flex;
      flex-direction: column;
      gap: 12px;
      min-width: 0;
    }

    div div {
      display: flex;
      flex-wrap: wrap;
      gap: 12px;
    }

    h2 {
      font-size: var(--text);
    }
  `,
})
export class EsimDeviceDetailUpdatePage {
  private readonly serverActions = inject(ServerActions);
  private readonly userId = inject(DealerSession).dealer.userId;

  /**
   * Built once rather than in a getter, because the template tracks the sheets by identity: new
   * objects would make Angular recreate the upload components. The comparison with
   * `activationStage` also narrows the type, so that `stage` is accepted as a renewal number in
   * the other branch.
   */
  protected readonly stages = cardStages.map(({ stage, name }) => ({
    name,
    sheets: stage === activationStage ? this.createActivationUploads() : this.createRenewalUploads(stage),
  }));

  /**
   * The order of the returned array is the order on the page.
   */
  private createActivationUploads() {
    const activationUpload = sheetUpload<Pick<RequestDateRow, 'imeino'>>(
      { ...commonOptions, chooseLabel: 'Activation sheet', columns: { imeino: 'required' } },
      devices => this.saveActivations(devices),
    );
    const statusUpload = createStatusUpload(activationStage, {
      ...commonOptions,
      columns: { ...statusColumns, cardstatus: 'required', comment: 'required' },
    });
    return [activationUpload, statusUpload];
  }

  /**
   * The sheets don't contain the renewal number. It is captured here for each stage, so that rows
   * from a panel are saved for that panel's renewal.
   */
  private createRenewalUploads(renewalNumber: RenewalNumber) {
    const requestDateUpload = sheetUpload<RequestDateRow>(
      {
        ...commonOptions,
        chooseLabel: 'Request dates',
        columns: { imeino: 'required', renewalrequestdate: 'required' },
        dates: { renewalrequestdate: 'upToToday' },
      },
      rows => this.saveRequestDates(rows, renewalNumber),
    );
    // Unlike the activation sheet, this one doesn't ask for a `cardstatus` column.
    const statusUpload = createStatusUpload(renewalNumber, {
      ...commonOptions,
      columns: { ...statusColumns, comment: 'required' },
    });
    return [requestDateUpload, statusUpload];
  }

  /**
   * Posts all rows in one request, with the user's ID in the query rather than in the rows. The
   * result of `submit` is returned so that the upload which called this receives it.
   */
  private saveActivations(devices: readonly Pick<RequestDateRow, 'imeino'>[]) {
    const request = post(serverPaths.cardActivations, devices, { createdby: this.userId });
    return this.serverActions.submit(request, {
      successResponse: anySuccess({ message: 'Device CA Updated Successfully' }),
      skipRetryConfirmation: true,
    });
  }

  private saveRequestDates(rows: readonly RequestDateRow[], renewalNumber: RenewalNumber) {
    // The renewal number applies to the whole sheet, so it goes into the query once instead of
    // being repeated in the rows.
    const query = { renewalno: renewalNumber, createdby: this.userId };
    return this.serverActions.submit(post(serverPaths.renewalRequestDates, rows, query), {
      successResponse: anySuccess({ message: 'Renewal Updated Successfully' }),
      skipRetryConfirmation: true,
    });
  }
}
