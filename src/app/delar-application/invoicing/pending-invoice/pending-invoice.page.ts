import { Component, computed, inject, input, signal } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { Column, dashes, getRowName } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { Popups } from '@app/blocks/popup/popups';
import { Dialogs } from '@app/services/dialogs';
import { listResource } from '@app/services/server-resource';
import { remove, Request } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { createAccountsLoginPrompt } from '../../shared/invoice/accounts-login';
import { GenerateInvoiceComponent, invoiceSuccessText } from '../../shared/invoice/generate-invoice.component';
import { createInvoiceCountResource } from '../../shared/invoice/pending-count';
import { ApprovalStatus, approvalStatuses, ApprovedRecord, getApprovedRecordKind } from '../pending-kinds';
import { ViewDetailsComponent } from './view-details.component';

/**
 * Lists the approved invoices or bills of one kind. Users can generate, delete or restore them, depending on their
 * status.
 */
@Component({
  selector: 'app-pending-invoice',
  imports: [ListPage, ModeSwitchComponent],
  template: `
    <app-list-page [heading]="kind().heading" [back]="kind().approvalPagePath" [table]="table">
      <app-mode-switch search label="Status" [modes]="statuses" [counts]="countsByStatus()" [(mode)]="status" />
    </app-list-page>
  `,
})
export class PendingInvoicePage {
  private readonly serverActions = inject(ServerActions);
  private readonly askLogin = createAccountsLoginPrompt();
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly createdby = inject(DealerSession).dealer.userId;

  /**
   * Which kind of invoice or bill to list, taken from the URL's query string. For invoices, it's also the server's
   * `pagename`.
   */
  readonly pageName = input('');

  protected readonly kind = computed(() => getApprovedRecordKind(this.pageName()));
  protected readonly statuses = approvalStatuses;
  protected readonly status = signal<ApprovalStatus>('Pending');

  private readonly counts = approvalStatuses.map(status =>
    createInvoiceCountResource(() => this.kind().buildCountRequest(status)),
  );
  protected readonly countsByStatus = computed(() =>
    Object.fromEntries(approvalStatuses.map((status, i) => [status, this.counts[i].value()])),
  );
  private readonly approvedRecords = listResource<ApprovedRecord>(() => this.kind().buildListRequest(this.status()));

  protected readonly table: Table<ApprovedRecord> = {
    rows: this.approvedRecords,
    key: 'approvedid',
    emptyMessage: 'No invoices',
    emptyCells: { text: '--' },
    columns: () => this.columns(),
  };

  private readonly columns = computed((): Column<ApprovedRecord>[] => {
    const { columns, createDraft, directGeneration } = this.kind();
    const canGenerate = this.status() === 'Pending' && (createDraft || directGeneration);
    return [
      ...columns,
      { button: 'View', onClick: record => this.showDetails(record) },
      ...(canGenerate ? [this.generateButton] : []),
      ...this.buttonsByStatus[this.status()],
    ];
  });

  private readonly generateButton: Column<ApprovedRecord> = {
    button: 'Generate invoice',
    cancelIfRowsChanged: true,
    onClick: record => this.generateInvoice(record),
  };

  private readonly buttonsByStatus: Record<ApprovalStatus, Column<ApprovedRecord>[]> = {
    Pending: [
      {
        button: 'Delete',
        isDestructive: true,
        cancelIfRowsChanged: true,
        confirmation: { header: ' Delete', message: 'Are you sure you want to Delete?' },
        onClick: record => this.deleteRecord(record),
      },
    ],
    Close: [],
    Deleted: [
      {
        button: 'Restore',
        cancelIfRowsChanged: true,
        confirmation: { header: 'Restore', message: 'Are you sure you want to Restore?' },
        onClick: record => this.restoreRecord(record),
      },
    ],
  };

  private showDetails(record: ApprovedRecord) {
    const { buildDetailsRequest, detailColumns } = this.kind();
    void this.popups.open(ViewDetailsComponent, { value: buildDetailsRequest(record), columns: detailColumns });
  }

  private async generateInvoice(record: ApprovedRecord) {
    const { createDraft, directGeneration } = this.kind();
    if (createDraft) {
      const draft = createDraft(record, this.createdby);
      const isSaved = await this.popups.open(GenerateInvoiceComponent, { draft });
      this.reload({ isChanged: !!isSaved });
      if (isSaved) void this.dialogs.showAlert(invoiceSuccessText, 'success');
    } else if (directGeneration) {
      const question = `The invoice for bill ${this.getRecordName(record)} will be generated.`;
      const login = await this.askLogin(question, 'Generate invoice');
      if (login) await this.sendChange(directGeneration.buildRequest(record, login), directGeneration.successText);
    }
  }

  private async deleteRecord(record: ApprovedRecord) {
    const question = `Approval ${this.getRecordName(record)} will be deleted.`;
    const login = await this.askLogin(question, 'Confirmation Delete');
    if (!login) return;
    const { path, successText } = this.kind().deletion;
    await this.sendChange(remove(path, { approveid: record.approvedid, ...login }), successText);
  }

  private restoreRecord(record: ApprovedRecord) {
    const { path, successText } = this.kind().restoration;
    return this.sendChange(remove(path, { approveid: record.approvedid }), successText);
  }

  private getRecordName(record: ApprovedRecord) {
    return getRowName(record, this.kind().columns, dashes);
  }

  /**
   * Sends a change, then reloads the list. If there's no clear response, the change may still have gone through, so the
   * message asks the user to check the list.
   */
  private async sendChange(request: Request, successResponse: string) {
    const noResponseHint = 'Please check the list to see whether it was done.';
    const isChanged = await this.serverActions.submit(request, { successResponse, noResponseHint });
    this.reload({ isChanged });
  }

  /** Reloads the counts and the list. After a successful change, the page switches back to the pending invoices. */
  private reload({ isChanged }: { isChanged: boolean }) {
    this.counts.forEach(count => count.reload());
    if (isChanged && this.status() !== 'Pending') this.status.set('Pending');
    else this.approvedRecords.reload();
  }
}
