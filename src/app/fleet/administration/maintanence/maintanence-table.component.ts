import { Component, inject } from '@angular/core';
import { pdfFile, excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { listResource } from '@app/services/server-resource';
import { Session } from '@app/services/session/session';
import { buildRemindersRequest, Reminder } from './reminder';
import { createReminderTable, exportColumns } from './reminder-list';

/** The reminder list on desktops. */
@Component({
  selector: 'app-maintanence-table',
  imports: [ListPage],
  template: `<app-list-page heading="Maintenance" [table]="table" />`,
})
export class MaintanenceTableComponent {
  private readonly session = inject(Session);

  private readonly reminders = listResource<Reminder>(() => buildRemindersRequest(this.session.user()));

  protected readonly table = {
    ...createReminderTable(this.reminders),
    exports: [excelFile('Maintanence', exportColumns), pdfFile('Maintanence', exportColumns)],
  };
}
