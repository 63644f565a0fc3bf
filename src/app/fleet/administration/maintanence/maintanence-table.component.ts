import { Component, inject } from '@angular/core';
import { pdf, sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { latest } from '@app/services/latest';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { Reminder } from './reminder';
import { fileColumns, gridColumns, reminderSection } from './reminder-list';

/** The reminders in a grid. */
@Component({
  selector: 'app-maintanence-table',
  imports: [ListPage],
  template: `<app-list-page heading="Maintenance" [of]="table" />`,
})
export class MaintanenceTableComponent {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  protected readonly reminders = latest(() => {
    const { companyId, userId: branchId } = this.session.user();
    return this.server.list<Reminder>(post('/device/maintenancedata', { companyId, branchId, eventId: 'all' }));
  }, []);

  protected readonly section = reminderSection(this.reminders);

  protected readonly table: Table<Reminder> = {
    rows: this.reminders,
    none: 'No reminders',
    columns: gridColumns,
    actions: this.section.actions,
    exports: [sheet('Maintanence', fileColumns), pdf('Maintanence', fileColumns)],
    card: this.section.card,
  };
}
