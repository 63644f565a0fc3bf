import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Answers, Expected } from '@app/blocks/answers';
import { Dialogs } from '@app/services/dialogs';
import { get, post, Request, segments } from '@app/services/server/request';
import { speaksOfTrouble } from '@app/services/server/meaning';
import { NewUser, userChange } from '@app/services/server/user-change';
import { Session } from '@app/services/session/session';
import { DealerLists } from '../dealers/dealer-lists';

interface Company {
  companyID: string;
  companyName: string;
  contactNo: string;
}

/** What the three steps send. Screens write the records differently, and the servers know them all. */
export interface CompanyRecords {
  query: { providerName: string; companyid: string };
  company: Company;
  manager: NewUser;
  administrator: { userId: string; [field: string]: string };
  /** Said when somebody has the company's id. */
  taken?: string;
  /** Told the id that the server has for the company, be it new or somebody's. */
  known?: (companyId: string) => void;
}

/** A record as it was sent last. Until the server has answered, it is open whether it arrived. */
interface Sent<T> {
  record?: Partial<T>;
  isOpen: boolean;
}

/** How far a company has come that still lacks users. */
interface Progress {
  /** The server's id for it. */
  companyId: string;
  company?: Sent<Company>;
  manager?: Sent<NewUser>;
  administrator?: Sent<NewUser>;
}

/** What the tab remembers of it. All else, as passwords, counts as changed in the next session. */
const lasting = ['companyId', 'company', 'manager', 'administrator', 'isOpen', 'record', 'companyName', 'contactNo'];

const alreadyExists = 'Company already exist.';
const userExists = 'User Already Available';
const numberTaken = 'Available: a company has this number';

/**
 * Creates a company with its fleet manager and its administrator. A step that fails ends it, and the next try goes on
 * from there, after a reload too. What was typed last holds: whatever exists by then is changed.
 */
@Injectable({ providedIn: 'root' })
export class CompanyCreation {
  private readonly answers = inject(Answers);
  private readonly dialogs = inject(Dialogs);
  private readonly lists = inject(DealerLists);
  private readonly session = inject(Session);

  private unfinished = this.begun();

  constructor() {
    // The passwords go with the session in which they were typed.
    this.session.ended.subscribe(() => (this.unfinished = this.begun()));
  }

  isUnfinished(query: CompanyRecords['query']) {
    return !!this.unfinished.get(keyOf(query))?.company;
  }

  /** Whether the company was begun here, and has nobody yet who could log in. */
  lacksUsers(companyId: string) {
    return [...this.unfinished.values()].some(progress => progress.company && progress.companyId === companyId);
  }

  /** Tells whether everything was created; the user has seen why not. */
  async create(records: CompanyRecords) {
    const key = keyOf(records.query);
    const progress = this.unfinished.get(key) ?? { companyId: records.company.companyID };
    this.unfinished.set(key, progress);
    const isDone =
      (await this.addCompany(records, progress)) &&
      (await this.addManager(records, progress)) &&
      (await this.changeCompany(records, progress)) &&
      (await this.addAdministrator(records, progress));
    if (isDone || !progress.company) this.unfinished.delete(key);
    this.remember();
    return isDone;
  }

  private begun() {
    return new Map(this.session.remembered('begunCompanies') as [string, Progress][] | undefined);
  }

  private remember() {
    this.session.remember('begunCompanies', JSON.parse(JSON.stringify([...this.unfinished], lasting)));
  }

  /** The same, unless somebody else has the contact number, for which the server says "Available". */
  async createReachable(records: CompanyRecords) {
    const { company, query } = records;
    const begun = this.unfinished.get(keyOf(query))?.company;
    if (begun && !begun.isOpen && begun.record?.contactNo === company.contactNo) return this.create(records);
    const { accepted, text } = await this.checkContact(company.contactNo, { Available: '' });
    if (accepted || (text === 'Available' && (await this.ownsNumber(records)))) return this.create(records);
    return false;
  }

  /** Whether it is this company that has the number. One that began with another number may have come to it. */
  private async ownsNumber({ company, query }: CompanyRecords) {
    if (company.companyID === company.contactNo) {
      const request = get(`/login/checkcompany${segments(company.contactNo)}`);
      const expected = { accepted: { Unchanged: '' }, refused: numberTaken, loader: false, harmless: true };
      return this.answers.tell(request, expected);
    }
    const isOwn = await this.isOwn(company, this.unfinished.get(keyOf(query))?.company?.record);
    if (!isOwn) void this.dialogs.showConfirm(this.begunWith(company.contactNo, query) ?? numberTaken, 'refusal');
    return isOwn;
  }

  /** Tells whoever begins a company once more, under another id, which one to finish. */
  private begunWith(contactNo: string, { providerName }: CompanyRecords['query']) {
    const own = [...this.unfinished].filter(([key]) => key.startsWith(keyOf({ providerName, companyid: '' })));
    const begun = own.find(([, { company }]) => company?.record?.contactNo === contactNo)?.[1];
    if (!begun) return undefined;
    const { companyId, manager } = begun;
    const lacks = manager && !manager.isOpen ? 'an administrator' : 'a fleet manager and an administrator';
    return `Available: ${companyId} has this number, and still lacks ${lacks}. Please create it again to finish it.`;
  }

  /** Accepted is a number that nobody has. */
  checkContact(contactNo: string, refused: Record<string, string> = { Available: numberTaken }) {
    const request = get('/global/validate/contact', { contactNo });
    return this.answers.send(request, { accepted: { 'Not Available': '' }, refused, loader: false, harmless: true });
  }

  private async addCompany({ query, company, taken = alreadyExists, known }: CompanyRecords, progress: Progress) {
    const before = progress.company;
    const isMade = before && !before.isOpen;
    if (isMade && !(await this.isGone(progress, company))) {
      known?.(progress.companyId);
      return true;
    }
    progress.company = { record: company, isOpen: true };
    this.remember();
    const request = post('/user/provider/company', company, query);
    const { accepted, text, value } = await this.answers.send<{ CompanyID?: string }>(request, {
      accepted: { 'Company added successfully.': '' },
      refused: { [alreadyExists]: '' },
      silence: silent('company'),
      by: 'toast',
      loader: false,
      repeatable: true,
    });
    if (value?.CompanyID) known?.((progress.companyId = value.CompanyID));
    if (text === alreadyExists && (isMade || (await this.isOwn(company, before?.record)))) {
      progress.company = { record: before?.record, isOpen: false };
      return true;
    }
    if (text === alreadyExists) void this.dialogs.presentToast(taken, 'refusal');
    if (text !== undefined) progress.company = accepted ? { record: company, isOpen: false } : undefined;
    // A new one has no users yet.
    if (accepted) progress.manager = progress.administrator = undefined;
    return accepted;
  }

  /** Whoever was asked to help may have deleted what was begun. */
  private async isGone({ companyId }: Progress, { companyID, contactNo }: Company) {
    if (companyID === contactNo) return false;
    const companies = await firstValueFrom(this.lists.companies());
    return !!companies && !companies.some(company => company.companyId === companyId);
  }

  /** Whoever signs up with a phone has its number for the company's id; a dealer knows his customers. */
  private async isOwn(company: Company, sent: Partial<Company> = company) {
    if (company.companyID === company.contactNo) return true;
    const companies = await firstValueFrom(this.lists.companies());
    return !!companies?.some(
      ({ companyId, companyName, contact }) =>
        companyId === company.companyID &&
        [company, sent].some(known => known.companyName === companyName && known.contactNo === contact),
    );
  }

  private async addManager({ manager }: CompanyRecords, progress: Progress) {
    const before = progress.manager;
    if (before && !before.isOpen) return this.changeUser('fleet manager', manager, before);
    progress.manager = { record: manager, isOpen: true };
    const { accepted, text } = await this.add('fleet manager', post('/global/newFleetCreation', manager), {
      // The server has no fixed word for a yes.
      accepted: { when: (answer, text) => text !== userExists && !speaksOfTrouble(answer), say: '' },
      refused: { [userExists]: '', else: refusal('fleet manager') },
    });
    if (text === userExists) {
      // Without a try of one's own, the company was finished long ago.
      if (!before) {
        progress.company = undefined;
        void this.dialogs.presentToast(alreadyExists, 'refusal');
        return false;
      }
      progress.manager = { ...before, isOpen: false };
      return this.changeUser('fleet manager', manager, progress.manager);
    }
    if (text !== undefined) progress.manager = accepted ? { record: manager, isOpen: false } : before;
    return accepted;
  }

  private async changeCompany({ company, query }: CompanyRecords, { company: sent }: Progress) {
    if (isSame(sent!.record, company)) return true;
    const request = post('/user/provider/editcompany', company, query);
    const { accepted } = await this.add('company', request, {
      accepted: { 'updated successfully': '' },
      silence: silent('company', 'changed'),
    });
    if (accepted) sent!.record = company;
    return accepted;
  }

  private async addAdministrator({ manager, administrator }: CompanyRecords, progress: Progress) {
    const before = progress.administrator;
    progress.administrator = { record: before?.record ?? manager, isOpen: true };
    const { accepted, text } = await this.add('administrator', post('/global/companyCreation', administrator), {
      accepted: {
        when: answer => (isRecord(answer) ? answer.result : answer) === 'updated successfully',
        say: '',
      },
      refused: refusal('administrator'),
    });
    if (text !== undefined) progress.administrator = before;
    // An earlier try may have arrived after all, with what was typed then.
    return (
      accepted && (!before || this.changeUser('administrator', { ...manager, userName: administrator.userId }, before))
    );
  }

  private async changeUser(who: string, user: NewUser, sent: Sent<NewUser>) {
    if (isSame({ ...sent.record, userName: user.userName }, user)) return true;
    const { accepted } = await this.add(who, userChange(user), {
      accepted: { 'successfully updated': '' },
      refused: refusal(who, 'changed'),
      silence: silent(`company's ${who}`, 'changed'),
    });
    if (accepted) sent.record = user;
    return accepted;
  }

  private add<T>(who: string, request: Request, expected: Expected<T>) {
    this.remember();
    return this.answers.send(request, {
      silence: silent(`company's ${who}`),
      loader: false,
      repeatable: true,
      ...expected,
    });
  }
}

const isRecord = (answer: unknown): answer is { result?: unknown } => typeof answer === 'object' && answer !== null;
const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

const keyOf = ({ providerName, companyid }: CompanyRecords['query']) => `${providerName} ${companyid}`;

const refusal = (who: string, done = 'created') => `The company's ${who} was not ${done}. Please Contact Support Team`;
const silent = (what: string, done = 'created') =>
  `The ${what} was not ${done}: the server did not answer. Please try again.`;
