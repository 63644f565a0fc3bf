import { inject, Injectable } from '@angular/core';
import { map, Observable } from 'rxjs';
import { Answers, anyText } from '@app/blocks/answers';
import { remove } from '@app/services/server/request';

/** A fleet manager of a company, as the server lists them. */
export interface FleetUser {
  /** What the user logs in with. */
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

/** The server sends each user's password along, which nobody here needs. */
export const withoutPasswords = (answer: Observable<FleetUser[] | null>) =>
  answer.pipe(map(users => users && users.map(user => ({ ...user, pwd: undefined }))));

@Injectable({ providedIn: 'root' })
export class UserDeletion {
  private readonly answers = inject(Answers);

  /** Tells whether the user is gone. The list and the form write the role each in its own way. */
  delete({ companyId, branchId, emailAddress }: FleetUser, roleName: 'FleetManager' | 'fleetmanager') {
    const user = { companyId, branchId, userName: emailAddress, roleName };
    return this.answers.tell(remove('/user/delete/user', undefined, user), {
      accepted: anyText('Deleted successfully'),
      silence: 'Try again',
      by: 'toast',
    });
  }
}
