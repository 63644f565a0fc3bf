import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { serverResource } from '@app/services/server-resource';
import { get, toPathSegments } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { FleetUser, removePasswords } from './user';
import { createUserTable } from './user-list';

/** The company's fleet managers as cards, for phones. */
@Component({
  selector: 'app-user-card',
  imports: [ListPage],
  template: `<app-list-page heading="Users" [table]="table" />`,
})
export class UserCardComponent {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  private readonly users = serverResource(() => {
    const { companyId, userId } = this.session.user();
    const filter = JSON.stringify({ companyID: companyId, branchID: companyId, userID: userId });
    const request = get(`/api/vts/company/branch/user${toPathSegments(filter)}`);
    return removePasswords(this.server.loadList<FleetUser>(request));
  }, []);

  protected readonly table = createUserTable(this.users);
}
