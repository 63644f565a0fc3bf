import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { serverResource } from '@app/services/server-resource';
import { get, pathSegments } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { FleetUser, withoutPasswords } from './user';
import { userRegister } from './user-list';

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
    const owner = JSON.stringify({ companyID: companyId, branchID: companyId, userID: userId });
    return withoutPasswords(this.server.loadList<FleetUser>(get(`/api/vts/company/branch/user${pathSegments(owner)}`)));
  }, []);

  protected readonly table = userRegister(this.users);
}
