import { inject } from '@angular/core';
import { map, Observable } from 'rxjs';
import { Deletion } from '@app/blocks/deletion';
import { post, remove } from '@app/services/server/request';
import { Session, User } from '@app/services/session/session';

/** A fleet manager in the server's list. */
export interface FleetUser {
  /** The user id for the login. */
  emailAddress: string;
  /** The first name. */
  userName: string;
  addressLine1: string;
  addressLine2: string;
  addressCity: string;
  countryName: string;
  contact: string;
  /** The e-mail address. */
  fax: string;
  companyId: string;
  branchId: string;
  pwd?: string;
}

/** Removes the passwords that the server sends with the list, because the app doesn't need them. */
export const withoutPasswords = (response: Observable<FleetUser[] | null>) =>
  response.pipe(map(users => users && users.map(user => ({ ...user, pwd: undefined }))));

export const companyUsers = ({ companyId, userId }: User) =>
  post('/user/branch/user', { companyId, branchId: companyId, userId });

/** The role has different names in the list and in the form. */
export function userDeletion(roleName: 'FleetManager' | 'fleetmanager'): Deletion<FleetUser> {
  const session = inject(Session);
  return {
    request: ({ companyId, branchId, emailAddress }) =>
      remove('/user/delete/user', undefined, { companyId, branchId, userName: emailAddress, roleName }),
    successMessage: 'Deleted successfully',
    verifyInList: { listRequest: () => companyUsers(session.user()), idField: 'emailAddress' },
  };
}
