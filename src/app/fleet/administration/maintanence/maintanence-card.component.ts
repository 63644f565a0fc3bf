import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { listResource } from '@app/services/server-resource';
import { get, toPathSegments } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { Reminder } from './reminder';
import { createReminderTable } from './reminder-list';

/** The reminder list on phones. It uses a different endpoint from the desktop version. */
@Component({
  selector: 'app-maintanence-card',
  imports: [ListPage],
  template: `<app-list-page heading="Maintenance" [table]="table" />`,
})
export class MaintanenceCardComponent {
  private readonly session = inject(Session);

  private readonly reminders = listResource<Reminder>(() => {
    const { companyId: companyID, userId: branchID } = this.session.user();
    const filter = JSON.stringify({ companyID, branchID, eventId: 'all' });
    return get(`/api/vts/company/branch/assets/maintenance${toPathSegments(filter)}`);
  });

  protected readonly table = createReminderTable(this.reminders);
}
