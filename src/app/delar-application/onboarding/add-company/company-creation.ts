import { inject, Injectable } from '@angular/core';
import { environment } from '@env/environment';
import { Answers } from '@app/blocks/answers';
import { AjaxService } from '@app/services/server/ajax.service';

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
  private readonly ajax = inject(AjaxService);
  private readonly answers = inject(Answers);

  /** The company that still lacks its users. */
  private unfinished = '';

  /** Tells whether everything was created; the user has seen why not. */
  async create(entry: SignUp) {
    if (this.unfinished !== entry.contactNo) {
      if (!(await this.isFree(entry.contactNo)) || !(await this.addTheCompany(entry))) return false;
      this.unfinished = entry.contactNo;
    }
    if (!(await this.newFleetCreation(entry)) || !(await this.newCompanyCreation(entry))) return false;
    this.unfinished = '';
    return true;
  }

  private isFree(contactNo: string) {
    const url = `${server()}/global/validate/contact?contactNo=${encodeURIComponent(contactNo)}`;
    return this.answers.tell(this.ajax.ajaxGet(url), { accepted: { 'Not Available': '' } });
  }

  private addTheCompany({ contactNo, address, city, country, countryCode, firstName, email }: SignUp) {
    const query = `providerName=${provider.name}&companyid=${encodeURIComponent(contactNo)}`;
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
    return this.answers.tell(this.ajax.ajaxPostWithBody(`${server()}/user/provider/company?${query}`, record), {
      accepted: { 'Company added successfully.': '' },
      by: 'toast',
    });
  }

  private newFleetCreation({ contactNo, address, city, countryCode, firstName, email }: SignUp) {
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
      userExpiryDate: yearFrom(new Date()),
      companyId: contactNo,
      branchID: contactNo,
      applicationType: 'false',
    };
    return this.answers.tell(this.ajax.ajaxPostMethod(`${server()}/global/newFleetCreation`, record), {
      accepted: { when: () => true, say: '' },
    });
  }

  private newCompanyCreation({ contactNo, firstName, email }: SignUp) {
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
    return this.answers.tell(
      this.ajax.ajaxPostMethod<{ result: string }>(`${server()}/global/companyCreation`, record),
      {
        accepted: { when: answer => 'result' in answer && answer.result === 'updated successfully', say: '' },
        refused: 'Please Contact Support Team',
      },
    );
  }
}

const server = () => environment.serverUrl.web;

/** The last day of a year that begins today, without leading zeros, as the server reads it. */
export function yearFrom(today: Date) {
  const last = new Date(today.getFullYear() + 1, today.getMonth(), today.getDate() - 1);
  return `${last.getFullYear()}-${last.getMonth() + 1}-${last.getDate()}`;
}
