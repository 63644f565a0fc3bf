import { Component, inject } from '@angular/core';
import { pdf, sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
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
  template: `
    <app-list-page
      heading="Maintenance"
      none="No reminders"
      [rows]="reminders"
      [columns]="columns"
      [card]="section.card"
      [actions]="section.actions"
      [exports]="exports"
    />
  `,
})
export class MaintanenceTableComponent {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  protected readonly reminders = latest(() => {
    const { companyId, userId: branchId } = this.session.user();
    return this.server.list<Reminder>(post('/device/maintenancedata', { companyId, branchId, eventId: 'all' }));
  }, []);

  protected readonly section = reminderSection(this.reminders);
  protected readonly columns = gridColumns;
  protected readonly exports = [sheet('Maintanence', fileColumns), pdf('Maintanence', fileColumns)];
}
