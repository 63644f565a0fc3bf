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

/** Pass this as a message to show nothing. `anySuccess` still shows the server's text if that contains a number. */
export const noMessage = '';

interface SuccessCheck<T> {
  /** Returns `'unclear'` if we can't tell whether the change was made, e.g. because a second request failed. */
  isSuccess: (response: T, text: string) => boolean | 'unclear' | Promise<boolean | 'unclear'>;
  message?: string | ((response: T) => string);
  /** Whether `isSuccess` may mistake a success for a refusal, because we don't know the server's success text. */
  mayMissSuccess?: boolean;
  /** Whether `isSuccess` gets to judge a `null` response. By default, `null` leaves the outcome unclear. */
  allowsNullResponse?: boolean;
  /**
   * Describes the expected responses in the warning that we log if a usable, non-empty response leaves the outcome
   * unclear. Without it, we don't log this warning. Leave it out if `isSuccess` sends a second request, or the warning
   * would blame the response to the first one.
   */
  expectedResponse?: string;
}

export interface SubmitOptions<T> {
  /**
   * How to recognise a success: the server's success text, a map from success texts to the messages that we show for
   * them, or a check of the whole response. See also `anySuccess`, `anyNonError` and `knownResponses`.
   */
  successResponse: string | Record<string, string> | SuccessCheck<T>;
  /**
   * Messages to show in place of the server's refusal texts: one message for all of them, a map from refusal texts to
   * messages, or a function. In a map, the key `else` covers all texts that aren't listed. A function also gets the
   * index of the refused request among those passed to `sendAll`.
   */
  refusalMessages?: Record<string, string> | string | ((reason: string, index: number) => string);
  /**
   * A sentence that tells the user where to check whether the change was made. We add it to the message that we show if
   * there is no clear response. By default, it refers to the list on the page, if there is one.
   */
  noResponseHint?: string;
  /**
   * For requests that only read data or can safely be repeated. If there is no clear response, a toast shows
   * `noResponseMessage` or asks the user to try again, and the lists on the page aren't reloaded.
   */
  isIdempotent?: boolean;
  /**
   * Sends a request again without asking the user, even if an earlier attempt got no clear response. Use this if making
   * the change twice does no harm, or if the app checks the outcome itself. Unlike `isIdempotent`, this still reloads
   * the lists on the page if there is no clear response. DELETE requests are always repeated without asking.
   */
  skipRetryConfirmation?: boolean;
  /**
   * Whether to reload the lists on the page after a refusal, e.g. because another user may already have made the same
   * change.
   */
  reloadIfRefused?: boolean;
  /** Identifies repeated requests if their bodies differ, e.g. because each one contains the current time. */
  dedupeKey?: string;
  /**
   * Identifies a payment, e.g. by its invoice or reference number, to prevent duplicates. If we don't know whether a
   * payment went through, the user has to confirm the next one with the same key, even if the amount or date differs.
   */
  duplicatePaymentKey?: string;
  /** Shown as a toast if there is no clear response. Only use this for requests that can safely be repeated. */
  noResponseMessage?: string;
  showMessageAs?: MessageKind;
  /** How to show refusals. Defaults to `showMessageAs`. */
  showRefusalAs?: MessageKind | ((text: string) => MessageKind);
  /** Whether to cover the screen with the app-wide loader until the response arrives. On by default. */
  loader?: boolean;
  /**
   * Whether to tell the user about the outcome. On by default. If this is a function, it is called once the response
   * has arrived.
   */
  showMessages?: boolean | (() => boolean);
}

/** An `expectedResponse` for servers whose exact texts we don't know. */
export const textAboutOutcome = 'a text that shows whether the change was made';

/** For servers without a fixed success text: any response that doesn't look like an error counts as a success. */
export const anyNonError = (message = noMessage): SuccessCheck<unknown> => ({
  isSuccess: (response: unknown) => !looksLikeError(response),
  message,
  allowsNullResponse: true,
});

/**
 * For servers whose success text we don't know: common success texts count as a success. The user then sees `message`,
 * or the server's own text if that contains a number or `message` is missing. Any other response may be a success too,
 * unless it looks like an error. By default, the user therefore has to confirm before the same request is sent again.
 */
export const anySuccess = ({ message }: { message?: string } = {}): SuccessCheck<unknown> => ({
  isSuccess: (response: unknown) => isSuccess(response) ?? 'unclear',
  message: (response: unknown) => getSuccessText(response, message),
  mayMissSuccess: true,
  expectedResponse: textAboutOutcome,
});

/**
 * For servers that send one of two known texts, or a record that explains a refusal. Any other response leaves the
 * outcome unclear.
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

/**
 * Options for requests that remove something from a list, e.g. by deleting it or transferring it to another account.
 */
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

/** A list on the open page, where the user may be able to check whether a change was made. */
interface OpenList {
  /** How messages refer to the list, e.g. "the choices". */
  name: string;
  isShown: () => boolean;
}

/**
 * The outcome of a request. Available as soon as the response arrives, even if the user is still reading the message
 * about it.
 */
export interface Outcome<T> {
  accepted: boolean;
  /**
   * The server's text. `undefined` if there was no clear response or the request was never sent, and for forms that
   * have their own `save` function.
   */
  text?: string;
  value?: T;
  /**
   * Set if the request was never sent, because the user decided against it or the check passed to `runIfUnchanged`
   * failed.
   */
  notSent?: true;
}

/** What a response tells us about the outcome of its request. */
type Verdict = { result: 'success'; message: string } | { result: 'refusal' } | { result: 'unclear' };

interface JudgedReply<T> {
  /** Index of the request among those that are sent together. */
  index: number;
  reply: Reply<T>;
  verdict: Verdict;
}

interface Message {
  kind: MessageKind;
  tone: Tone;
  text: string;
}

/** Browsers only open about six connections to a server, and fail if thousands of requests are queued. */
const maxParallelRequests = 6;

/** Sends requests that change something, finds out whether they succeeded, and tells the user. */
@Injectable({ providedIn: 'root' })
export class ServerActions {
  private readonly dialogs = inject(Dialogs);
  private readonly questions = inject(Questions);
  private readonly server = inject(Server);
  private readonly progress = inject(Progress);
  /**
   * The latest instruction to the lists on the page. Always set a new object, or the lists would ignore a repeated
   * instruction.
   */
  readonly listUpdate = signal<{ action: 'reload' | 'markStale' | 'markStaleAndRefresh' }>({ action: 'reload' });
  readonly openLists = new Set<OpenList>();

  /**
   * The `isUnchanged` callbacks passed to `runIfUnchanged`, for actions that are still running and haven't changed
   * anything yet.
   */
  private readonly recordChecks = new Set<() => Promise<boolean>>();
  private readonly outcomesInFlight = new Map<string, Promise<Outcome<unknown>>>();
  /**
   * Keys of requests that the server may have carried out without our knowing, because they are still in flight or got
   * no clear response. We keep them when the session ends, so that the user still has to confirm a retry after logging
   * in again.
   */
  private readonly keysWithUnclearOutcome = new Set<string>();

  /**
   * Runs an action that must not rely on outdated records, such as a payment. The action may open popups and take
   * minutes, so `isUnchanged` is called right before the first change is sent. If it returns `false`, nothing is sent,
   * and `isUnchanged` itself has to tell the user why.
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

  /** Whether a request with the same key is still in flight. By default, only identical requests have the same key. */
  isInFlight(request: Request, key = buildRequestKey(request)) {
    return this.outcomesInFlight.has(key);
  }

  /**
   * Sends a request and returns its outcome. If an identical request, or one with the same `dedupeKey`, is already in
   * flight, e.g. after a double click, this returns the outcome of that one instead of sending another.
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

  /** Sends a request. If the server may already have carried out an earlier attempt, the user has to confirm first. */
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
        // The user wants to check the lists first, but they may have been loaded before the server saved the change.
        this.listUpdate.set({ action: 'markStaleAndRefresh' });
        return { accepted: false, notSent: true };
      }
    }

    // Add the key before sending, because nothing after the `await` runs if the session ends in the meantime.
    this.keysWithUnclearOutcome.add(key);
    // If a retry is refused, the first attempt may have succeeded. The user can only see that in reloaded lists.
    const outcome = await this.sendOne(request, isRetry ? { ...options, reloadIfRefused: true } : options);
    this.rememberIfUnclear(key, outcome, options, { isRetry });
    return outcome;
  }

  /**
   * Keeps the key of a request if the server may have carried it out without confirming it, and removes the key
   * otherwise.
   */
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
      // If this is another payment for the same thing, its refusal doesn't tell us whether the first one was saved.
      const isFirstPaymentUnclear = isRetry && !!options.duplicatePaymentKey;
      if (!isFirstPaymentUnclear) this.keysWithUnclearOutcome.delete(key);
    } else {
      // Add the key again, in case it was removed because another payment was accepted in the meantime.
      this.keysWithUnclearOutcome.add(key);
    }
  }

  private async sendOne<T>(request: Request, options: SubmitOptions<T>) {
    const [outcome] = await this.sendAll([request], options);
    return outcome;
  }

  /**
   * Sends several requests of the same kind and returns their outcomes in the same order. Identical messages are only
   * shown once.
   */
  async sendAll<T>(requests: Request[], options: SubmitOptions<T>): Promise<Outcome<T>[]> {
    const { showMessages = true, isIdempotent } = options;
    // If one action has started another, only the check of the inner one counts.
    const latestRecordCheck = [...this.recordChecks].at(-1);
    const checkRecords = isIdempotent ? undefined : latestRecordCheck;
    const areRecordsUnchanged = !checkRecords || (await checkRecords());
    if (!areRecordsUnchanged) return requests.map(() => ({ accepted: false, notSent: true }));

    // The user may leave the page before the responses arrive, so remember its lists.
    const listsOnPage = [...this.openLists];
    const replies = await this.sendInParallel(requests, options);
    const messages = replies.map(reply => this.buildMessage(reply, options, listsOnPage));

    // Remove the check, or it would mistake our own change for one by another user.
    const mayHaveChangedRecords = replies.some(({ verdict }) => verdict.result !== 'refusal');
    if (checkRecords && mayHaveChangedRecords) this.recordChecks.delete(checkRecords);

    // If the user has moved on to another page, don't reload its lists, because that would clear their ticked rows.
    const isPageStillOpen = listsOnPage.some(list => this.openLists.has(list));
    if (!isIdempotent && isPageStillOpen) this.updateListsIfFailed(replies, options);

    const isUserInterested = typeof showMessages === 'function' ? showMessages() : showMessages;
    if (isUserInterested) void this.showMessages(messages);
    return replies.map(toOutcome);
  }

  /**
   * Sends requests in parallel and shows a loader or progress bar meanwhile. Returns the replies in the order of the
   * requests.
   */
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
   * Updates the lists on the page after a failure. If any outcome is unclear, the lists are reloaded. If all requests
   * were refused, the lists are marked as stale, and refreshed right away if `reloadIfRefused` is set or a refusal may
   * be a success. After a success, it's up to the caller to reload the lists.
   */
  private updateListsIfFailed<T>(replies: JudgedReply<T>[], options: SubmitOptions<T>) {
    const isAnyUnclear = replies.some(({ verdict }) => verdict.result === 'unclear');
    if (isAnyUnclear) {
      this.listUpdate.set({ action: 'reload' });
      return;
    }
    const areAllRefused = replies.every(({ verdict }) => verdict.result === 'refusal');
    if (!areAllRefused) return;
    // If we don't know the server's success text, a success may look like a refusal.
    const mayBeSuccess = findSuccessCheck(options.successResponse)?.mayMissSuccess;
    const mustRefresh = options.reloadIfRefused || mayBeSuccess;
    this.listUpdate.set({ action: mustRefresh ? 'markStaleAndRefresh' : 'markStale' });
  }

  /** Sends a request and works out what the response means. The observable emits once. */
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
   * Loads the stored record for a form that replaces it as a whole. If the server sends a message instead, there may be
   * no record yet, or something may have gone wrong, so we ask the user whether to create a new one. With
   * `confirmIfEmpty`, we also ask if the server sends an empty record, an empty response or "No Data".
   *
   * The result is an empty record if the user wants to create a new one, and `null` if the user cancels or there is no
   * usable response. `unwrapRecord` is passed on to `Server.loadRecordOrText`.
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

  /** Asks the user whether to create a new record. Returns an empty record, or `null` if the user cancels. */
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
   * Refreshes data right before the user acts on it, and returns whether it is up to date. If loading fails, we show a
   * toast, because the error message on the page may be hidden.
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
    // Use an alert, because a toast might disappear before the user has read where to check.
    return {
      kind: 'alert',
      text: `The server ${hasNoResponse ? 'did not answer' : 'gave no clear answer'}. ${whereToCheck}`,
    };
  }

  /** Shows a single alert with the texts of all alerts, then a single toast with the texts of all toasts. */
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
 * Keeps a list on the page up to date. It is reloaded by `reloadLists` and after a change that got no clear response,
 * and marked as stale or refreshed after a refusal. While `isShown` returns `true`, messages can tell the user to check
 * `listName`.
 */
export function followListUpdates(
  resource: ReloadableList,
  { isShown = () => true, listName = 'the list' }: { isShown?: () => boolean; listName?: string } = {},
) {
  const { openLists, listUpdate } = inject(ServerActions);
  const list: OpenList = { name: listName, isShown };
  openLists.add(list);
  inject(DestroyRef).onDestroy(() => openLists.delete(list));
  // Ignore the update that is already set, because it dates from before this list was opened.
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

/** Matches the time of sending that some records contain. In nested JSON, the quotes are escaped with backslashes. */
const sendingTime = /("(?:created|updated)date\\*":)\\*"[^"]*"/g;

/**
 * Returns a key that stays the same when a request is repeated, even if the records in it have a new `createddate` or
 * `updateddate`.
 */
function buildRequestKey({ body, ...request }: Request) {
  const serializableBody =
    body instanceof FormData ? [...body].map(([name, part]) => [name, describePart(part)]) : body;
  return JSON.stringify([request, serializableBody]).replace(sendingTime, '$1');
}

/** Treats two files as the same if they have the same name and size. */
const describePart = (part: FormDataEntryValue) => (typeof part === 'string' ? part : [part.name, part.size]);

/**
 * Returns the same key for all payments for one thing, such as an invoice. Ignores the URL's query string, which may
 * contain the amount or date.
 */
const buildPaymentKey = ({ url }: Request, duplicatePaymentKey: string) =>
  `${url.split('?')[0]} ${duplicatePaymentKey}`;

/**
 * Whether the server has definitely refused a request. If we don't know its success text, only an error proves that.
 */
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
  // An empty response doesn't prove that the server refused the request.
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

/** Compares the response with the success text, or looks it up in a map from success texts to messages for the user. */
function judgeByText(text: string, successTexts: string | Record<string, string>): Verdict {
  const messages = typeof successTexts === 'string' ? { [successTexts]: successTexts } : successTexts;
  return Object.hasOwn(messages, text) ? { result: 'success', message: messages[text] } : { result: 'refusal' };
}

function toOutcome<T>({ reply, verdict }: JudgedReply<T>): Outcome<T> {
  if (!reply.isUsable || verdict.result === 'unclear') return { accepted: false };
  return { accepted: verdict.result === 'success', text: reply.text, value: reply.value };
}

/**
 * Returns the message to show for a refusal. If the server gives no reason, we still need a message, or the user would
 * assume that the request succeeded.
 */
export function getRefusalMessage(text: string, messages: SubmitOptions<unknown>['refusalMessages'], index = 0) {
  if (typeof messages === 'string') return messages;
  const reason = htmlToText(text) || 'The server refused this without giving a reason.';
  if (typeof messages === 'function') return messages(reason, index);
  return messages?.[text] ?? messages?.['else'] ?? reason;
}
