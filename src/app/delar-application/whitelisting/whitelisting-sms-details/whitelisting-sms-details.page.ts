import { Component, inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { textOrEmpty } from '@app/services/missing-values';
import { DealerSession } from '@app/services/session/dealer-session';
import { SmsWhitelist, smsWhitelistColumns, whitelistPaths } from '../../shared/cards/whitelisting';
import { createSimSearch, FoundSim } from '../sim-search';
import { EditDetailComponent } from './edit-detail.component';
import { anyNonErrorText, buildSmsOrder } from './sms-order';

function findLimitError({ availableattempts }: SmsWhitelist) {
  // Some servers send this as a number, others as a string.
  if (String(availableattempts) !== '0') return undefined;
  return (
    'A maximum of 5 SMS whitelisting change orders are permitted per calendar month. ' +
    'You have reached your SMS whitelisting change order cap for the current month.'
  );
}

/**
 * Returns the reason why a SIM's numbers can't be removed, if there is one. We refuse to send an order if there are no
 * numbers to remove, because it would still count towards the monthly limit.
 */
function findRemovalError(sim: SmsWhitelist) {
  const numbers = [sim.whitelistnumber1, sim.whitelistnumber2, sim.whitelistnumber3, sim.whitelistnumber4];
  const hasNumbers = numbers.some(number => textOrEmpty(number));
  const missingNumbersError = hasNumbers ? undefined : 'This SIM has no whitelisted numbers.';
  return findLimitError(sim) ?? missingNumbersError;
}

/** Shows which phone numbers may text a SIM, and lets users change or remove them. */
@Component({
  selector: 'app-whitelisting-sms-details',
  imports: [ListPage, SearchComponent],
  template: `<app-list-page heading="SMS whitelisting" [table]="table"
    ><app-search search [resource]="sims"
  /></app-list-page>`,
})
export class WhitelistingSmsDetailsPage {
  private readonly serverActions = inject(ServerActions);
  private readonly userId = inject(DealerSession).dealer.userId;
  private readonly popups = inject(Popups);

  protected readonly sims = createSimSearch<SmsWhitelist>(whitelistPaths.sms, { simcheck: 1 });

  protected readonly table: Table<FoundSim<SmsWhitelist>> = {
    rows: this.sims,
    key: 'simno',
    prompt: 'Search for a SIM to see who may text it.',
    columns: [
      ...smsWhitelistColumns,
      {
        button: 'Edit',
        title: 'Action',
        refreshRowsFirst: true,
        findRowError: findLimitError,
        onClick: sim => void this.editNumbers(sim),
      },
      {
        button: 'Remove',
        title: 'Remove',
        isDestructive: true,
        findRowError: findRemovalError,
        confirmation: {
          header: ' Delete',
          message: 'Are you sure you want to remove?',
          okLabel: 'Yes',
          cancelLabel: 'No',
        },
        onClick: sim => void this.removeNumbers(sim),
      },
    ],
    exports: [{ ...excelFile('SMS Whitelisting Detail'), emptyMessage: 'No Data to Download' }],
  };

  private async editNumbers(sim: FoundSim<SmsWhitelist>) {
    await this.popups.open(EditDetailComponent, { rowData: sim });
    this.sims.reload();
  }

  private async removeNumbers({ simno }: FoundSim<SmsWhitelist>) {
    const noNumbers = ['', '', '', ''] as const;
    await this.serverActions.submit(buildSmsOrder(simno, noNumbers, this.userId), {
      successResponse: anyNonErrorText('SMS Whitelisting Removed Successfully.'),
    });
    this.sims.reload();
  }
}
