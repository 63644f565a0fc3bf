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
import { getAdministratorId, Company, CompanyRecords } from './company-records';
import { hasFleetManager, isSameCompany, CreationStage, isCompanyCreated } from './company-stage';

const companyExistsMessage = 'Company already exist.';
const userExistsMessage = 'User Already Available';
const numberTakenMessage = 'Available: a company has this number';

/** After a refusal the company may exist without its users, so `reloadIfRefused` refreshes the list of companies. */
const commonOptions = { loader: false, retryWithoutAsking: true, reloadIfRefused: true };

/**
 * Creates a company with its fleet manager and its administrator. If a step fails, the next attempt continues there,
 * even after a reload of the page. Records that an earlier attempt has created are updated with the latest entries.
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

  private readonly stages = signal(this.session.getRemembered('unfinishedCompanies') ?? {});

  /** Whether the creation of this company was started in this tab and is not complete. */
  isUnfinished(companyId: string) {
    return !!this.getStage(companyId);
  }

  private getStage(companyId: string) {
    return this.stages()[this.buildStageKey(companyId)] as CreationStage | undefined;
  }

  /** Stores how far the creation has come, so that it survives a reload. Without a stage, the company is forgotten. */
  private rememberStage(companyId: string, stage?: CreationStage) {
    this.stages.update(others => ({ ...others, [this.buildStageKey(companyId)]: stage }));
    this.session.remember('unfinishedCompanies', this.stages());
  }

  /**
   * Contains the dealer, so that the next dealer who logs in in this tab does not see these companies as unfinished.
   */
  private buildStageKey(companyId: string) {
    return `${this.session.adminLocalStorage.dealerLoginData?.companyId} ${companyId}`;
  }

  /**
   * Finds out whether a company whose creation was started in this tab still lacks users:
   *
   * - `'finished'`: no. A fleet manager who was not created here shows that the company was finished elsewhere.
   * - `'begun'`: yes.
   * - `'unsure'`: a lost response leaves it open, and the user was typing or did not answer the question about it.
   * - `undefined`: the fleet managers could not be loaded.
   *
   * Pass the names of the fleet managers as `named` if they are known, so that they are not loaded again.
   */
  async findCompletionStatus(
    companyId: string,
    { isTyping = false, managerNames: named }: { isTyping?: boolean; managerNames?: string[] } = {},
  ) {
    const managers = named ?? (this.isUnfinished(companyId) ? await this.loadManagerNames(companyId) : []);
    // Read the stage after loading, because another form may have continued the creation in the meantime.
    const stage = this.getStage(companyId);
    if (!stage) return 'finished';
    if (!managers) return undefined;
    const mayBeOwn = managers.every(name => name === companyId);
    const wasMadeHere = hasFleetManager(stage) || (stage === 'maybe manager' && !this.isDealer());
    if (!managers.length || (mayBeOwn && wasMadeHere)) return 'begun';
    if (mayBeOwn && stage === 'maybe manager') {
      const [finished, begun] = ['Yes, leave it as it is', 'No, finish it now'];
      const question = `${companyId} now has a fleet manager. Has it been finished elsewhere?`;
      const choice = isTyping ? undefined : await this.questions.choose(question, [finished, begun]);
      if (!choice) return 'unsure';
      if (choice === begun) {
        this.rememberStage(companyId, 'manager');
        return 'begun';
      }
    }
    this.rememberStage(companyId);
    return 'finished';
  }

  private isDealer() {
    return this.session.visitor() === 'dealer';
  }

  /**
   * Returns the names of the company's fleet managers. They matter only to dealers: users who sign up themselves own
   * the company that has their phone number.
   */
  private async loadManagerNames(companyId: string) {
    if (!this.isDealer()) return [];
    return this.progress.track(
      this.lists.loadFleetManagerNames({ companyId, userId: getAdministratorId(companyId) }, []),
    );
  }

  /**
   * Creates the company unless another one has its contact number. The server's text "Available" means that the number
   * is in use. Returns whether everything was created.
   */
  async createWithUniqueNumber(records: CompanyRecords) {
    const { accepted, text } = await this.checkNumberAvailability(records.company.contactNo, { Available: '' });
    if (accepted || (text === 'Available' && (await this.checkNumberOwnership(records)))) return this.create(records);
    return false;
  }

  /** Asks the server whether a contact number is free, which counts as success. */
  checkNumberAvailability(
    contactNo: string,
    refusalMessages: Record<string, string> = { Available: numberTakenMessage },
  ) {
    const request = get('/global/validate/contact', { contactNo });
    return this.serverActions.send(request, {
      successResponse: { 'Not Available': '' },
      refusalMessages,
      loader: false,
      safeToRepeat: true,
    });
  }

  /**
   * Whether the contact number in use belongs to this company, which an earlier attempt may have created. Otherwise a
   * message tells the user why the company can't be created.
   */
  private async checkNumberOwnership({ company }: CompanyRecords) {
    const { companyID, contactNo } = company;
    if (companyID === contactNo) {
      const request = get(`/login/checkcompany${pathSegments(contactNo)}`);
      const expected = {
        successResponse: { Unchanged: '' },
        refusalMessages: numberTakenMessage,
        loader: false,
        safeToRepeat: true,
      };
      return this.serverActions.submit(request, expected);
    }
    const companies = await this.loadCompanies();
    const companiesWithNumber = companies?.filter(({ contact }) => contact === contactNo);
    const stage = this.getStage(companyID);
    const own = companies?.find(listed => isSameCompany(listed, company, stage));
    // Some servers don't list companies that lack users, or omit their number. If no other company has the number, it
    // belongs to this one.
    const isOwnNumber = own?.contact
      ? own.contact === contactNo
      : isCompanyCreated(stage) && companiesWithNumber?.length === 0;
    if (isOwnNumber) return true;
    if (companiesWithNumber) {
      const message = (await this.findUnfinishedMessage(companiesWithNumber)) ?? numberTakenMessage;
      void this.dialogs.showConfirm(message, 'refusal');
    } else void this.dialogs.presentNoResponse();
    return false;
  }

  /**
   * Returns a message that names the unfinished company with this number, for users who start it again under another
   * id; `undefined` if there is none.
   */
  private async findUnfinishedMessage(companiesWithNumber: ListedCompany[]) {
    const { companyId } = companiesWithNumber.find(({ companyId }) => this.isUnfinished(companyId)) ?? {};
    const standing = companyId && (await this.findCompletionStatus(companyId));
    if (!standing || standing === 'finished') return undefined;
    const lacks = hasFleetManager(this.getStage(companyId))
      ? 'an administrator'
      : 'a fleet manager and an administrator';
    return `Available: ${companyId} has this number but still needs ${lacks}. Please create it again to finish it.`;
  }

  private loadCompanies() {
    return this.progress.track(this.lists.loadCompanies());
  }

  /** Returns whether everything was created. If not, the user has seen the reason. */
  async create(records: CompanyRecords) {
    return !!(await this.saving.runExclusively(records.query, () => this.runCreationSteps(records)));
  }

  /**
   * Creates the company and its users, one after the other. Returns whether all steps succeeded. A company that was
   * finished elsewhere is never changed.
   */
  private async runCreationSteps(records: CompanyRecords) {
    const { company, query } = records;
    const isNew = await this.addCompany(records);
    if (isNew === undefined) return false;
    if (!isNew && !(await this.checkCanContinue(company.companyID))) return false;
    if (!(await this.addFleetManager(records))) return false;
    if (!isNew) {
      const isUpdated = await this.sendUpdate('company', post('/user/provider/editcompany', company, query));
      if (!isUpdated) return false;
    }
    if (!(await this.addAdministrator(records))) return false;
    this.rememberStage(company.companyID);
    return true;
  }

  /** Returns `true` for a new company, `false` for one that exists, and `undefined` if the creation can't continue. */
  private async addCompany({
    query,
    company,
    idTakenMessage = companyExistsMessage,
    onCompanyIdKnown: known,
  }: CompanyRecords) {
    const { companyID } = company;
    const stage = this.getStage(companyID);
    const isMade = isCompanyCreated(stage);
    // The support team may have deleted the unfinished company. Then it is created again.
    if (isMade && (await this.isOwnCompanyListed(company, stage)) !== false) {
      known?.(companyID);
      return false;
    }
    this.rememberStage(companyID, isMade ? 'maybe manager' : 'maybe company');
    const request = post('/user/provider/company', company, query);
    const { accepted, text, value } = await this.serverActions.send<{ CompanyID?: string }>(request, {
      successResponse: { 'Company added successfully.': '' },
      refusalMessages: { [companyExistsMessage]: '' },
      noResponseMessage: buildNoResponseMessage('company'),
      showMessageAs: 'toast',
      ...commonOptions,
    });
    if (value?.CompanyID) known?.(value.CompanyID);
    if (text === undefined) return undefined;
    const isTaken = text === companyExistsMessage;
    const isCreated = accepted || (isTaken && !isMade && (await this.isOwnCompanyListed(company, stage)));
    // After a refusal, keep the earlier stage: a request whose response was lost may have created the company.
    this.rememberStage(companyID, isCreated ? 'company' : stage);
    if (isCreated) return accepted;
    // Some servers don't list companies that lack users.
    if (isTaken && isMade) return false;
    if (isCreated === undefined) void this.dialogs.presentNoResponse();
    else if (isTaken) void this.dialogs.presentToast(idTakenMessage, 'refusal');
    return undefined;
  }

  /**
   * Whether the company that has this id is the one being created; `undefined` if the companies could not be loaded.
   * If the id is the phone number that the user signed up with, it can only be theirs.
   */
  private async isOwnCompanyListed(company: Company, stage?: CreationStage) {
    if (company.companyID === company.contactNo) return true;
    return (await this.loadCompanies())?.some(listed => isSameCompany(listed, company, stage));
  }

  private async checkCanContinue(companyId: string, named?: string[]) {
    const standing = await this.findCompletionStatus(companyId, { managerNames: named });
    if (!standing) void this.dialogs.presentNoResponse();
    if (standing === 'finished') void this.dialogs.presentToast(companyExistsMessage, 'refusal');
    return standing === 'begun';
  }

  private async addFleetManager({ company: { companyID }, manager }: CompanyRecords) {
    const stage = this.getStage(companyID);
    if (hasFleetManager(stage)) {
      const isChanged = await this.updateUser('fleet manager', manager);
      // The server's text for a refusal may look like success. Then no fleet manager exists, and the next attempt must
      // create one.
      const isMissing = !isChanged && stage === 'manager' && (await this.loadManagerNames(companyID))?.length === 0;
      if (isMissing) this.rememberStage(companyID, 'maybe manager');
      return isChanged;
    }
    this.rememberStage(companyID, 'maybe manager');
    const { accepted, text } = await this.serverActions.send(post('/global/newFleetCreation', manager), {
      // The server has no fixed text for success.
      successResponse: {
        isSuccess: (response, text) => text !== userExistsMessage && !looksLikeError(response),
        message: '',
      },
      refusalMessages: { [userExistsMessage]: '', else: buildRefusalMessage('fleet manager') },
      noResponseMessage: buildNoResponseMessage("company's fleet manager"),
      ...commonOptions,
    });
    if (text !== undefined) this.rememberStage(companyID, accepted ? 'manager' : stage);
    if (text !== userExistsMessage) return accepted;
    return (await this.checkCanContinue(companyID, [companyID])) && this.updateUser('fleet manager', manager);
  }

  private async addAdministrator({ company: { companyID }, manager, administrator }: CompanyRecords) {
    const stage = this.getStage(companyID);
    this.rememberStage(companyID, 'maybe administrator');
    const request = post('/global/companyCreation', administrator);
    const { accepted, text } = await this.serverActions.send<string | { result?: string }>(request, {
      successResponse: {
        isSuccess: response => (typeof response === 'string' ? response : response.result) === 'updated successfully',
        message: '',
      },
      refusalMessages: buildRefusalMessage('administrator'),
      noResponseMessage: buildNoResponseMessage("company's administrator"),
      ...commonOptions,
    });
    if (!accepted && text !== undefined) this.rememberStage(companyID, stage);
    // An earlier request whose response was lost may have created the administrator with older entries. Update them.
    if (!accepted || stage !== 'maybe administrator') return accepted;
    return this.updateUser('administrator', { ...manager, userName: administrator.userId });
  }

  private updateUser(who: string, user: NewUser) {
    return this.sendUpdate(`company's ${who}`, userChange(user), buildRefusalMessage(who, 'changed'));
  }

  private sendUpdate(what: string, request: Request, refusalMessages?: string) {
    const successResponse = { 'updated successfully': '', 'successfully updated': '' };
    return this.serverActions.submit(request, {
      successResponse,
      refusalMessages,
      noResponseMessage: buildNoResponseMessage(what, 'changed'),
      ...commonOptions,
    });
  }
}

const buildRefusalMessage = (who: string, done = 'created') =>
  `The company's ${who} was not ${done}. Please Contact Support Team`;
const buildNoResponseMessage = (what: string, done = 'created') =>
  `The ${what} may not have been ${done}: the server did not answer. Please try again.`;
