import { inject } from '@angular/core';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { ServerResource } from '@app/services/server-resource';
import { Rights } from '@app/services/session/rights';
import { FleetUser, createUserDeletion } from './user';
import { UserformComponent } from './userform.component';

/** Creates a table for adding, editing and deleting the company's fleet managers. */
export function createUserTable(rows: ServerResource<readonly FleetUser[]>) {
  const rights = inject(Rights);
  return crudTable<FleetUser>({
    rows,
    key: 'emailAddress',
    emptyMessage: 'No users',
    columns: [
      { field: 'emailAddress', title: 'User Name' },
      { field: 'userName', title: 'First Name' },
      { field: 'addressLine1', title: 'Address Line 1' },
      { field: 'fax', title: 'Email Address' },
      { field: 'addressCity', title: 'User City' },
      { field: 'countryName', title: 'Country' },
      { field: 'contact', title: 'Contact Number' },
    ],
    form: UserformComponent,
    removal: {
      when: () => rights.can('Delete'),
      confirmation: { header: 'Delete ', message: 'Are you sure you want to delete?' },
      deletion: createUserDeletion({ roleName: 'FleetManager' }),
    },
    card: { headingField: 'emailAddress', emptyCells: { text: '-NA-', alsoEmpty: [0, false] } },
  });
}
