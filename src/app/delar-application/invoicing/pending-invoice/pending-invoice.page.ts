import { Component, computed, inject, input, signal } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { Column, dashes, rowName } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { Popups } from '@app/blocks/popup/popups';
import { Dialogs } from '@app/services/dialogs';
import { listResource } from '@app/services/server-resource';
import { Query, remove, Request } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { createAccountsLoginPrompt } from '../../shared/invoice/accounts-login';
import { GenerateInvoiceComponent, invoiceSaved } from '../../shared/invoice/generate-invoice.component';
import { createInvoiceCountResource } from '../../shared/invoice/pending-count';
import { pendingKind, PendingKind, Status, statuses } from '../pending-kinds';
import { ViewDetailsComponent } from './view-details.component';

type Approved = Parameters<PendingKind['details']>[0];

/** Shows the approved invoices of one kind. The user can generate, delete and restore them. */
@Component({
  selector: 'app-pending-invoice',
  imports: [ListPage, ModeSwitchComponent],
  template: `
    <app-list-page [heading]="kind().heading" [back]="kind().page" [table]="table">
      <app-mode-switch search label="Status" [modes]="statuses" [counts]="shownCounts()" [(mode)]="status" />
    </app-list-page>
  `,
})
export class PendingInvoicePage {
  private readonly serverActions = inject(ServerActions);
  private readonly askLogin = createAccountsLoginPrompt();
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly createdby = inject(DealerSession).dealer.userId;

  /** The server's name for the kind of invoices, from the URL. */
  readonly pageName = input('');

  protected readonly kind = computed(() => pendingKind(this.pageName()));
  protected readonly statuses = statuses;
  protected readonly status = signal<Status>('Pending');

  private readonly counts = statuses.map(status => createInvoiceCountResource(() => this.kind().count(status)));
  protected readonly shownCounts = computed(() =>
    Object.fromEntries(statuses.map((status, i) => [status, this.counts[i].value()])),
  );
  private readonly approved = listResource<Approved>(() => this.kind().list(this.status()));

  protected readonly table: Table<Approved> = {
    rows: this.approved,
    key: 'approvedid',
    emptyMessage: 'No invoices',
    emptyCells: { text: '--' },
    columns: () => this.columns(),
  };

  private readonly columns = computed((): Column<Approved>[] => {
    const { columns, draft, generate } = this.kind();
    const isReady = this.status() === 'Pending' && (draft || generate);
    return [
      ...columns,
      { button: 'View', onClick: approved => this.view(approved) },
      ...(isReady ? [this.making] : []),
      ...this.buttons[this.status()],
    ];
  });

  private readonly making: Column<Approved> = {
    button: 'Generate invoice',
    requiresUnchangedRows: true,
    onClick: approved => this.generate(approved),
  };

  private readonly buttons: Record<Status, Column<Approved>[]> = {
    Pending: [
      {
        button: 'Delete',
        isDestructive: true,
        requiresUnchangedRows: true,
        confirmation: { header: ' Delete', message: 'Are you sure you want to Delete?' },
        onClick: approved => this.delete(approved),
      },
    ],
    Close: [],
    Deleted: [
      {
        button: 'Restore',
        requiresUnchangedRows: true,
        confirmation: { header: 'Restore', message: 'Are you sure you want to Restore?' },
        onClick: ({ approvedid: approveid }) => this.carryOn('restore', { approveid }),
      },
    ],
  };

  private view(approved: Approved) {
    const { details, detailColumns: columns } = this.kind();
    void this.popups.open(ViewDetailsComponent, { value: details(approved), columns });
  }

  private async generate(approved: Approved) {
    const { draft, generate } = this.kind();
    if (draft) {
      const isSaved = await this.popups.open(GenerateInvoiceComponent, { draft: draft(approved, this.createdby) });
      this.reload(!!isSaved);
      if (isSaved) void this.dialogs.showConfirm(invoiceSaved, 'success');
    } else if (generate) {
      const login = await this.askLogin(
        `The invoice for bill ${this.nameOf(approved)} will be generated.`,
        'Generate invoice',
      );
      if (login) await this.send(generate.request(approved, login), generate.done);
    }
  }

  private async delete(approved: Approved) {
    const login = await this.askLogin(`Approval ${this.nameOf(approved)} will be deleted.`, 'Confirmation Delete');
    if (login) await this.carryOn('remove', { approveid: approved.approvedid, ...login });
  }

  private nameOf(approved: Approved) {
    return rowName(approved, this.kind().columns, dashes);
  }

  private carryOn(step: 'remove' | 'restore', query: Query) {
    const { path, done } = this.kind()[step];
    return this.send(remove(path, query), done);
  }

  /**
   * Sends a change and reloads the list. Without a response the server may still have made the change, so the message
   * asks the user to check the list.
   */
  private async send(request: Request, successResponse: string) {
    const howToCheck = 'Please check the list to see whether it was done.';
    this.reload(await this.serverActions.submit(request, { successResponse, howToCheck }));
  }

  /** Reloads the counts and the list. After a successful change, the page shows the pending invoices. */
  private reload(isChanged: boolean) {
    this.counts.forEach(count => count.reload());
    if (isChanged && this.status() !== 'Pending') this.status.set('Pending');
    else this.approved.reload();
  }
}
