import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { latest } from '@app/services/latest';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { AddFeatureComponent } from './add-feature.component';
import { FleetUser, withoutPasswords } from './user';
import { userColumns, userSection } from './user-list';

/** The company's fleet managers. */
@Component({
  selector: 'app-users',
  imports: [ListPage],
  template: `<app-list-page heading="Users" [of]="table" />`,
})
export class UsersComponent {
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  protected readonly users = latest(() => {
    const { companyId, userId } = this.session.user();
    const owner = { companyId, branchId: companyId, userId };
    return withoutPasswords(this.server.list<FleetUser>(post('/user/branch/user', owner)));
  }, []);

  protected readonly section = userSection(this.users);

  protected readonly table: Table<FleetUser> = {
    rows: this.users,
    none: 'No users',
    empty: { text: '----', also: [0] },
    columns: userColumns,
    actions: [
      ...this.section.actions,
      {
        label: 'Features',
        icon: 'options-outline',
        missing: 'Please select a row to choose its features',
        onRow: user => void this.openFeatures(user),
      },
    ],
    card: this.section.card,
  };

  private async openFeatures(value: FleetUser) {
    await this.popups.open(AddFeatureComponent, { value });
    this.users.reload();
  }
}
