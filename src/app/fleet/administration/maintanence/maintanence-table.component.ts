import { Component, inject } from '@angular/core';
import { pdf, sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { listed } from '@app/services/latest';
import { Session } from '@app/services/session/session';
import { companyReminders, Reminder } from './reminder';
import { fileColumns, reminderRegister } from './reminder-list';

/** The reminders in a grid. */
@Component({
  selector: 'app-maintanence-table',
  imports: [ListPage],
  template: `<app-list-page heading="Maintenance" [of]="table" />`,
})
export class MaintanenceTableComponent {
  private readonly session = inject(Session);

  private readonly reminders = listed<Reminder>(() => companyReminders(this.session.user()));

  protected readonly table = {
    ...reminderRegister(this.reminders),
    exports: [sheet('Maintanence', fileColumns), pdf('Maintanence', fileColumns)],
  };
}
