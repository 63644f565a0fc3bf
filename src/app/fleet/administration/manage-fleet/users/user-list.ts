import { inject } from '@angular/core';
import { register } from '@app/blocks/list-page/register';
import { Latest } from '@app/services/latest';
import { Rights } from '@app/services/session/rights';
import { FleetUser, userDeletion } from './user';
import { UserformComponent } from './userform.component';

export function userRegister(rows: Latest<readonly FleetUser[]>) {
  const rights = inject(Rights);
  return register<FleetUser>({
    rows,
    key: 'emailAddress',
    none: 'No users',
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
      when: () => rights.may('Delete'),
      ask: { header: 'Delete ', message: 'Are you sure you want to delete?' },
      deletion: userDeletion('FleetManager'),
    },
    card: { heading: 'emailAddress', empty: { text: '-NA-', also: [0, false] } },
  });
}
