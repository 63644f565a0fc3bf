import { inject, Injectable } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { yearLessADay } from '@app/services/dates';
import { get, post } from '@app/services/server/request';

export interface SignUp {
  firstName: string;
  email: string;
  address: string;
  city: string;
  country: string;
  countryCode?: string;
  contactNo: string;
}

/** The maker's company, under which people sign up by themselves. */
const provider = { name: 'qenta', suffix: '21' };

const timeZones: Record<string, string> = { India: 'Asia/Kolkata', 'Saudi Arabia': 'Asia/Riyadh' };

/**
 * Creates a company with its fleet manager and its administrator. Who logs in with a phone has that number for the
 * company's id, both users and their password. A step that fails ends it, and the next try goes on from there: by
 * then the server takes the company for somebody else's.
 */
@Injectable({ providedIn: 'root' })
export class CompanyCreation {
  private readonly answers = inject(Answers);

  /** The company that still lacks its users. */
  private unfinished = '';

  /** Tells whether everything was created; the user has seen why not. */
  async create(entry: SignUp) {
    if (this.unfinished !== entry.contactNo) {
      if (!(await this.isFree(entry.contactNo)) || !(await this.addCompany(entry))) return false;
      this.unfinished = entry.contactNo;
    }
    if (!(await this.addFleetManager(entry)) || !(await this.addAdministrator(entry))) return false;
    this.unfinished = '';
    return true;
  }

  private isFree(contactNo: string) {
    return this.answers.tell(get('/global/validate/contact', { contactNo }), { accepted: { 'Not Available': '' } });
  }

  private addCompany({ contactNo, address, city, country, countryCode, firstName, email }: SignUp) {
    const query = { providerName: provider.name, companyid: contactNo };
    const record = {
      password: contactNo,
      companyName: contactNo,
      address,
      city,
      region: timeZones[country],
      countryCode,
      companyAdminID: '',
      firstName,
      contactNo,
      branchID: contactNo,
      emailId: email,
      emailID: email,
      companyID: contactNo,
    };
    return this.answers.tell(post('/user/provider/company', record, query), {
      accepted: { 'Company added successfully.': '' },
      by: 'toast',
    });
  }

  /** After a try that ended later on the manager is there already. */
  private addFleetManager({ contactNo, address, city, countryCode, firstName, email }: SignUp) {
    const record = {
      userName: contactNo,
      password: contactNo,
      firstName,
      categoryrole: 'FleetManager',
      userCity: city,
      contactNo,
      useraddress1: address,
      useraddress2: ' ',
      userCountry: countryCode,
      emailId: email,
      emailID: email,
      userExpiryDate: expiryDate(),
      companyId: contactNo,
      branchID: contactNo,
      applicationType: 'false',
    };
    return this.answers.tell(post('/global/newFleetCreation', record), {
      accepted: {
        when: (answer: Result) => ['persisted', 'User Already Available'].includes(resultOf(answer)),
        say: '',
      },
    });
  }

  private addAdministrator({ contactNo, firstName, email }: SignUp) {
    const record = {
      companyname: firstName,
      companyId: contactNo,
      userId: contactNo,
      fmid: contactNo,
      email,
      contact: contactNo,
      password: contactNo,
      suffix: provider.suffix,
    };
    return this.answers.tell(post('/global/companyCreation', record), {
      accepted: { when: (answer: Result) => resultOf(answer) === 'updated successfully', say: '' },
      refused: 'Please Contact Support Team',
    });
  }
}

/** These steps answer with a record or with the bare word. */
type Result = string | { result?: string };

const resultOf = (answer: Result) => (typeof answer === 'object' ? answer.result : answer) ?? '';

/** The last day of a year that begins today, without leading zeros, as the server reads it. */
function expiryDate() {
  const last = yearLessADay(new Date());
  return [last.getFullYear(), last.getMonth() + 1, last.getDate()].join('-');
}
