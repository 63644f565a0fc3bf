import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Answers, Expected } from '@app/blocks/answers';
import { Questions } from '@app/blocks/questions';
import { Saving } from '@app/blocks/record-form/saving';
import { Dialogs } from '@app/services/dialogs';
import { get, post, Request, segments } from '@app/services/server/request';
import { speaksOfTrouble } from '@app/services/server/meaning';
import { NewUser, userChange } from '@app/services/server/user-change';
import { Session } from '@app/services/session/session';
import { DealerLists } from '../dealers/dealer-lists';
import { administratorOf } from './company-records';
import { Company, CompanyRecords, nextStep, Progress, standing } from './company-steps';

/** What the tab remembers of a company. All else, as passwords, counts as changed in the next session. */
const lasting = 'companyId managerName company isMade manager administrator isOpen record companyName contactNo';

const alreadyExists = 'Company already exist.';
const userExists = 'User Already Available';
const numberTaken = 'Available: a company has this number';

/**
 * Creates a company with its fleet manager and its administrator. A step that fails ends it, and the next try goes on
 * from there, after a reload too. What was typed last holds: whatever was made here by then is changed.
 */
@Injectable({ providedIn: 'root' })
export class CompanyCreation {
  private readonly answers = inject(Answers);
  private readonly dialogs = inject(Dialogs);
  private readonly lists = inject(DealerLists);
  private readonly questions = inject(Questions);
  private readonly saving = inject(Saving);
  private readonly session = inject(Session);

  private readonly unfinished = signal(this.remembered());

  constructor() {
    // The passwords go with the session in which they were typed.
    this.session.ended.subscribe(() => this.unfinished.set(this.remembered()));
  }

  /** Whether the tab remembers it so. */
  isUnfinished(query: CompanyRecords['query']) {
    return !!this.unfinished().get(keyOf(query))?.company;
  }

  /**
   * Whether the company was begun here, and nobody has finished it elsewhere, which the tab then forgets. Nothing when
   * the server does not say. Where that leaves it open, people are asked, unless they are typing.
   */
  async isBegun(companyId: string, { isTyping = false } = {}): Promise<boolean | undefined> {
    const begun = [...this.unfinished()].find(([, { company, ...known }]) => company && known.companyId === companyId);
    if (!begun) return false;
    const [key, progress] = begun;
    const managers = await this.managersOf(companyId);
    if (!managers) return undefined;
    const state = () => standing({ ...progress, managers });
    if (state() === 'unsure' && !isTyping) await this.askWhoseManager(progress);
    if (state() !== 'finished') return true;
    this.unfinished().delete(key);
    this.remember();
    return false;
  }

  /** Tells whether everything was created; the user has seen why not. */
  async create(records: CompanyRecords) {
    return !!(await this.saving.once(records.query, () => this.takeSteps(records)));
  }

  /** Each step tells whether the next one may follow. */
  private async takeSteps(records: CompanyRecords) {
    const { query, company, manager } = records;
    const key = keyOf(query);
    const progress = this.unfinished().get(key) ?? { companyId: company.companyID, managerName: manager.userName };
    this.unfinished().set(key, progress);
    await this.lookAgain(progress, records);
    let step = nextStep(progress, records);
    while (step && (await this[step](progress, records))) step = nextStep(progress, records);
    if (!step || !progress.company) this.unfinished().delete(key);
    this.remember();
    return !step;
  }

  private remembered() {
    return new Map(this.session.remembered('begunCompanies') as [string, Progress][] | undefined);
  }

  private remember() {
    this.unfinished.update(unfinished => new Map(unfinished));
    this.session.remember('begunCompanies', JSON.parse(JSON.stringify([...this.unfinished()], lasting.split(' '))));
  }

  /** The same, unless somebody else has the contact number, for which the server says "Available". */
  async createReachable(records: CompanyRecords) {
    const { company, query } = records;
    const begun = this.unfinished().get(keyOf(query))?.company;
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
    const isOwn = await this.isOwn(company, this.unfinished().get(keyOf(query))?.company?.record);
    if (!isOwn) {
      const begun = await this.begunWith(company.contactNo, query);
      void this.dialogs.showConfirm(begun ?? numberTaken, 'refusal');
    }
    return isOwn;
  }

  /** Tells whoever begins a company once more, under another id, which one to finish. */
  private async begunWith(contactNo: string, { providerName }: CompanyRecords['query']) {
    const own = [...this.unfinished()].filter(([key]) => key.startsWith(keyOf({ providerName, companyid: '' })));
    const begun = own.find(([, { company }]) => company?.record?.contactNo === contactNo)?.[1];
    if (!begun || !(await this.isBegun(begun.companyId))) return undefined;
    const { companyId, manager } = begun;
    const lacks = manager && !manager.isOpen ? 'an administrator' : 'a fleet manager and an administrator';
    return `Available: ${companyId} has this number, and still lacks ${lacks}. Please create it again to finish it.`;
  }

  /** Accepted is a number that nobody has. */
  checkContact(contactNo: string, refused: Record<string, string> = { Available: numberTaken }) {
    const request = get('/global/validate/contact', { contactNo });
    return this.answers.send(request, { accepted: { 'Not Available': '' }, refused, loader: false, harmless: true });
  }

  /** Whoever was asked to help may have deleted what was begun. */
  private async lookAgain(progress: Progress, { company: { companyID, contactNo }, known }: CompanyRecords) {
    progress.managers = undefined;
    if (!progress.company || progress.company.isOpen) return;
    const companies = companyID === contactNo ? null : await firstValueFrom(this.lists.companies());
    if (companies && !companies.some(({ companyId }) => companyId === progress.companyId))
      progress.company.isOpen = true;
    else known?.(progress.companyId);
  }

  private async addCompany(progress: Progress, { query, company, taken = alreadyExists, known }: CompanyRecords) {
    const before = progress.company;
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
    if (accepted) {
      progress.company.isOpen = false;
      progress.isMade = true;
      progress.managers = [];
      progress.manager = progress.administrator = undefined;
    } else if (text === alreadyExists && (progress.isMade || (await this.isOwn(company, before?.record)))) {
      progress.company = { record: before?.record, isOpen: false };
    } else if (text !== undefined) {
      progress.company = undefined;
      if (text === alreadyExists) void this.dialogs.presentToast(taken, 'refusal');
    }
    return !!progress.company && !progress.company.isOpen;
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

  private async findManagers(progress: Progress) {
    progress.managers = (await this.managersOf(progress.companyId)) ?? undefined;
    if (!progress.managers) void this.dialogs.presentSilence();
    return !!progress.managers;
  }

  /** Whoever signs up himself owns what has the number of his phone. */
  private async managersOf(companyId: string) {
    if (this.session.visitor() !== 'dealer') return [];
    return firstValueFrom(this.lists.managersOf({ companyId, userId: administratorOf(companyId) }));
  }

  private async refuse(progress: Progress) {
    progress.company = undefined;
    void this.dialogs.presentToast(alreadyExists, 'refusal');
    return false;
  }

  /** After a lost answer the fleet manager may have been made here or, with all the rest, elsewhere. */
  private async askWhoseManager(progress: Progress) {
    const [finished, begun] = ['Yes, leave it as it is', 'No, finish it now'];
    const question = `${progress.companyId} has a fleet manager by now. Has somebody finished it elsewhere?`;
    const way = await this.questions.choose(question, [finished, begun]);
    if (way) progress.manager = way === begun ? { isOpen: false } : undefined;
    return !!way;
  }

  private async addManager(progress: Progress, { manager }: CompanyRecords) {
    const before = progress.manager;
    progress.manager = { record: manager, isOpen: true };
    const { accepted, text } = await this.add('fleet manager', post('/global/newFleetCreation', manager), {
      // The server has no fixed word for a yes.
      accepted: { when: (answer, text) => text !== userExists && !speaksOfTrouble(answer), say: '' },
      refused: { [userExists]: '', else: refusal('fleet manager') },
    });
    if (accepted) progress.manager.isOpen = false;
    else if (text !== undefined) progress.manager = before;
    if (text !== userExists) return accepted;
    // Without a try of one's own, the company was finished long ago.
    if (!before) return this.refuse(progress);
    progress.manager = { isOpen: false };
    return true;
  }

  private async changeManager(progress: Progress, { manager }: CompanyRecords) {
    const isChanged = await this.changeUser('fleet manager', manager);
    if (isChanged) progress.manager!.record = manager;
    return isChanged;
  }

  private async changeCompany(progress: Progress, { company, query }: CompanyRecords) {
    const request = post('/user/provider/editcompany', company, query);
    const { accepted } = await this.add('company', request, {
      accepted: { 'updated successfully': '' },
      silence: silent('company', 'changed'),
    });
    if (accepted) progress.company!.record = company;
    return accepted;
  }

  private async addAdministrator(progress: Progress, { manager, administrator }: CompanyRecords) {
    const before = progress.administrator;
    // An earlier try may have arrived after all, with what was typed then.
    progress.administrator = { record: before?.record ?? manager, isOpen: true };
    const { accepted, text } = await this.add('administrator', post('/global/companyCreation', administrator), {
      accepted: {
        when: answer => (isRecord(answer) ? answer.result : answer) === 'updated successfully',
        say: '',
      },
      refused: refusal('administrator'),
    });
    if (accepted) progress.administrator.isOpen = false;
    else if (text !== undefined) progress.administrator = before;
    return accepted;
  }

  private async changeAdministrator(progress: Progress, { manager, administrator }: CompanyRecords) {
    const isChanged = await this.changeUser('administrator', { ...manager, userName: administrator.userId });
    if (isChanged) progress.administrator!.record = manager;
    return isChanged;
  }

  private async changeUser(who: string, user: NewUser) {
    const { accepted } = await this.add(who, userChange(user), {
      accepted: { 'successfully updated': '' },
      refused: refusal(who, 'changed'),
      silence: silent(`company's ${who}`, 'changed'),
    });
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

const keyOf = ({ providerName, companyid }: CompanyRecords['query']) => `${providerName} ${companyid}`;

const refusal = (who: string, done = 'created') => `The company's ${who} was not ${done}. Please Contact Support Team`;
const silent = (what: string, done = 'created') =>
  `The ${what} was not ${done}: the server did not answer. Please try again.`;
