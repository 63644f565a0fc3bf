import { DestroyRef, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { concatMap, firstValueFrom, from, map, mergeAll, Observable, toArray } from 'rxjs';
import { Dialogs, noResponseText, Tone } from '@app/services/dialogs';
import { hasValue } from '@app/services/missing-values';
import { ServerResource } from '@app/services/server-resource';
import { htmlToText } from '@app/services/html-to-text';
import { Request } from '@app/services/server/request';
import { isRecord, isSuccess, looksLikeError, getSuccessText } from '@app/services/server/response-meaning';
import { isEmptyResponse, logUnexpectedResponse, Reply, Server } from '@app/services/server/server';
import { Progress } from '@app/services/progress';
import { Question, Questions } from './questions';

type MessageKind = 'alert' | 'toast';

/** Use this in place of a message to show nothing. */
export const noMessage = '';

interface SuccessCheck<T> {
  /** Returns 'unclear' if nothing shows whether the change was made, for example because a second request failed. */
  isSuccess: (response: T, text: string) => boolean | 'unclear' | Promise<boolean | 'unclear'>;
  message?: string | ((response: T) => string);
  /** Whether `isSuccess` may take a success for a refusal, because the success text is unknown. */
  mayMissSuccess?: boolean;
  /** Whether `null` counts as a response. By default it means that the server did not respond. */
  allowsNullResponse?: boolean;
  /**
   * Describes the expected responses in the warning that is logged if the outcome is unclear. Without it, nothing is
   * logged: leave it out if `isSuccess` sends a second request, because the warning would blame the first response.
   */
  expectedResponse?: string;
}

export interface SubmitOptions<T> {
  /**
   * How to recognise a success: the server's success text; a table from such texts to the messages for the user; or a
   * check of the whole response. See also `anySuccess`, `anyNonError` and `knownResponses`.
   */
  successResponse: string | Record<string, string> | SuccessCheck<T>;
  /**
   * Messages that replace the server's refusal texts. In a table, the key `else` stands for all texts that the table
   * doesn't list. A function also gets the index of the refused request among those passed to `sendAll`.
   */
  refusalMessages?: Record<string, string> | string | ((reason: string, index: number) => string);
  /**
   * Tells the user where to check whether the change was made. This sentence is part of the message that is shown if
   * there is no clear response. By default, the sentence refers to the list on the page.
   */
  noResponseHint?: string;
  /**
   * For requests that only read, or that can be sent again without harm. If there is no response, a toast asks the user
   * to try again, and the lists on the page are not reloaded.
   */
  isIdempotent?: boolean;
  /**
   * Sends a request again without asking, even if an earlier attempt had no clear response. For changes that do no harm
   * if they are made twice, and for cases in which the app checks the outcome itself. Unlike with `isIdempotent`, the
   * lists on the page are reloaded if there is no clear response. DELETE requests are always sent again without asking.
   */
  skipRetryConfirmation?: boolean;
  /** Reloads the lists on the page after a refusal, because another user may have made the same change before. */
  reloadIfRefused?: boolean;
  /** Identifies repeated requests whose bodies differ, for example by the time of sending. */
  dedupeKey?: string;
  /**
   * Identifies what is paid for, such as an invoice, to prevent duplicate payments: if the outcome of a payment is
   * unknown, each further payment with the same key asks for confirmation first, even if its amount or date differs.
   */
  duplicatePaymentKey?: string;
  /** Toast that is shown if there is no clear response. Only for requests that can simply be repeated. */
  noResponseMessage?: string;
  showMessageAs?: MessageKind;
  /** How refusals are shown, if not like `showMessageAs`. */
  showRefusalAs?: MessageKind | ((text: string) => MessageKind);
  /** Whether the app-wide loader covers the screen until the response arrives. On by default. */
  loader?: boolean;
  /** Whether to show the outcome to the user. On by default. A function is called when the response has arrived. */
  showMessages?: boolean | (() => boolean);
}

/** An `expectedResponse` for servers whose texts are unknown. */
export const textAboutOutcome = 'a text that shows whether the change was made';

/** For servers without a fixed success text: every response that doesn't look like an error is a success. */
export const anyNonError = (message = noMessage): SuccessCheck<unknown> => ({
  isSuccess: (response: unknown) => !looksLikeError(response),
  message,
  allowsNullResponse: true,
});

/**
 * For servers whose success text is unknown: common success texts count as a success. The user reads `message`, or by
 * default the text of the server. Other responses may be successes too, so the user has to confirm before the same
 * request is sent again.
 */
export const anySuccess = ({ message }: { message?: string } = {}): SuccessCheck<unknown> => ({
  isSuccess: (response: unknown) => isSuccess(response) ?? 'unclear',
  message: (response: unknown) => getSuccessText(response, message),
  mayMissSuccess: true,
  expectedResponse: textAboutOutcome,
});

/**
 * For servers that respond with one of two known texts, or explain a refusal in a record. After any other response the
 * outcome is unclear.
 */
export const knownResponses = ({
  success,
  refusal,
  message = success,
}: {
  success: string;
  refusal: string;
  /** Shown instead of the success text. */
  message?: string;
}): SuccessCheck<unknown> => ({
  isSuccess: (response: unknown, text: string) => {
    if (text === success) return true;
    const isRefused = text === refusal || (isRecord(response) && !!text);
    return isRefused ? false : 'unclear';
  },
  message,
  expectedResponse: `"${success}" or "${refusal}"`,
});

const buildListHint = (listName: string) => `Please check ${listName} to see whether it was saved.`;
const defaultNoResponseHint = 'Please check whether it was saved before you send it again.';

/** Options for requests that delete something or transfer it to another account. */
export const removalOptions = {
  noResponseHint: 'Please check the list to see whether it is still there.',
  skipRetryConfirmation: true,
} as const satisfies Partial<SubmitOptions<unknown>>;

function buildNewRecordQuestion(serverMessage: string): Question {
  const quotedMessage = serverMessage && ` It answered: “${htmlToText(serverMessage)}”.`;
  return {
    header: 'Create a new record?',
    message: `The server sent no record.${quotedMessage} If a record exists, the new one will replace it.`,
    okLabel: 'Create new record',
  };
}

const retryQuestion: Question = {
  header: 'Send again?',
  message: 'This may already have been done. Please check before you send it again.',
  okLabel: 'Send again',
};

const anotherPaymentQuestion: Question = {
  header: 'Send another payment?',
  message: 'The previous payment may already have been saved. Please check before you send another one.',
  okLabel: 'Send payment',
};

type ReloadableList = Pick<ServerResource<unknown>, 'reload'> &
  Partial<Pick<ServerResource<unknown>, 'markStale' | 'ensureFresh'>>;

/** A list on the open page, which shows the user whether a change was made. */
interface OpenList {
  /** What messages call the list, such as "the list". */
  name: string;
  isShown: () => boolean;
}

/** The outcome of a request. It is known as soon as the response arrives, while the user still reads the message. */
export interface Outcome<T> {
  accepted: boolean;
  /** The server's text; `undefined` if there was no clear response. */
  text?: string;
  value?: T;
  /** The request was not sent, because the user decided against it or another user has changed the records. */
  notSent?: true;
}

/** How a response is understood. */
type Verdict = { result: 'success'; message: string } | { result: 'refusal' } | { result: 'unclear' };

interface JudgedReply<T> {
  /** Position of the request among those that are sent together. */
  index: number;
  reply: Reply<T>;
  verdict: Verdict;
}

interface Message {
  kind: MessageKind;
  tone: Tone;
  text: string;
}

/** Browsers open about six connections to a server, and fail if thousands of requests are waiting. */
const maxParallelRequests = 6;

/** Sends requests that change something, finds out whether they succeeded, and tells the user. */
@Injectable({ providedIn: 'root' })
export class ServerActions {
  private readonly dialogs = inject(Dialogs);
  private readonly questions = inject(Questions);
  private readonly server = inject(Server);
  private readonly progress = inject(Progress);
  /**
   * The latest instruction to the lists on the page. Always set a new object, so that they also follow a repeated one.
   */
  readonly listUpdate = signal<{ action: 'reload' | 'markStale' | 'markStaleAndRefresh' }>({ action: 'reload' });
  readonly openLists = new Set<OpenList>();

  /** The `isUnchanged` functions of `runIfUnchanged`, one for each running action that has not changed anything yet. */
  private readonly recordChecks = new Set<() => Promise<boolean>>();
  private readonly outcomesInFlight = new Map<string, Promise<Outcome<unknown>>>();
  /**
   * Keys of requests that the server may have carried out without a clear response. The keys are kept when the session
   * ends, so that the user has to confirm a retry after the next login too.
   */
  private readonly keysWithUnclearOutcome = new Set<string>();

  /**
   * Runs an action that must not use outdated records, such as a payment. The action may open popups and take minutes,
   * so `isUnchanged` is called right before the first change is sent. If it returns `false`, nothing is sent.
   * `isUnchanged` has to show the reason to the user itself.
   */
  async runIfUnchanged<R>(isUnchanged: () => Promise<boolean>, action: () => R) {
    this.recordChecks.add(isUnchanged);
    try {
      return await action();
    } finally {
      this.recordChecks.delete(isUnchanged);
    }
  }

  /** Sends a request and returns whether the server accepted it. */
  async submit<T>(request: Request, options: SubmitOptions<T>): Promise<boolean> {
    return (await this.send(request, options)).accepted;
  }

  /** Whether an identical request is still in flight. */
  isInFlight(request: Request, key = buildRequestKey(request)) {
    return this.outcomesInFlight.has(key);
  }

  /**
   * Sends a request and returns its outcome. If an identical request is in flight, for example after a double click,
   * its outcome is returned instead.
   */
  async send<T>(request: Request, options: SubmitOptions<T>): Promise<Outcome<T>> {
    const key = options.dedupeKey ?? buildRequestKey(request);
    const outcomeInFlight = this.outcomesInFlight.get(key) as Promise<Outcome<T>> | undefined;
    if (outcomeInFlight) return outcomeInFlight;

    const canRetryWithoutAsking = options.isIdempotent || options.skipRetryConfirmation || request.method === 'DELETE';
    const outcome = canRetryWithoutAsking
      ? this.sendOne(request, options)
      : this.confirmIfRetryAndSend(key, request, options);
    this.outcomesInFlight.set(key, outcome);
    try {
      return await outcome;
    } finally {
      this.outcomesInFlight.delete(key);
    }
  }

  /** Sends a request, but asks first if the server may have carried out an earlier attempt. */
  private async confirmIfRetryAndSend<T>(
    requestKey: string,
    request: Request,
    options: SubmitOptions<T>,
  ): Promise<Outcome<T>> {
    const { duplicatePaymentKey } = options;
    const key = duplicatePaymentKey ? buildPaymentKey(request, duplicatePaymentKey) : requestKey;
    const isRetry = this.keysWithUnclearOutcome.has(key);
    if (isRetry) {
      const mayRetry = await this.questions.ask(duplicatePaymentKey ? anotherPaymentQuestion : retryQuestion);
      if (!mayRetry) {
        // The user wants to check first, but the server may have saved the change after the lists were loaded.
        this.listUpdate.set({ action: 'markStaleAndRefresh' });
        return { accepted: false, notSent: true };
      }
    }

    // Added before sending: if the session ends, no code after the `await` runs.
    this.keysWithUnclearOutcome.add(key);
    // If a retry is refused, the first attempt may have been successful. Only the reloaded lists show that.
    const outcome = await this.sendOne(request, isRetry ? { ...options, reloadIfRefused: true } : options);
    this.rememberIfUnclear(key, outcome, options, { isRetry });
    return outcome;
  }

  /** Remembers the key of a request if the server may have carried it out, and otherwise forgets the key. */
  private rememberIfUnclear<T>(
    key: string,
    outcome: Outcome<T>,
    options: SubmitOptions<T>,
    { isRetry }: { isRetry: boolean },
  ) {
    const wasNeverSent = !!outcome.notSent && !isRetry;
    if (outcome.accepted || wasNeverSent) {
      this.keysWithUnclearOutcome.delete(key);
    } else if (isClearRefusal(outcome, options)) {
      // The refusal of another payment doesn't show whether the first payment was saved.
      const isFirstPaymentUnclear = isRetry && !!options.duplicatePaymentKey;
      if (!isFirstPaymentUnclear) this.keysWithUnclearOutcome.delete(key);
    } else {
      // Add the key again, because another payment may have been accepted in the meantime and have deleted it.
      this.keysWithUnclearOutcome.add(key);
    }
  }

  private async sendOne<T>(request: Request, options: SubmitOptions<T>) {
    const [outcome] = await this.sendAll([request], options);
    return outcome;
  }

  /** Sends several requests of one kind and returns their outcomes in order. Identical messages are shown once. */
  async sendAll<T>(requests: Request[], options: SubmitOptions<T>): Promise<Outcome<T>[]> {
    const { showMessages = true, isIdempotent } = options;
    // If one action has started another, only the check of the second one counts.
    const latestRecordCheck = [...this.recordChecks].at(-1);
    const checkRecords = isIdempotent ? undefined : latestRecordCheck;
    const areRecordsUnchanged = !checkRecords || (await checkRecords());
    if (!areRecordsUnchanged) return requests.map(() => ({ accepted: false, notSent: true }));

    // The user may leave the page before the responses arrive, so remember its lists.
    const listsOnPage = [...this.openLists];
    const replies = await this.sendInParallel(requests, options);
    const messages = replies.map(reply => this.buildMessage(reply, options, listsOnPage));

    // Remove the check, because it would mistake this change for one by another user.
    const mayHaveChangedRecords = replies.some(({ verdict }) => verdict.result !== 'refusal');
    if (checkRecords && mayHaveChangedRecords) this.recordChecks.delete(checkRecords);

    // Don't reload the lists of another page, because that would clear their ticked rows.
    const isPageStillOpen = listsOnPage.some(list => this.openLists.has(list));
    if (!isIdempotent && isPageStillOpen) this.updateListsIfFailed(replies, options);

    const isUserInterested = typeof showMessages === 'function' ? showMessages() : showMessages;
    if (isUserInterested) void this.showMessages(messages);
    return replies.map(toOutcome);
  }

  /** Sends requests and shows that they are in progress. Returns the replies in the order of the requests. */
  private sendInParallel<T>(requests: Request[], options: SubmitOptions<T>): Promise<JudgedReply<T>[]> {
    const { loader = true } = options;
    const pendingReplies = requests.map((request, index) => this.sendAndJudge(request, index, options));
    const allReplies = from(pendingReplies).pipe(
      mergeAll(maxParallelRequests),
      toArray(),
      map(replies => replies.sort((a, b) => a.index - b.index)),
    );
    return loader ? this.withLoader(allReplies) : this.progress.track(allReplies);
  }

  /**
   * Reloads the lists on the page if they may be outdated: after a refusal, or if a change had no clear response. After
   * a success, the caller reloads them.
   */
  private updateListsIfFailed<T>(replies: JudgedReply<T>[], options: SubmitOptions<T>) {
    const isAnyUnclear = replies.some(({ verdict }) => verdict.result === 'unclear');
    if (isAnyUnclear) {
      this.listUpdate.set({ action: 'reload' });
      return;
    }
    const areAllRefused = replies.every(({ verdict }) => verdict.result === 'refusal');
    if (!areAllRefused) return;
    // An unknown success text looks like a refusal, so the change may have been made.
    const mayBeSuccess = findSuccessCheck(options.successResponse)?.mayMissSuccess;
    const mustRefresh = options.reloadIfRefused || mayBeSuccess;
    this.listUpdate.set({ action: mustRefresh ? 'markStaleAndRefresh' : 'markStale' });
  }

  /** Sends a request and finds out what its response means. The observable emits once. */
  private sendAndJudge<T>(
    request: Request,
    index: number,
    { successResponse }: SubmitOptions<T>,
  ): Observable<JudgedReply<T>> {
    return this.server.send<T>(request).pipe(
      map((reply): Reply<T> => {
        const isAllowedNull = reply.value === null && findSuccessCheck(successResponse)?.allowsNullResponse;
        return isAllowedNull ? { isUsable: true, value: null as T, text: '' } : reply;
      }),
      concatMap(async (reply): Promise<JudgedReply<T>> => {
        if (!reply.isUsable) return { index, reply, verdict: { result: 'unclear' } };
        const verdict = await judgeReply(reply, successResponse);
        const expectedResponse = findSuccessCheck(successResponse)?.expectedResponse;
        const isUnexpected = verdict.result === 'unclear' && !isEmptyResponse(reply.value);
        if (isUnexpected && expectedResponse) logUnexpectedResponse(request, reply.value, expectedResponse);
        return { index, reply, verdict };
      }),
    );
  }

  /**
   * Loads the stored record for a form that replaces it as a whole. If the server responds with a text instead of a
   * record, there may be no record, or something may be wrong. The user then decides whether to create a new one: the
   * result is an empty record, or `null` if the user cancels. With `confirmIfEmpty`, the user also has to decide if the
   * response is an empty record. `unwrapRecord` is passed to `Server.loadRecordOrText`.
   */
  loadRecordToReplace<T extends object, A extends object = T>(
    request: Request,
    {
      unwrapRecord,
      confirmIfEmpty,
    }: { unwrapRecord?: (response: A) => Partial<T> | undefined; confirmIfEmpty?: boolean } = {},
  ): Observable<Partial<T> | null> {
    return this.server.loadRecordOrText<T, A>(request, unwrapRecord).pipe(
      concatMap(async recordOrText => {
        const hasNoResponse = recordOrText === null;
        if (hasNoResponse) return null;
        if (typeof recordOrText === 'string') return this.confirmNewRecord(recordOrText);
        const isEmpty = !Object.values(recordOrText).some(hasValue);
        return isEmpty && confirmIfEmpty ? this.confirmNewRecord() : recordOrText;
      }),
    );
  }

  /** Returns an empty record, or `null` if the user doesn't want to create a new one. */
  private async confirmNewRecord(serverMessage = '') {
    const isConfirmed = await this.questions.ask(buildNewRecordQuestion(serverMessage));
    return isConfirmed ? {} : null;
  }

  reloadLists() {
    this.listUpdate.set({ action: 'reload' });
  }

  /** Shows the app-wide loader until the response arrives. */
  async withLoader<T>(response: Observable<T>) {
    const hideLoader = await this.dialogs.presentLoader();
    try {
      return await firstValueFrom(response);
    } finally {
      await hideLoader();
    }
  }

  /**
   * Refreshes data right before the user acts on it, and returns whether it is up to date. If that fails, a message
   * says so, because the list itself may be hidden.
   */
  async ensureFresh(resource: Pick<ServerResource<unknown>, 'ensureFresh' | 'loading' | 'failed'>) {
    const refresh = resource.ensureFresh();
    const isFresh = await (resource.loading() ? this.withLoader(from(refresh)) : refresh);
    if (resource.failed()) void this.dialogs.presentNoResponse();
    return isFresh;
  }

  /** `listsOnPage` are the lists that were open when the request was sent. */
  private buildMessage<T>(
    { index, reply, verdict }: JudgedReply<T>,
    options: SubmitOptions<T>,
    listsOnPage: OpenList[],
  ): Message {
    const { showMessageAs = 'alert', showRefusalAs = showMessageAs, refusalMessages } = options;
    if (verdict.result === 'success') return { kind: showMessageAs, tone: 'success', text: verdict.message };
    if (verdict.result === 'unclear' || !reply.isUsable) {
      const hasNoResponse = reply.value === undefined;
      return { ...this.buildUnclearMessage(options, listsOnPage, hasNoResponse), tone: 'error' };
    }
    return {
      kind: typeof showRefusalAs === 'string' ? showRefusalAs : showRefusalAs(reply.text),
      tone: 'error',
      text: getRefusalMessage(reply.text, refusalMessages, index),
    };
  }

  /** Returns a message for a request whose outcome is unknown. */
  private buildUnclearMessage(
    { isIdempotent, noResponseMessage: customMessage, noResponseHint }: SubmitOptions<never>,
    listsOnPage: OpenList[],
    hasNoResponse: boolean,
  ): Pick<Message, 'kind' | 'text'> {
    if (isIdempotent || customMessage !== undefined) return { kind: 'toast', text: customMessage ?? noResponseText };
    const shownList = listsOnPage.findLast(list => this.openLists.has(list) && list.isShown());
    const whereToCheck = noResponseHint ?? (shownList ? buildListHint(shownList.name) : defaultNoResponseHint);
    // An alert, because a toast would disappear before the user has read where to check.
    return {
      kind: 'alert',
      text: `The server ${hasNoResponse ? 'did not answer' : 'gave no clear answer'}. ${whereToCheck}`,
    };
  }

  /** Shows all alerts as one alert, then all toasts as one toast. */
  private async showMessages(messages: Message[]) {
    for (const kind of ['alert', 'toast'] as const) {
      const messagesOfKind = messages.filter(message => message.kind === kind && message.text);
      const text = [...new Set(messagesOfKind.map(({ text }) => text))].join('\n');
      const tone = messagesOfKind.some(({ tone }) => tone === 'error') ? 'error' : 'success';
      if (!text) continue;
      await (kind === 'alert' ? this.dialogs.showAlert(text, tone) : this.dialogs.presentToast(text, tone));
    }
  }
}

/**
 * Registers a list of the page, so that it is reloaded when a change had no clear response, and marked as stale or
 * refreshed when a change was refused. If `isShown` returns `true`, messages tell the user to check `listName`.
 */
export function followListUpdates(
  resource: ReloadableList,
  { isShown = () => true, listName = 'the list' }: { isShown?: () => boolean; listName?: string } = {},
) {
  const { openLists, listUpdate } = inject(ServerActions);
  const list: OpenList = { name: listName, isShown };
  openLists.add(list);
  inject(DestroyRef).onDestroy(() => openLists.delete(list));
  // Ignore the initial update, which was for another page.
  const initialUpdate = listUpdate();
  effect(() => {
    const update = listUpdate();
    if (update === initialUpdate) return;
    untracked(() => {
      if (update.action === 'reload') return resource.reload();
      resource.markStale?.();
      if (update.action === 'markStaleAndRefresh') void resource.ensureFresh?.();
    });
  });
}

/** Matches the time of sending, which some records contain. In nested JSON, the quotes are escaped with backslashes. */
const sendingTime = /("(?:created|updated)date\\*":)\\*"[^"]*"/g;

/** Returns a key that is the same for repeated requests, even if their time of sending differs. */
function buildRequestKey({ body, ...request }: Request) {
  const serializableBody =
    body instanceof FormData ? [...body].map(([name, part]) => [name, describePart(part)]) : body;
  return JSON.stringify([request, serializableBody]).replace(sendingTime, '$1');
}

/** Files count as the same if their names and sizes are equal. */
const describePart = (part: FormDataEntryValue) => (typeof part === 'string' ? part : [part.name, part.size]);

/**
 * Returns a key for all payments for the same thing. Leaves out the query, which may contain the amount or the date.
 */
const buildPaymentKey = ({ url }: Request, duplicatePaymentKey: string) =>
  `${url.split('?')[0]} ${duplicatePaymentKey}`;

/** Whether the server has refused a request. If its success text is unknown, only errors are certain to be refusals. */
function isClearRefusal<T>({ accepted, text, value }: Outcome<T>, { successResponse }: SubmitOptions<T>) {
  if (accepted) return false;
  return findSuccessCheck(successResponse)?.mayMissSuccess ? looksLikeError(value) : !!text;
}

const findSuccessCheck = <T>(successResponse: SubmitOptions<T>['successResponse']) =>
  typeof successResponse === 'object' && typeof successResponse.isSuccess === 'function'
    ? (successResponse as SuccessCheck<T>)
    : undefined;

async function judgeReply<T>(
  reply: { value: T; text: string },
  successResponse: SubmitOptions<T>['successResponse'],
): Promise<Verdict> {
  const successCheck = findSuccessCheck(successResponse);
  const verdict = successCheck
    ? await judgeByCheck(reply, successCheck)
    : judgeByText(reply.text, successResponse as string | Record<string, string>);
  // An empty response is neither a success nor a refusal.
  const isEmptyRefusal = verdict.result === 'refusal' && reply.value === '';
  return isEmptyRefusal ? { result: 'unclear' } : verdict;
}

async function judgeByCheck<T>(
  { value, text }: { value: T; text: string },
  { isSuccess, message = text }: SuccessCheck<T>,
): Promise<Verdict> {
  const result = await isSuccess(value, text);
  if (result === 'unclear') return { result };
  if (!result) return { result: 'refusal' };
  return { result: 'success', message: typeof message === 'function' ? message(value) : message };
}

/** Compares the response with a success text, or with a table from success texts to the messages for the user. */
function judgeByText(text: string, successTexts: string | Record<string, string>): Verdict {
  const messages = typeof successTexts === 'string' ? { [successTexts]: successTexts } : successTexts;
  return Object.hasOwn(messages, text) ? { result: 'success', message: messages[text] } : { result: 'refusal' };
}

function toOutcome<T>({ reply, verdict }: JudgedReply<T>): Outcome<T> {
  if (!reply.isUsable || verdict.result === 'unclear') return { accepted: false };
  return { accepted: verdict.result === 'success', text: reply.text, value: reply.value };
}

/** Returns the message for a refusal. Refusals without a text need one too, or the user would expect a success. */
export function getRefusalMessage(text: string, messages: SubmitOptions<unknown>['refusalMessages'], index = 0) {
  if (typeof messages === 'string') return messages;
  const reason = htmlToText(text) || 'The server refused this without giving a reason.';
  if (typeof messages === 'function') return messages(reason, index);
  return messages?.[text] ?? messages?.['else'] ?? reason;
}
