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
/** The server's texts for a contact number: "Available" means that a company already has it. */
const numberTakenText = 'Available';
const numberFreeText = 'Not Available';
const numberTakenMessage = 'Available: a company has this number';

/** After a refusal the company may exist without its users, so `reloadIfRefused` refreshes the list of companies. */
const commonOptions = { loader: false, retryWithoutAsking: true, reloadIfRefused: true };

/** `exists` means that an earlier attempt has created the company. */
type CompanyOutcome = 'created' | 'exists' | 'failed';

/**
 * Creates a company with its fleet manager and its administrator. If a step fails, the next attempt continues there,
 * even after a reload of the page. Records that an earlier attempt has created are updated with the latest entries.
 */
@Injectable({ providedIn: 'root' })
export class CompanyCreation {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly dealerLists = inject(DealerLists);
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

  /** Stores how far the creation has come, so that it survives a reload. */
  private rememberStage(companyId: string, stage: CreationStage | undefined) {
    this.stages.update(stages => ({ ...stages, [this.buildStageKey(companyId)]: stage }));
    this.session.remember('unfinishedCompanies', this.stages());
  }

  private forgetStage(companyId: string) {
    this.rememberStage(companyId, undefined);
  }

  /**
   * The key contains the dealer, so that the next dealer who logs in in this tab does not see these companies as
   * unfinished.
   */
  private buildStageKey(companyId: string) {
    return `${this.session.adminLocalStorage.dealerLoginData?.companyId} ${companyId}`;
  }

  /**
   * Finds out whether a company whose creation was started in this tab still lacks users:
   *
   * - `'finished'`: no. A fleet manager who was not created here shows that the company was finished elsewhere.
   * - `'unfinished'`: yes.
   * - `'unsure'`: a lost response leaves it open, and the user was typing or did not answer the question about it.
   * - `undefined`: the fleet managers could not be loaded.
   *
   * Pass `managerNames` if the fleet managers are known, so that they are not loaded again.
   */
  async findCompletionStatus(companyId: string, options: { isTyping?: boolean; managerNames?: string[] } = {}) {
    if (!this.isUnfinished(companyId)) return 'finished';
    const managerNames = options.managerNames ?? (await this.loadManagerNames(companyId));
    // Read the stage after loading, because another form may have continued the creation in the meantime.
    const stage = this.getStage(companyId);
    if (!stage) return 'finished';
    if (!managerNames) return undefined;
    if (!managerNames.length) return 'unfinished';

    // The fleet manager that this app creates for a company has the company's id as user name.
    const mayBeOwnManager = managerNames.every(name => name === companyId);
    const wasManagerCreatedHere = hasFleetManager(stage) || (stage === 'maybe manager' && !this.isDealer());
    if (mayBeOwnManager && wasManagerCreatedHere) return 'unfinished';

    if (mayBeOwnManager && stage === 'maybe manager') {
      const status = options.isTyping ? 'unsure' : await this.askWhetherFinishedElsewhere(companyId);
      if (status === 'unfinished') this.rememberStage(companyId, 'manager');
      if (status !== 'finished') return status;
    }
    this.forgetStage(companyId);
    return 'finished';
  }

  private async askWhetherFinishedElsewhere(companyId: string) {
    const yes = 'Yes, leave it as it is';
    const no = 'No, finish it now';
    const question = `${companyId} now has a fleet manager. Has it been finished elsewhere?`;
    const answer = await this.questions.choose(question, [yes, no]);
    if (!answer) return 'unsure';
    return answer === yes ? 'finished' : 'unfinished';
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
      this.dealerLists.loadFleetManagerNames({ companyId, userId: getAdministratorId(companyId) }, []),
    );
  }

  /** Creates the company unless another one has its contact number. Returns whether everything was created. */
  async createWithUniqueNumber(records: CompanyRecords) {
    const refusalMessages = { [numberTakenText]: '' };
    const { accepted, text } = await this.checkNumberAvailability(records.company.contactNo, refusalMessages);
    const canCreate = accepted || (text === numberTakenText && (await this.ensureOwnNumber(records.company)));
    return canCreate ? this.create(records) : false;
  }

  /** Asks the server whether a contact number is free, which counts as success. */
  checkNumberAvailability(
    contactNo: string,
    refusalMessages: Record<string, string> = { [numberTakenText]: numberTakenMessage },
  ) {
    const request = get('/global/validate/contact', { contactNo });
    return this.serverActions.send(request, {
      successResponse: { [numberFreeText]: '' },
      refusalMessages,
      loader: false,
      safeToRepeat: true,
    });
  }

  /**
   * Returns whether the contact number in use belongs to this company, which an earlier attempt may have created. If
   * not, a message tells the user why the company can't be created.
   */
  private async ensureOwnNumber(company: Company) {
    const { companyID, contactNo } = company;
    const isSignUpByPhone = companyID === contactNo;
    if (isSignUpByPhone) {
      return this.serverActions.submit(get(`/login/checkcompany${pathSegments(contactNo)}`), {
        successResponse: { Unchanged: '' },
        refusalMessages: numberTakenMessage,
        loader: false,
        safeToRepeat: true,
      });
    }

    const companies = await this.loadCompanies();
    if (!companies) {
      void this.dialogs.presentNoResponse();
      return false;
    }
    const companiesWithNumber = companies.filter(({ contact }) => contact === contactNo);
    const stage = this.getStage(companyID);
    const ownCompany = companies.find(listed => isSameCompany(listed, company, stage));
    // Some servers don't list companies that lack users, or omit their number. If no other company has the number, it
    // belongs to this one.
    const isOwnNumber = ownCompany?.contact
      ? ownCompany.contact === contactNo
      : isCompanyCreated(stage) && !companiesWithNumber.length;
    if (isOwnNumber) return true;

    const message = (await this.findUnfinishedMessage(companiesWithNumber)) ?? numberTakenMessage;
    void this.dialogs.showConfirm(message, 'refusal');
    return false;
  }

  /**
   * Returns a message that names the unfinished company with this number, for users who start it again under another
   * id; `undefined` if there is none.
   */
  private async findUnfinishedMessage(companiesWithNumber: ListedCompany[]) {
    const company = companiesWithNumber.find(({ companyId }) => this.isUnfinished(companyId));
    if (!company) return undefined;
    const { companyId } = company;
    const status = await this.findCompletionStatus(companyId);
    if (!status || status === 'finished') return undefined;

    const missingUsers = hasFleetManager(this.getStage(companyId))
      ? 'an administrator'
      : 'a fleet manager and an administrator';
    return `Available: ${companyId} has this number but still needs ${missingUsers}. Please create it again to finish it.`;
  }

  private loadCompanies() {
    return this.progress.track(this.dealerLists.loadCompanies());
  }

  /** Returns whether everything was created. If not, the user has seen the reason. */
  async create(records: CompanyRecords) {
    const isCreated = await this.saving.runExclusively(records.query, () => this.runCreationSteps(records));
    return !!isCreated;
  }

  /**
   * Creates the company and its users, one after the other. Returns whether all steps succeeded. A company that was
   * finished elsewhere is never changed.
   */
  private async runCreationSteps(records: CompanyRecords) {
    const { company, query } = records;
    const outcome = await this.addCompany(records);
    if (outcome === 'failed') return false;
    const existedBefore = outcome === 'exists';

    if (existedBefore && !(await this.ensureUnfinished(company.companyID))) return false;
    if (!(await this.saveFleetManager(records))) return false;
    if (existedBefore) {
      const isUpdated = await this.sendUpdate('company', post('/user/provider/editcompany', company, query));
      if (!isUpdated) return false;
    }
    if (!(await this.addAdministrator(records))) return false;
    this.forgetStage(company.companyID);
    return true;
  }

  /** Adds the company, unless an earlier attempt has done so. */
  private async addCompany(records: CompanyRecords): Promise<CompanyOutcome> {
    const { company, onCompanyIdKnown } = records;
    const stage = this.getStage(company.companyID);
    // The support team may have deleted the unfinished company. Then it is created again.
    const exists = isCompanyCreated(stage) && (await this.isOwnCompanyListed(company, stage)) !== false;
    if (!exists) return this.sendNewCompany(records, stage);
    onCompanyIdKnown?.(company.companyID);
    return 'exists';
  }

  private async sendNewCompany(records: CompanyRecords, stage?: CreationStage): Promise<CompanyOutcome> {
    const { query, company, onCompanyIdKnown } = records;
    const { companyID } = company;
    this.rememberStage(companyID, isCompanyCreated(stage) ? 'maybe manager' : 'maybe company');
    const request = post('/user/provider/company', company, query);
    const { accepted, text, value } = await this.serverActions.send<{ CompanyID?: string }>(request, {
      successResponse: { 'Company added successfully.': '' },
      refusalMessages: { [companyExistsMessage]: '' },
      noResponseMessage: buildNoResponseMessage('company'),
      showMessageAs: 'toast',
      ...commonOptions,
    });
    if (value?.CompanyID) onCompanyIdKnown?.(value.CompanyID);
    const hasResponse = text !== undefined;
    if (!hasResponse) return 'failed';
    if (text === companyExistsMessage) return this.handleTakenId(records, stage);

    // After a refusal, keep the earlier stage: a request whose response was lost may have created the company.
    this.rememberStage(companyID, accepted ? 'company' : stage);
    return accepted ? 'created' : 'failed';
  }

  /** Finds out whether the company that has the id is the one being created. If not, a message tells the user. */
  private async handleTakenId(records: CompanyRecords, stage?: CreationStage): Promise<CompanyOutcome> {
    const { company, idTakenMessage = companyExistsMessage } = records;
    const { companyID } = company;
    if (isCompanyCreated(stage)) {
      // Don't look for the company in the list, because some servers don't list companies that lack users.
      this.rememberStage(companyID, stage);
      return 'exists';
    }
    const isOwnCompany = await this.isOwnCompanyListed(company, stage);
    this.rememberStage(companyID, isOwnCompany ? 'company' : stage);
    if (isOwnCompany) return 'exists';
    if (isOwnCompany === undefined) void this.dialogs.presentNoResponse();
    else void this.dialogs.presentToast(idTakenMessage, 'refusal');
    return 'failed';
  }

  /**
   * Whether the company that has this id is the one being created; `undefined` if the companies could not be loaded.
   * If the id is the phone number that the user signed up with, it can only be theirs.
   */
  private async isOwnCompanyListed(company: Company, stage?: CreationStage) {
    const isSignUpByPhone = company.companyID === company.contactNo;
    if (isSignUpByPhone) return true;
    const companies = await this.loadCompanies();
    return companies?.some(listed => isSameCompany(listed, company, stage));
  }

  /** Returns whether the company still lacks users, so that its creation can continue. If not, a message says why. */
  private async ensureUnfinished(companyId: string, options?: { managerNames: string[] }) {
    const status = await this.findCompletionStatus(companyId, options);
    if (!status) void this.dialogs.presentNoResponse();
    if (status === 'finished') void this.dialogs.presentToast(companyExistsMessage, 'refusal');
    return status === 'unfinished';
  }

  /** Adds the company's fleet manager, or updates the one that an earlier attempt has created. */
  private saveFleetManager({ company: { companyID }, manager }: CompanyRecords) {
    const stage = this.getStage(companyID);
    return hasFleetManager(stage)
      ? this.updateFleetManager(companyID, manager, stage)
      : this.addFleetManager(companyID, manager, stage);
  }

  private async updateFleetManager(companyId: string, manager: NewUser, stage?: CreationStage) {
    const isUpdated = await this.updateUser('fleet manager', manager);
    if (isUpdated || stage !== 'manager') return isUpdated;
    // The server's text for a refusal may look like success. Then no fleet manager exists, and the next attempt must
    // create one.
    const managerNames = await this.loadManagerNames(companyId);
    if (managerNames?.length === 0) this.rememberStage(companyId, 'maybe manager');
    return false;
  }

  private async addFleetManager(companyId: string, manager: NewUser, stage?: CreationStage) {
    this.rememberStage(companyId, 'maybe manager');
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
    const hasResponse = text !== undefined;
    if (hasResponse) this.rememberStage(companyId, accepted ? 'manager' : stage);
    if (text !== userExistsMessage) return accepted;

    const canContinue = await this.ensureUnfinished(companyId, { managerNames: [companyId] });
    return canContinue && this.updateUser('fleet manager', manager);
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
    const isRefused = !accepted && text !== undefined;
    if (isRefused) this.rememberStage(companyID, stage);
    if (!accepted) return false;

    // An earlier request whose response was lost may have created the administrator with older entries.
    const mayHaveOldEntries = stage === 'maybe administrator';
    if (!mayHaveOldEntries) return true;
    return this.updateUser('administrator', { ...manager, userName: administrator.userId });
  }

  private updateUser(role: 'fleet manager' | 'administrator', user: NewUser) {
    return this.sendUpdate(`company's ${role}`, userChange(user), buildRefusalMessage(role, 'changed'));
  }

  private sendUpdate(recordName: string, request: Request, refusalMessages?: string) {
    return this.serverActions.submit(request, {
      successResponse: { 'updated successfully': '', 'successfully updated': '' },
      refusalMessages,
      noResponseMessage: buildNoResponseMessage(recordName, 'changed'),
      ...commonOptions,
    });
  }
}

const buildRefusalMessage = (role: string, change: 'created' | 'changed' = 'created') =>
  `The company's ${role} was not ${change}. Please Contact Support Team`;
const buildNoResponseMessage = (recordName: string, change: 'created' | 'changed' = 'created') =>
  `The ${recordName} may not have been ${change}: the server did not answer. Please try again.`;
