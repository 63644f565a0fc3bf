import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Popups } from '@app/blocks/popup/popups';
import { serverResource } from '@app/services/server-resource';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { AddFeatureComponent } from './add-feature.component';
import { buildUsersRequest, FleetUser, removePasswords } from './user';
import { createUserTable } from './user-list';

/** The company's fleet managers as a table, for desktops. */
@Component({
  selector: 'app-users',
  imports: [ListPage],
  template: `<app-list-page heading="Users" [table]="table" />`,
})
export class UsersComponent {
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  private readonly users = serverResource(
    () => removePasswords(this.server.loadList<FleetUser>(buildUsersRequest(this.session.user()))),
    [],
  );

  private readonly userTable = createUserTable(this.users);

  protected readonly table = {
    ...this.userTable,
    emptyCells: { text: '----', alsoEmpty: [0] },
    actions: [
      ...this.userTable.actions,
      {
        label: 'Features',
        icon: 'options-outline',
        refreshRowsFirst: true,
        noRowMessage: 'Please select a row to choose its features',
        onRow: (user: FleetUser) => void this.openFeatures(user),
      },
    ],
  };

  private async openFeatures(user: FleetUser) {
    await this.popups.open(AddFeatureComponent, { value: user });
    this.users.reload();
  }
}
