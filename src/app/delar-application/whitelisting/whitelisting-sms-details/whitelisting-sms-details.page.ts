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
import { findSim, Found } from '../find-sim';
import { EditDetailComponent } from './edit-detail.component';
import { ordered, smsOrder } from './sms-order';

/** Returns an error message if the SIM has no change orders left this month. */
const spent = ({ availableattempts }: SmsWhitelist) =>
  String(availableattempts) === '0'
    ? 'A maximum of 5 SMS whitelisting change orders are permitted per calendar month. ' +
      'You have reached your SMS whitelisting change order cap for the current month.'
    : undefined;

/**
 * Returns an error message if there are no numbers to remove. The order would still count towards the monthly limit.
 */
const unlisted = ({ whitelistnumber1, whitelistnumber2, whitelistnumber3, whitelistnumber4 }: SmsWhitelist) =>
  [whitelistnumber1, whitelistnumber2, whitelistnumber3, whitelistnumber4].some(number => textOrEmpty(number))
    ? undefined
    : 'This SIM has no whitelisted numbers.';

/** Shows and changes the phone numbers that may send text messages to a SIM. */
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

  protected readonly sims = findSim<SmsWhitelist>(whitelistPaths.sms, { simcheck: 1 });

  protected readonly table: Table<Found<SmsWhitelist>> = {
    rows: this.sims,
    key: 'simno',
    prompt: 'Search for a SIM to see who may text it.',
    columns: [
      ...smsWhitelistColumns,
      { button: 'Edit', title: 'Action', edits: true, findRowError: spent, onClick: row => void this.edit(row) },
      {
        button: 'Remove',
        title: 'Remove',
        isDestructive: true,
        findRowError: sim => spent(sim) ?? unlisted(sim),
        confirmation: { header: ' Delete', message: 'Are you sure you want to remove?', ok: 'Yes', cancel: 'No' },
        onClick: row => void this.remove(row),
      },
    ],
    exports: [{ ...excelFile('SMS Whitelisting Detail'), whenEmpty: 'No Data to Download' }],
  };

  private async edit(rowData: Found<SmsWhitelist>) {
    await this.popups.open(EditDetailComponent, { rowData });
    this.sims.reload();
  }

  private async remove({ simno }: Found<SmsWhitelist>) {
    await this.serverActions.submit(smsOrder(simno, ['', '', '', ''], this.userId), {
      successResponse: ordered('SMS Whitelisting Removed Successfully.'),
    });
    this.sims.reload();
  }
}
