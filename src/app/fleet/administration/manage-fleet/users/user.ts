import { inject } from '@angular/core';
import { map, Observable } from 'rxjs';
import { Deletion } from '@app/blocks/deletion';
import { post, remove } from '@app/services/server/request';
import { Session, User } from '@app/services/session/session';

/** A fleet manager, as sent by the server. Some fields contain something other than their names suggest. */
export interface FleetUser {
  /** The ID that the user logs in with. */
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
export const removePasswords = (loadedUsers: Observable<FleetUser[] | null>) =>
  loadedUsers.pipe(map(users => users?.map(user => ({ ...user, pwd: undefined })) ?? null));

/** Builds the request for all fleet managers of a user's company. */
export const buildUsersRequest = ({ companyId, userId }: User) =>
  post('/user/branch/user', { companyId, branchId: companyId, userId });

interface DeletionOptions {
  /** The role name for fleet managers. The list and the form spell it differently. */
  roleName: 'FleetManager' | 'fleetmanager';
}

export function createUserDeletion({ roleName }: DeletionOptions): Deletion<FleetUser> {
  const session = inject(Session);
  return {
    request: ({ companyId, branchId, emailAddress }) =>
      remove('/user/delete/user', {}, { body: { companyId, branchId, userName: emailAddress, roleName } }),
    successMessage: 'Deleted successfully',
    verifyInList: { listRequest: () => buildUsersRequest(session.user()), idField: 'emailAddress' },
  };
}
