import { inject, Injectable } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { get, post } from '@app/services/server/request';

/** What the three steps send. Screens write the records differently, and the servers know them all. */
export interface CompanyRecords<Manager extends object = object> {
  query: { providerName: string; companyid: string };
  company: { contactNo: string };
  manager: Manager;
  /** Built from the manager whom the server has accepted, maybe at an earlier try. */
  administrator: (manager: Manager) => object;
  /** What the last step answers, where the screen judges it. */
  done?: string;
  /** Said when somebody has the company's id. */
  taken?: string;
  /** Told the id that the server has for the company, be it new or somebody's. */
  known?: (companyId: string) => void;
}

/**
 * Creates a company with its fleet manager and its administrator. A step that fails ends it, and the next try goes on
 * from there: by then the server takes the company for somebody else's.
 */
@Injectable({ providedIn: 'root' })
export class CompanyCreation {
  private readonly answers = inject(Answers);

  /**
   * Companies that still lack users, with the managers whom they have got. After silence it is open whether the company
   * came into being.
   */
  private readonly unfinished = new Map<string, { isOpen?: boolean; contactNo: string; manager?: object }>();

  isUnfinished(query: CompanyRecords['query']) {
    return this.unfinished.has(keyOf(query));
  }

  /** Tells whether everything was created; the user has seen why not. An open company may have been found meanwhile. */
  async create<Manager extends object>(records: CompanyRecords<Manager>, isFound = false) {
    const { query, company, manager, administrator, done, taken, known } = records;
    const key = keyOf(query);
    const begun = this.unfinished.get(key);
    if (!begun || (begun.isOpen && !isFound)) {
      const request = post('/user/provider/company', company, query);
      const { accepted, text, value } = await this.answers.send<{ CompanyID?: string }>(request, {
        accepted: { 'Company added successfully.': '' },
        refused: taken ? { 'Company already exist.': taken } : undefined,
        silence: silent('company'),
        by: 'toast',
        loader: false,
      });
      if (value?.CompanyID) known?.(value.CompanyID);
      const isOpen = text === undefined;
      if (accepted || isOpen) this.unfinished.set(key, { isOpen, contactNo: company.contactNo });
      else this.unfinished.delete(key);
      if (!accepted) return false;
    }
    const reached = this.unfinished.get(key)!;
    if (!reached.manager) {
      if (!(await this.add('fleet manager', post('/global/newFleetCreation', manager)))) return false;
      reached.manager = manager;
    }
    const request = post('/global/companyCreation', administrator(reached.manager as Manager));
    if (!(await this.add('administrator', request, done))) return false;
    this.unfinished.delete(key);
    return true;
  }

  /**
   * The same, unless somebody has the contact number, for which the server says "Available". A company that was begun
   * before has it itself.
   */
  async createReachable<Manager extends object>(records: CompanyRecords<Manager>) {
    const { contactNo } = records.company;
    const begun = this.unfinished.get(keyOf(records.query));
    if (begun && !begun.isOpen) return this.create(records);
    const mayHaveIt = begun?.contactNo === contactNo;
    const { accepted, text } = await this.checkContact(contactNo, mayHaveIt ? { Available: '' } : undefined);
    const isFound = mayHaveIt && text === 'Available';
    return (accepted || isFound) && this.create(records, isFound);
  }

  /** Accepted is a number that nobody has. */
  checkContact(contactNo: string, refused?: Record<string, string>) {
    const request = get('/global/validate/contact', { contactNo });
    return this.answers.send(request, { accepted: { 'Not Available': '' }, refused, loader: false });
  }

  private add(who: string, request: ReturnType<typeof post>, done?: string) {
    return this.answers.tell<string | { result?: string }>(request, {
      accepted: { when: answer => !done || (typeof answer === 'object' ? answer.result : answer) === done, say: '' },
      refused: `The company's ${who} was not created. Please Contact Support Team`,
      silence: silent(`company's ${who}`),
      loader: false,
    });
  }
}

const keyOf = ({ providerName, companyid }: CompanyRecords['query']) => `${providerName} ${companyid}`;

const silent = (what: string) => `The ${what} was not created: the server did not answer. Please try again.`;
