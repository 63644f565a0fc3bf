import { inject, Injectable, signal } from '@angular/core';
import { noMessage, ServerActions } from '@app/blocks/server-actions';
import { Questions } from '@app/blocks/questions';
import { Saving } from '@app/blocks/record-form/saving';
import { Dialogs } from '@app/services/dialogs';
import { get, post, Request, toPathSegments } from '@app/services/server/request';
import { looksLikeError } from '@app/services/server/response-meaning';
import { CompanyUser, buildUserUpdateRequest } from '@app/services/server/user-change';
import { Session } from '@app/services/session/session';
import { Progress } from '@app/services/progress';
import { DealerLists, ListedCompany } from '../dealers/dealer-lists';
import { getAdministratorId, Company, CompanyRecords } from './company-records';
import {
  CreationStep,
  creationSteps,
  deriveCompletionStatus,
  hasFleetManager,
  isCompanyCreated,
  isSameCompany,
  isNumberOfCompany,
} from './creation-steps';

const companyExistsMessage = 'Company already exist.';
const userExistsMessage = 'User Already Available';
/**
 * The server's responses when we check a contact number. Confusingly, "Available" means that a company already has it.
 */
const numberTakenText = 'Available';
const numberFreeText = 'Not Available';
const numberTakenMessage = 'Available: a company has this number';

/**
 * If the server refuses a step, the company may already exist without its users. That's why `reloadIfRefused` refreshes
 * the lists on the page.
 */
const commonOptions = { loader: false, skipRetryConfirmation: true, reloadIfRefused: true };

/** `exists` means that the server already has this company, usually from an earlier attempt. */
type CompanyOutcome = 'created' | 'exists' | 'failed';

interface CompletionOptions {
  /** Whether we may prompt the user. Pass `false` while they're still filling in a form. */
  mayAsk?: boolean;
  /** Usernames of the company's fleet managers. If omitted, we look them up. */
  managerNames?: readonly string[];
}

/**
 * Creates a company along with its fleet manager and administrator. If a step fails, the next attempt picks up from
 * there, even after a page reload. The user may have edited the form in the meantime, so we also update any records
 * that the earlier attempt created.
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

  private readonly lastSteps = signal(this.session.getRemembered('unfinishedCompanies') ?? {});
  /** The names that the user last entered for new companies. We keep them even after a company is complete. */
  private readonly enteredNames = this.session.getRemembered('enteredCompanyNames') ?? {};

  /** Whether we started creating this company in this tab but haven't finished yet. */
  isUnfinished(companyId: string) {
    return !!this.getLastStep(companyId);
  }

  /** Returns the name that the user entered for an unfinished company, or `undefined` if there isn't one. */
  getUnfinishedName(companyId: string) {
    return this.isUnfinished(companyId) ? this.enteredNames[this.buildStorageKey(companyId)] : undefined;
  }

  private getLastStep(companyId: string) {
    return this.lastSteps()[this.buildStorageKey(companyId)] as CreationStep | undefined;
  }

  /** Saves how far we got, so that we can pick up from there after a page reload. */
  private rememberLastStep(companyId: string, lastStep: CreationStep | undefined) {
    this.lastSteps.update(lastSteps => ({ ...lastSteps, [this.buildStorageKey(companyId)]: lastStep }));
    this.session.remember('unfinishedCompanies', this.lastSteps());
  }

  private forgetLastStep(companyId: string) {
    this.rememberLastStep(companyId, undefined);
  }

  /**
   * Includes the dealer in the key. Otherwise, if another dealer logs in from this tab, they'd see these companies as
   * unfinished.
   */
  private buildStorageKey(companyId: string) {
    return `${this.session.adminLocalStorage.dealerLoginData?.companyId} ${companyId}`;
  }

  /**
   * Checks whether a company that we started creating in this tab still needs users. Returns:
   *
   * - `'finished'` if the company has all its users or wasn't started here. A fleet manager that we didn't create shows
   *   that it was finished elsewhere.
   * - `'unfinished'` if it still needs users.
   * - `'unsure'` if a response was lost, so the company may have been finished elsewhere, and we didn't ask the user or
   *   got no answer.
   * - `'noResponse'` if the fleet managers couldn't be loaded.
   */
  async findCompletionStatus(companyId: string, options: CompletionOptions = {}) {
    if (!this.isUnfinished(companyId)) return 'finished';
    const managerNames = options.managerNames ?? (await this.loadManagerNames(companyId));
    // Only read the last step now, since another form may have continued creating the company while we were loading.
    const lastStep = this.getLastStep(companyId);
    if (!lastStep) return 'finished';
    if (!managerNames) return 'noResponse';

    const status = deriveCompletionStatus(companyId, lastStep, managerNames);
    if (status === 'finished') this.forgetLastStep(companyId);
    if (status !== 'unsure') return status;
    // Users who sign up create their own company, so it can't have been finished elsewhere. We only need to ask
    // dealers.
    if (!this.isDealer()) return 'unfinished';
    const { mayAsk = true } = options;
    return mayAsk ? this.askWhetherFinishedElsewhere(companyId) : 'unsure';
  }

  /** Asks the user and remembers the answer. Returns `'unsure'` if they dismiss the prompt. */
  private async askWhetherFinishedElsewhere(companyId: string) {
    const yes = 'Yes, leave it as it is';
    const no = 'No, finish it now';
    const question = `${companyId} now has a fleet manager. Has it been finished elsewhere?`;
    const answer = await this.questions.choose(question, [yes, no]);
    if (!answer) return 'unsure';
    if (answer === yes) {
      this.forgetLastStep(companyId);
      return 'finished';
    }
    this.rememberLastStep(companyId, creationSteps.managerCreated);
    return 'unfinished';
  }

  private isDealer() {
    return this.session.visitor() === 'dealer';
  }

  /**
   * Returns the usernames of the company's fleet managers, or `null` if the server doesn't respond. If the user is
   * signing up, the list is always empty, because no other user can have finished their company.
   */
  private async loadManagerNames(companyId: string) {
    if (!this.isDealer()) return [];
    const userId = getAdministratorId(companyId);
    const noManagers: string[] = [];
    return this.progress.track(this.dealerLists.loadFleetManagerNames({ companyId, userId }, noManagers));
  }

  /**
   * Makes sure that no other company has the contact number, then creates the company and its users. Returns whether
   * everything was created.
   */
  async createWithUniqueContactNumber(records: CompanyRecords) {
    const refusalMessages = { [numberTakenText]: noMessage };
    const { accepted, text } = await this.checkContactNumberAvailability(records.company.contactNo, refusalMessages);
    if (accepted) return this.create(records);
    const isTaken = text === numberTakenText;
    if (!isTaken || !(await this.ensureNumberBelongsToCompany(records.company))) return false;
    return this.create(records);
  }

  /** Asks the server whether a contact number is free. The server refuses numbers that a company already has. */
  checkContactNumberAvailability(
    contactNo: string,
    refusalMessages: Record<string, string> = { [numberTakenText]: numberTakenMessage },
  ) {
    const request = get('/global/validate/contact', { contactNo });
    return this.serverActions.send(request, {
      successResponse: { [numberFreeText]: noMessage },
      refusalMessages,
      loader: false,
      isIdempotent: true,
    });
  }

  /**
   * Called when a contact number is already taken. Checks whether it belongs to this very company, which an earlier
   * attempt may have created. If not, tells the user why we can't create the company.
   */
  private async ensureNumberBelongsToCompany(company: Company) {
    const { companyID, contactNo } = company;
    const isSignUpByPhone = companyID === contactNo;
    if (isSignUpByPhone) return this.ensureOwnSignUpNumber(contactNo);

    const companies = await this.loadCompanies();
    if (!companies) {
      void this.dialogs.presentNoResponse();
      return false;
    }
    if (isNumberOfCompany(company, companies, this.getLastStep(companyID))) return true;

    const companiesWithNumber = companies.filter(({ contact }) => contact === contactNo);
    const message = (await this.findUnfinishedCompanyMessage(companiesWithNumber)) ?? numberTakenMessage;
    void this.dialogs.showAlert(message, 'error');
    return false;
  }

  private ensureOwnSignUpNumber(contactNo: string) {
    return this.serverActions.submit(get(`/login/checkcompany${toPathSegments(contactNo)}`), {
      successResponse: { Unchanged: noMessage },
      refusalMessages: numberTakenMessage,
      loader: false,
      isIdempotent: true,
    });
  }

  /**
   * Returns a message that names the unfinished company with this number, or `undefined` if we don't find one. There
   * may be one if the user is creating the same company again under a different ID.
   */
  private async findUnfinishedCompanyMessage(companiesWithNumber: ListedCompany[]) {
    const company = companiesWithNumber.find(({ companyId }) => this.isUnfinished(companyId));
    if (!company) return undefined;
    const { companyId } = company;
    const status = await this.findCompletionStatus(companyId);
    if (status === 'noResponse' || status === 'finished') return undefined;

    const missingUsers = hasFleetManager(this.getLastStep(companyId))
      ? 'an administrator'
      : 'a fleet manager and an administrator';
    return `Available: ${companyId} has this number but still needs ${missingUsers}. Please create it again to finish it.`;
  }

  private loadCompanies() {
    return this.progress.track(this.dealerLists.loadCompanies());
  }

  /**
   * Creates the company and its users. Returns whether everything was created. Callers don't need to show an error
   * themselves.
   */
  async create(records: CompanyRecords) {
    const isCreated = await this.saving.runExclusively(records.query, () => this.runCreationSteps(records));
    return !!isCreated;
  }

  /**
   * Creates the company and its users one after another, and returns whether every step succeeded. If the company was
   * finished elsewhere, we leave it alone.
   */
  private async runCreationSteps(records: CompanyRecords) {
    const { company, query } = records;
    this.enteredNames[this.buildStorageKey(company.companyID)] = company.companyName;
    this.session.remember('enteredCompanyNames', this.enteredNames);
    const outcome = await this.addCompany(records);
    if (outcome === 'failed') return false;
    const existedBefore = outcome === 'exists';

    if (existedBefore && !(await this.ensureUnfinished(company.companyID))) return false;
    if (!(await this.saveFleetManager(records))) return false;
    if (existedBefore) {
      // The user may have edited the form since the earlier attempt.
      const isUpdated = await this.sendUpdate('company', post('/user/provider/editcompany', company, query));
      if (!isUpdated) return false;
    }
    if (!(await this.addAdministrator(records))) return false;
    this.forgetLastStep(company.companyID);
    return true;
  }

  /** Adds the company, unless an earlier attempt already did. */
  private async addCompany(records: CompanyRecords): Promise<CompanyOutcome> {
    const { company, onCompanyIdKnown } = records;
    const lastStep = this.getLastStep(company.companyID);
    // The support team may have deleted the unfinished company. If so, we create it again.
    const wasDeleted = async () => (await this.findInCompanyList(company, lastStep)) === 'notFound';
    if (!isCompanyCreated(lastStep) || (await wasDeleted())) return this.sendNewCompany(records, lastStep);
    onCompanyIdKnown?.(company.companyID);
    return 'exists';
  }

  /** Sends the request for a new company. `previousStep` is how far an earlier attempt got, if there was one. */
  private async sendNewCompany(records: CompanyRecords, previousStep?: CreationStep): Promise<CompanyOutcome> {
    const { query, company, onCompanyIdKnown } = records;
    const { companyID } = company;
    // If the company was created earlier and has since been deleted, its fleet manager may still exist. That's why we
    // store the later step in this case.
    const stepIfResponseIsLost = isCompanyCreated(previousStep) ? creationSteps.managerSent : creationSteps.companySent;
    this.rememberLastStep(companyID, stepIfResponseIsLost);
    const request = post('/user/provider/company', company, query);
    const { accepted, text, value } = await this.serverActions.send<{ CompanyID?: string }>(request, {
      successResponse: { 'Company added successfully.': noMessage },
      refusalMessages: { [companyExistsMessage]: noMessage },
      noResponseMessage: buildNoResponseMessage('company'),
      showMessageAs: 'toast',
      ...commonOptions,
    });
    if (value?.CompanyID) onCompanyIdKnown?.(value.CompanyID);
    const hasResponse = text !== undefined;
    if (!hasResponse) return 'failed';
    if (text === companyExistsMessage) return this.handleTakenId(records, previousStep);
    if (accepted) {
      this.rememberLastStep(companyID, creationSteps.companyCreated);
      return 'created';
    }
    // Go back to the previous step, because an earlier request whose response was lost may have created the company.
    this.rememberLastStep(companyID, previousStep);
    return 'failed';
  }

  /**
   * Called when the server says that the company ID is already taken. If it was an earlier attempt that created the
   * company, we can carry on with it. Otherwise, we show the user an error. `previousStep` is the step that was stored
   * before the refused request overwrote it.
   */
  private async handleTakenId(records: CompanyRecords, previousStep?: CreationStep): Promise<CompanyOutcome> {
    const { company, idTakenMessage = companyExistsMessage } = records;
    const { companyID } = company;
    if (isCompanyCreated(previousStep)) {
      // Don't look for the company in the list, since some servers leave out companies without users.
      this.rememberLastStep(companyID, previousStep);
      return 'exists';
    }
    const searchResult = await this.findInCompanyList(company, previousStep);
    if (searchResult === 'found') {
      this.rememberLastStep(companyID, creationSteps.companyCreated);
      return 'exists';
    }
    this.rememberLastStep(companyID, previousStep);
    if (searchResult === 'noResponse') void this.dialogs.presentNoResponse();
    else void this.dialogs.presentToast(idTakenMessage, 'error');
    return 'failed';
  }

  /**
   * Looks for the company in the server's list. A different company with the same ID doesn't count. If the company's ID
   * is its own contact number, we assume that it's the same company and don't load the list.
   */
  private async findInCompanyList(company: Company, lastStep?: CreationStep) {
    const isSignUpByPhone = company.companyID === company.contactNo;
    if (isSignUpByPhone) return 'found';
    const companies = await this.loadCompanies();
    if (!companies) return 'noResponse';
    return companies.some(listed => isSameCompany(listed, company, lastStep)) ? 'found' : 'notFound';
  }

  /**
   * Returns whether the company still needs users, which means that we can carry on creating it. If not, tells the user
   * why, unless they've just dismissed our prompt.
   */
  private async ensureUnfinished(companyId: string, options?: CompletionOptions) {
    const status = await this.findCompletionStatus(companyId, options);
    if (status === 'noResponse') void this.dialogs.presentNoResponse();
    if (status === 'finished') void this.dialogs.presentToast(companyExistsMessage, 'error');
    return status === 'unfinished';
  }

  /** Adds the company's fleet manager, or updates the one that an earlier attempt created. */
  private saveFleetManager({ company: { companyID }, manager }: CompanyRecords) {
    const lastStep = this.getLastStep(companyID);
    return hasFleetManager(lastStep)
      ? this.updateFleetManager(companyID, manager, lastStep)
      : this.addFleetManager(companyID, manager, lastStep);
  }

  private async updateFleetManager(companyId: string, manager: CompanyUser, lastStep?: CreationStep) {
    const isUpdated = await this.updateUser('fleet manager', manager);
    if (isUpdated || lastStep !== creationSteps.managerCreated) return isUpdated;
    // When we added the fleet manager, we may have mistaken a refusal for a success. If there's no fleet manager after
    // all, make the next attempt create one.
    const managerNames = await this.loadManagerNames(companyId);
    if (managerNames?.length === 0) this.rememberLastStep(companyId, creationSteps.managerSent);
    return false;
  }

  private async addFleetManager(companyId: string, manager: CompanyUser, previousStep?: CreationStep) {
    this.rememberLastStep(companyId, creationSteps.managerSent);
    const { accepted, text } = await this.serverActions.send(post('/global/newFleetCreation', manager), {
      // The server has no fixed success text, so anything that doesn't look like an error counts as success.
      successResponse: {
        isSuccess: (response, text) => text !== userExistsMessage && !looksLikeError(response),
        message: noMessage,
      },
      refusalMessages: { [userExistsMessage]: noMessage, else: buildRefusalMessage('fleet manager') },
      noResponseMessage: buildNoResponseMessage("company's fleet manager"),
      ...commonOptions,
    });
    const hasResponse = text !== undefined;
    if (hasResponse) this.rememberLastStep(companyId, accepted ? creationSteps.managerCreated : previousStep);
    const existsAlready = text === userExistsMessage;
    return existsAlready ? this.updateExistingManager(companyId, manager) : accepted;
  }

  /** Updates the existing fleet manager, unless the company was finished elsewhere. */
  private async updateExistingManager(companyId: string, manager: CompanyUser) {
    // The fleet manager's username is the company ID.
    const existingUserName = companyId;
    const canContinue = await this.ensureUnfinished(companyId, { managerNames: [existingUserName] });
    return canContinue && this.updateUser('fleet manager', manager);
  }

  private async addAdministrator({ company: { companyID }, manager, administrator }: CompanyRecords) {
    const lastStep = this.getLastStep(companyID);
    this.rememberLastStep(companyID, creationSteps.administratorSent);
    const request = post('/global/companyCreation', administrator);
    const { accepted, text } = await this.serverActions.send<string | { result?: string }>(request, {
      successResponse: {
        isSuccess: response => getResultText(response) === 'updated successfully',
        message: noMessage,
      },
      refusalMessages: buildRefusalMessage('administrator'),
      noResponseMessage: buildNoResponseMessage("company's administrator"),
      ...commonOptions,
    });
    const isRefused = !accepted && text !== undefined;
    if (isRefused) this.rememberLastStep(companyID, lastStep);
    if (!accepted) return false;

    // An earlier request whose response was lost may have created the administrator with outdated details.
    const mayHaveOldEntries = lastStep === creationSteps.administratorSent;
    if (!mayHaveOldEntries) return true;
    return this.updateUser('administrator', { ...manager, userName: administrator.userId });
  }

  private updateUser(role: 'fleet manager' | 'administrator', user: CompanyUser) {
    return this.sendUpdate(`company's ${role}`, buildUserUpdateRequest(user), buildRefusalMessage(role, 'changed'));
  }

  private sendUpdate(recordName: string, request: Request, refusalMessages?: string) {
    return this.serverActions.submit(request, {
      successResponse: { 'updated successfully': noMessage, 'successfully updated': noMessage },
      refusalMessages,
      noResponseMessage: buildNoResponseMessage(recordName, 'changed'),
      ...commonOptions,
    });
  }
}

const getResultText = (response: string | { result?: string }) =>
  typeof response === 'string' ? response : response.result;

const buildRefusalMessage = (role: string, change: 'created' | 'changed' = 'created') =>
  `The company's ${role} was not ${change}. Please Contact Support Team`;
const buildNoResponseMessage = (recordName: string, change: 'created' | 'changed' = 'created') =>
  `The ${recordName} may not have been ${change}: the server did not answer. Please try again.`;
