import { inject, Injectable, signal } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { Questions } from '@app/blocks/questions';
import { Saving } from '@app/blocks/record-form/saving';
import { Dialogs } from '@app/services/dialogs';
import { get, post, Request, pathSegments } from '@app/services/server/request';
import { looksLikeError } from '@app/services/server/response-meaning';
import { NewUser, userChange } from '@app/services/server/user-change';
import { Session } from '@app/services/session/session';
import { Progress } from '@app/services/progress';
import { DealerLists, ListedCompany } from '../dealers/dealer-lists';
import { administratorOf, Company, CompanyRecords } from './company-records';
import { hasManager, isOwn, Stage, wasMade } from './company-stage';

const alreadyExists = 'Company already exist.';
const userExists = 'User Already Available';
const numberTaken = 'Available: a company has this number';

/** After a refusal the company may exist without its users, so `reloadIfRefused` refreshes the list of companies. */
const quietly = { loader: false, retryWithoutAsking: true, reloadIfRefused: true };

/**
 * Creates a company with its fleet manager and its administrator. A step that fails ends it, and the next try goes on
 * from there, after a reload too. What was typed last holds: whatever an earlier try has made is changed.
 */
@Injectable({ providedIn: 'root' })
export class CompanyCreation {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly lists = inject(DealerLists);
  private readonly questions = inject(Questions);
  private readonly saving = inject(Saving);
  private readonly session = inject(Session);
  private readonly progress = inject(Progress);

  private readonly unfinished = signal(this.session.remembered('unfinishedCompanies') ?? {});

  /** Whether the tab remembers it so. */
  isUnfinished(companyId: string) {
    return !!this.stageOf(companyId);
  }

  private stageOf(companyId: string) {
    return this.unfinished()[this.keyOf(companyId)] as Stage | undefined;
  }

  /** Without a stage the tab forgets the company. */
  private note(companyId: string, stage?: Stage) {
    this.unfinished.update(others => ({ ...others, [this.keyOf(companyId)]: stage }));
    this.session.remember('unfinishedCompanies', this.unfinished());
  }

  /** The next dealer in this tab has begun none of them. */
  private keyOf(companyId: string) {
    return `${this.session.adminLocalStorage.dealerLoginData?.companyId} ${companyId}`;
  }

  /**
   * Whether a company that was begun here still lacks users. Whoever has finished it elsewhere has given it a fleet
   * manager who was not made here, and the tab then forgets it. Where a lost answer leaves that open, people are asked,
   * unless they are typing. Nothing when the server does not say. Managers whom it has `named` are not asked for again.
   */
  async standing(companyId: string, { isTyping = false, named }: { isTyping?: boolean; named?: string[] } = {}) {
    const managers = named ?? (this.isUnfinished(companyId) ? await this.managersOf(companyId) : []);
    // Another form may have brought it further meanwhile.
    const stage = this.stageOf(companyId);
    if (!stage) return 'finished';
    if (!managers) return undefined;
    const mayBeOwn = managers.every(name => name === companyId);
    const wasMadeHere = hasManager(stage) || (stage === 'maybe manager' && !this.isDealer());
    if (!managers.length || (mayBeOwn && wasMadeHere)) return 'begun';
    if (mayBeOwn && stage === 'maybe manager') {
      const [finished, begun] = ['Yes, leave it as it is', 'No, finish it now'];
      const question = `${companyId} now has a fleet manager. Has it been finished elsewhere?`;
      const way = isTyping ? undefined : await this.questions.choose(question, [finished, begun]);
      if (way === begun) this.note(companyId, 'manager');
      if (way !== finished) return way ? 'begun' : 'unsure';
    }
    this.note(companyId);
    return 'finished';
  }

  private isDealer() {
    return this.session.visitor() === 'dealer';
  }

  /** Whoever signs up himself owns what has the number of his phone. */
  private async managersOf(companyId: string) {
    if (!this.isDealer()) return [];
    return this.progress.track(this.lists.managersOf({ companyId, userId: administratorOf(companyId) }, []));
  }

  /** Creates it unless somebody else has the contact number, for which the server says "Available". */
  async createReachable(records: CompanyRecords) {
    const { accepted, text } = await this.checkContact(records.company.contactNo, { Available: '' });
    if (accepted || (text === 'Available' && (await this.ownsNumber(records)))) return this.create(records);
    return false;
  }

  /** Accepted is a number that nobody has. */
  checkContact(contactNo: string, refused: Record<string, string> = { Available: numberTaken }) {
    const request = get('/global/validate/contact', { contactNo });
    return this.serverActions.send(request, {
      accepted: { 'Not Available': '' },
      refused,
      loader: false,
      safeToRepeat: true,
    });
  }

  /** Whether it is this company that has the number. One that began with another number may have come to it. */
  private async ownsNumber({ company }: CompanyRecords) {
    const { companyID, contactNo } = company;
    if (companyID === contactNo) {
      const request = get(`/login/checkcompany${pathSegments(contactNo)}`);
      const expected = { accepted: { Unchanged: '' }, refused: numberTaken, loader: false, safeToRepeat: true };
      return this.serverActions.submit(request, expected);
    }
    const companies = await this.companies();
    const holders = companies?.filter(({ contact }) => contact === contactNo);
    const stage = this.stageOf(companyID);
    const own = companies?.find(listed => isOwn(listed, company, stage));
    // Some servers list no company that still lacks users, or leave its number out. One that no other has is then its own.
    if (own?.contact ? own.contact === contactNo : wasMade(stage) && holders?.length === 0) return true;
    if (holders) void this.dialogs.showConfirm((await this.begunAmong(holders)) ?? numberTaken, 'refusal');
    else void this.dialogs.presentNoResponse();
    return false;
  }

  /** Tells whoever begins a company once more, under another id, which one to finish. */
  private async begunAmong(holders: ListedCompany[]) {
    const { companyId } = holders.find(({ companyId }) => this.isUnfinished(companyId)) ?? {};
    const standing = companyId && (await this.standing(companyId));
    if (!standing || standing === 'finished') return undefined;
    const lacks = hasManager(this.stageOf(companyId)) ? 'an administrator' : 'a fleet manager and an administrator';
    return `Available: ${companyId} has this number but still needs ${lacks}. Please create it again to finish it.`;
  }

  private companies() {
    return this.progress.track(this.lists.companies());
  }

  /** Tells whether everything was created; the user has seen why not. */
  async create(records: CompanyRecords) {
    return !!(await this.saving.runExclusively(records.query, () => this.takeSteps(records)));
  }

  /** Each step tells whether the next one may follow. Whatever is finished elsewhere is never changed. */
  private async takeSteps(records: CompanyRecords) {
    const { company, query } = records;
    const isNew = await this.addCompany(records);
    const isDone =
      isNew !== undefined &&
      (isNew || (await this.mayGoOn(company.companyID))) &&
      (await this.addManager(records)) &&
      (isNew || (await this.change('company', post('/user/provider/editcompany', company, query)))) &&
      (await this.addAdministrator(records));
    if (isDone) this.note(company.companyID);
    return isDone;
  }

  /** Whether the company is new; nothing where it can't be finished here. */
  private async addCompany({ query, company, taken = alreadyExists, known }: CompanyRecords) {
    const { companyID } = company;
    const stage = this.stageOf(companyID);
    const isMade = wasMade(stage);
    // Whoever was asked to help may have deleted what was begun.
    if (isMade && (await this.isListed(company, stage)) !== false) {
      known?.(companyID);
      return false;
    }
    this.note(companyID, isMade ? 'maybe manager' : 'maybe company');
    const request = post('/user/provider/company', company, query);
    const { accepted, text, value } = await this.serverActions.send<{ CompanyID?: string }>(request, {
      accepted: { 'Company added successfully.': '' },
      refused: { [alreadyExists]: '' },
      noResponse: silent('company'),
      showAs: 'toast',
      ...quietly,
    });
    if (value?.CompanyID) known?.(value.CompanyID);
    if (text === undefined) return undefined;
    const isTaken = text === alreadyExists;
    const isCreated = accepted || (isTaken && !isMade && (await this.isListed(company, stage)));
    // A rejection does not tell whether an earlier request has created the company.
    this.note(companyID, isCreated ? 'company' : stage);
    if (isCreated) return accepted;
    // Some servers list no company that still lacks users.
    if (isTaken && isMade) return false;
    if (isCreated === undefined) void this.dialogs.presentNoResponse();
    else if (isTaken) void this.dialogs.presentToast(taken, 'refusal');
    return undefined;
  }

  /** Whoever signs up with a phone has its number for the company's id; a dealer knows his customers. */
  private async isListed(company: Company, stage?: Stage) {
    if (company.companyID === company.contactNo) return true;
    return (await this.companies())?.some(listed => isOwn(listed, company, stage));
  }

  private async mayGoOn(companyId: string, named?: string[]) {
    const standing = await this.standing(companyId, { named });
    if (!standing) void this.dialogs.presentNoResponse();
    if (standing === 'finished') void this.dialogs.presentToast(alreadyExists, 'refusal');
    return standing === 'begun';
  }

  private async addManager({ company: { companyID }, manager }: CompanyRecords) {
    const stage = this.stageOf(companyID);
    if (hasManager(stage)) {
      const isChanged = await this.changeUser('fleet manager', manager);
      // Some refusals sound like a yes. Then there is nobody to change, and the next try makes him.
      const isMissing = !isChanged && stage === 'manager' && (await this.managersOf(companyID))?.length === 0;
      if (isMissing) this.note(companyID, 'maybe manager');
      return isChanged;
    }
    this.note(companyID, 'maybe manager');
    const { accepted, text } = await this.serverActions.send(post('/global/newFleetCreation', manager), {
      // The server has no fixed word for a yes.
      accepted: { isSuccess: (answer, text) => text !== userExists && !looksLikeError(answer), message: '' },
      refused: { [userExists]: '', else: refusal('fleet manager') },
      noResponse: silent("company's fleet manager"),
      ...quietly,
    });
    if (text !== undefined) this.note(companyID, accepted ? 'manager' : stage);
    if (text !== userExists) return accepted;
    return (await this.mayGoOn(companyID, [companyID])) && this.changeUser('fleet manager', manager);
  }

  private async addAdministrator({ company: { companyID }, manager, administrator }: CompanyRecords) {
    const stage = this.stageOf(companyID);
    this.note(companyID, 'maybe administrator');
    const request = post('/global/companyCreation', administrator);
    const { accepted, text } = await this.serverActions.send<string | { result?: string }>(request, {
      accepted: {
        isSuccess: answer => (typeof answer === 'string' ? answer : answer.result) === 'updated successfully',
        message: '',
      },
      refused: refusal('administrator'),
      noResponse: silent("company's administrator"),
      ...quietly,
    });
    if (!accepted && text !== undefined) this.note(companyID, stage);
    // An earlier try may have arrived after all, with what was typed then.
    if (!accepted || stage !== 'maybe administrator') return accepted;
    return this.changeUser('administrator', { ...manager, userName: administrator.userId });
  }

  private changeUser(who: string, user: NewUser) {
    return this.change(`company's ${who}`, userChange(user), refusal(who, 'changed'));
  }

  private change(what: string, request: Request, refused?: string) {
    const accepted = { 'updated successfully': '', 'successfully updated': '' };
    return this.serverActions.submit(request, { accepted, refused, noResponse: silent(what, 'changed'), ...quietly });
  }
}

const refusal = (who: string, done = 'created') => `The company's ${who} was not ${done}. Please Contact Support Team`;
const silent = (what: string, done = 'created') =>
  `The ${what} may not have been ${done}: the server did not answer. Please try again.`;
