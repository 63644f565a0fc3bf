import { inject } from '@angular/core';
import { CardLook } from '@app/blocks/card/card-list.component';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { Latest } from '@app/services/latest';
import { recordSection } from '../record-section';
import { FleetUser, UserDeletion } from './user';
import { UserformComponent } from './userform.component';

export const userColumns: FieldColumn<FleetUser>[] = [
  { field: 'emailAddress', title: 'User Name' },
  { field: 'userName', title: 'First Name' },
  { field: 'addressLine1', title: 'Address Line 1' },
  { field: 'fax', title: 'Email Address' },
  { field: 'addressCity', title: 'User City' },
  { field: 'countryName', title: 'Country' },
  { field: 'contact', title: 'Contact Number' },
];

/** What can be done with the company's fleet managers, and how they look on a phone. */
export function userSection(records: Latest<readonly FleetUser[]>) {
  const deletion = inject(UserDeletion);
  const { actions, edit } = recordSection<FleetUser>({
    form: UserformComponent,
    records,
    ask: { header: 'Delete ', message: 'Are you sure you want to delete?' },
    delete: user => deletion.delete(user, 'FleetManager'),
  });
  const card: CardLook<FleetUser> = { heading: 'emailAddress', empty: { text: '-NA-', also: [0, false] }, press: edit };
  return { actions, card };
}
