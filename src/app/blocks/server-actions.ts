import { DestroyRef, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { concatMap, firstValueFrom, from, map, mergeAll, Observable, toArray } from 'rxjs';
import { Dialogs, noResponseText, Tone } from '@app/services/dialogs';
import { hasValue } from '@app/services/missing-values';
import { ServerResource } from '@app/services/server-resource';
import { htmlToText } from '@app/services/html-to-text';
import { Request } from '@app/services/server/request';
import { isRecord, isSuccess, looksLikeError, successText } from '@app/services/server/response-meaning';
import { Reply, Server } from '@app/services/server/server';
import { Progress } from '@app/services/progress';
import { Question, Questions } from './questions';

type By = 'alert' | 'toast';

interface SuccessCheck<T> {
  /** One that has to ask the server again may find nothing out, which is as good as no answer. */
  isSuccess: (answer: T, text: string) => boolean | undefined | Promise<boolean | undefined>;
  message?: string | ((answer: T) => string);
  /** Whether a yes may sound like a refusal. */
  mayMissSuccess?: boolean;
  /** Whether `null` is an answer too, where the answer itself does not matter. */
  acceptsNull?: boolean;
}

export interface SubmitOptions<T> {
  /**
   * The server's word for yes, or a table from its words to the text shown to the user. An empty text shows
   * nothing. Where nobody knows that word, `anySuccess(…)`. Where the answer's text does not decide, a test of the whole
   * answer with the text to show.
   */
  accepted: string | Record<string, string> | SuccessCheck<T>;
  /**
   * Texts shown in place of the server's own refusals; `else` for all that are not named. A function is told which of
   * several requests was refused.
   */
  refused?: Record<string, string> | string | ((reason: string, at: number) => string);
  /**
   * Tells where to look, when the server gives no clear answer: it may have done what it was asked, and another try
   * could do it twice. The usual text names the list, which then loads again.
   */
  howToCheck?: string;
  /** For what only reads, or does no harm when it is sent twice. Then another try is all that it takes. */
  safeToRepeat?: boolean;
  /**
   * For what changes or removes a record that there is, and for what the app itself looks into before another try. Sent
   * again, it does nothing twice, so nobody is asked before. Deletes need no such mark.
   */
  retryWithoutAsking?: boolean;
  /** For what is refused when somebody else has done it before. Then the lists in sight load again at once. */
  reloadIfRefused?: boolean;
  /** What makes it the same as one before, where the request itself differs, say by the moment of its sending. */
  dedupeKey?: string;
  /**
   * What is paid. As long as nobody knows whether a payment for it was taken, each further one asks first, though its
   * amount or its day may differ.
   */
  paymentFor?: string;
  /** A text of its own for no answer, shown in passing, where another try is all that it takes. */
  noResponse?: string;
  showAs?: By;
  /** How a refusal is shown, where it differs. */
  showRefusalAs?: By | ((text: string) => By);
  /** Off for requests that should not cover the screen. */
  loader?: boolean;
  /** Whether anybody still waits for the answer. Else nothing is said of it. */
  isStillNeeded?: () => boolean;
}

/** For servers without a fixed word for yes: whatever speaks of no trouble is one. */
export const anyNonError = (message = '') => ({
  isSuccess: (answer: unknown) => !looksLikeError(answer),
  message,
  acceptsNull: true,
});

/**
 * Where nobody knows the server's word for yes, any plain one counts. People read `say`, or else the server's words.
 * Another answer may still be a yes, so the same request is then sent again only after a question.
 */
export const anySuccess = (message?: string) => ({
  isSuccess,
  message: (answer: unknown) => successText(answer, message),
  mayMissSuccess: true,
});

/**
 * For servers that explain a no in a record. Of plain texts only these are known, and after anything else nobody can
 * tell what was done.
 */
export const exactTexts = (success: string, refusal: string, message = success) => ({
  isSuccess: (answer: unknown, text: string) =>
    text === success || (text === refusal || (isRecord(answer) && text) ? false : undefined),
  message,
});

const maybeSaved = (where: string) => `Please check ${where} to see whether it was saved.`;
const savedSomewhere = 'Please check whether it was saved before you send it again.';

/** For whatever takes something away, or gives it to somebody else. */
export const removalDefaults = {
  howToCheck: 'Please check the list to see whether it is still there.',
  retryWithoutAsking: true,
} as const;

/** What a server says in place of a record may mean that there is none, or that something is wrong. */
const beginAnew = (said: string): Question => ({
  header: 'Create a new record?',
  message: `The server sent no record.${said && ` It answered: “${htmlToText(said)}”.`} If a record exists, the new one will replace it.`,
  ok: 'Create new record',
});

const again: Question = {
  header: 'Send again?',
  message: 'This may already have been done. Please check before you send it again.',
  ok: 'Send again',
};

const payAgain: Question = {
  header: 'Send another payment?',
  message: 'The previous payment may already have been saved. Please check before you send another one.',
  ok: 'Send payment',
};

/**
 * What a list does when it may be an old one: after a change it loads; after a refusal it counts as old, and loads for
 * the next change, or at once with what is chosen in it.
 */
type Reloadable = Pick<ServerResource<unknown>, 'reload'> &
  Partial<Pick<ServerResource<unknown>, 'markStale' | 'ensureFresh'>>;

/** What shows whether a change was made, and how people find it. */
interface VisibleList {
  where: string;
  isShown: () => boolean;
}

/** What came of a request. It is known at once, while the user is still reading the message. */
export interface Outcome<T> {
  accepted: boolean;
  /** The server's own word; nothing when it did not answer. */
  text?: string;
  value?: T;
  /** It was not sent: the user did not want that a second time, or somebody else has changed what it is about. */
  notSent?: true;
}

interface Message {
  by: By;
  tone: Tone;
  text: string;
}

/** A browser sends hardly more at the same time, and gives up on thousands. */
const atOnce = 6;

/** Sends requests, judges the answers, and tells the user. */
@Injectable({ providedIn: 'root' })
export class ServerActions {
  private readonly dialogs = inject(Dialogs);
  private readonly questions = inject(Questions);
  private readonly server = inject(Server);
  private readonly progress = inject(Progress);
  /** The last time that the lists in sight grew old without anybody who would load them again. */
  readonly outdated = signal<{ refused?: Pick<SubmitOptions<never>, 'reloadIfRefused'> }>({});
  readonly lists = new Set<VisibleList>();

  /** For each that is being carried out, and has changed nothing yet: whether it still holds. */
  private readonly decisions = new Set<() => Promise<boolean>>();
  private readonly pending = new Map<string, Promise<Outcome<unknown>>>();
  /** What the server may have done without a clear word of it, also since a session ended before the answer. */
  private readonly lost = new Set<string>();

  /**
   * Carries out what people have decided on, say a payment. It may open popups and ask for minutes: right before it sends
   * its first change, `isStanding` tells whether that still holds. Where it doesn't, nothing is sent, and the user has
   * read why.
   */
  async runIfUnchanged<R>(isStanding: () => Promise<boolean>, act: () => R) {
    this.decisions.add(isStanding);
    try {
      return await act();
    } finally {
      this.decisions.delete(isStanding);
    }
  }

  /** Tells whether the server accepted. */
  async submit<T>(request: Request, expected: SubmitOptions<T>): Promise<boolean> {
    return (await this.send(request, expected)).accepted;
  }

  /** Whether the same request was sent, and has no answer yet. */
  isInFlight(request: Request, key = keyOf(request)) {
    return this.pending.has(key);
  }

  /**
   * A double click sends nothing twice: the same request has the answer of the one that is under way. After one that had
   * no answer, or an unclear one, it is sent again only when the user wants it.
   */
  async send<T>(request: Request, expected: SubmitOptions<T>): Promise<Outcome<T>> {
    const key = expected.dedupeKey ?? keyOf(request);
    const sent =
      (this.pending.get(key) as Promise<Outcome<T>> | undefined) ??
      (expected.safeToRepeat || expected.retryWithoutAsking || request.method === 'DELETE'
        ? this.sendOne(request, expected)
        : this.sendKnowingly(key, request, expected));
    this.pending.set(key, sent);
    try {
      return await sent;
    } finally {
      this.pending.delete(key);
    }
  }

  private async sendKnowingly<T>(sent: string, request: Request, expected: SubmitOptions<T>): Promise<Outcome<T>> {
    const { paymentFor } = expected;
    const key = paymentFor ? `${request.url.split('?')[0]} ${paymentFor}` : sent;
    const wasLost = this.lost.has(key);
    if (wasLost && !(await this.questions.ask(paymentFor ? payAgain : again)))
      return { accepted: false, notSent: true };
    this.lost.add(key);
    // A rejection may mean that the first request was successful after all.
    const outcome = await this.sendOne(request, wasLost ? { ...expected, reloadIfRefused: true } : expected);
    const { accepted, text, value, notSent } = outcome;
    // An answer of another kind has no word.
    const isRefused = judgeIn(expected.accepted)?.mayMissSuccess ? looksLikeError(value) : text;
    // The refusal of a payment tells nothing of the one before.
    if (accepted || (notSent && !wasLost) || (isRefused && !(paymentFor && wasLost))) this.lost.delete(key);
    // Another payment may have been accepted meanwhile.
    else if (!isRefused) this.lost.add(key);
    return outcome;
  }

  private async sendOne<T>(request: Request, expected: SubmitOptions<T>) {
    const [outcome] = await this.sendAll([request], expected);
    return outcome;
  }

  /** Several requests of one kind. However many answers say the same, the user reads it once. */
  async sendAll<T>(requests: Request[], expected: SubmitOptions<T>): Promise<Outcome<T>[]> {
    const {
      showAs = 'alert',
      showRefusalAs = showAs,
      loader = true,
      isStillNeeded = () => true,
      safeToRepeat,
    } = expected;
    const isStanding = safeToRepeat ? undefined : [...this.decisions].at(-1);
    if (isStanding && !(await isStanding())) return requests.map(() => ({ accepted: false, notSent: true }));
    // By the time of the answer the user may be elsewhere, where no list tells of it.
    const lists = [...this.lists];
    const heard = (reply: Reply<T>): Reply<T> =>
      reply.value === null && judgeIn(expected.accepted)?.acceptsNull
        ? { answered: true, value: null as T, text: '' }
        : reply;
    const numbered = requests.map((request, at) =>
      this.server.reply<T>(request).pipe(
        map(heard),
        concatMap(async reply => ({
          reply,
          said: reply.answered ? await acceptedText(reply, expected.accepted) : undefined,
          at,
        })),
      ),
    );
    const all = from(numbered).pipe(mergeAll(atOnce), toArray());
    const replies = await (loader ? this.withLoader(all) : this.progress.track(all));
    const messages: Message[] = [];
    const outcomes = replies
      .sort((a, b) => a.at - b.at)
      .map(({ reply, said, at }): Outcome<T> => {
        if (!reply.answered || said === undefined) {
          messages.push({ ...this.unanswered(expected, lists, reply.value === undefined), tone: 'refusal' });
          return { accepted: false };
        }
        const { value, text } = reply;
        const accepted = said !== false;
        messages.push(
          accepted
            ? { by: showAs, tone: 'success', text: said }
            : {
                by: typeof showRefusalAs === 'string' ? showRefusalAs : showRefusalAs(text),
                tone: 'refusal',
                text: refusalText(text, expected.refused, at),
              },
        );
        return { accepted, text, value };
      });
    const isUnsure = outcomes.some(({ text }) => text === undefined);
    const isRefused = !isUnsure && !outcomes.some(({ accepted }) => accepted);
    // From then on the change itself would look like somebody else's.
    if (isStanding && !isRefused) this.decisions.delete(isStanding);
    // On another page it would only take the ticks from the rows.
    const isHere = lists.some(list => this.lists.has(list));
    // Without a known success text, the rejection may be a success.
    const reloadIfRefused = expected.reloadIfRefused || judgeIn(expected.accepted)?.mayMissSuccess;
    if (isHere && !safeToRepeat && (isUnsure || isRefused))
      this.outdated.set({ refused: isRefused ? { reloadIfRefused } : undefined });
    if (isStillNeeded()) void this.show(messages);
    return outcomes;
  }

  /**
   * What is stored of a record, for a form that replaces it. Where the server has another word than nothing at all for a
   * missing one, people decide whether to begin anew. `read` is told in `recordOrWords`. With `isStored`, the server has
   * told before that there is one, and so people decide after nothing at all too.
   */
  loadForReplacement<T extends object, A extends object = T>(
    request: Request,
    { read, isStored }: { read?: (answer: A) => Partial<T> | undefined; isStored?: boolean } = {},
  ): Observable<Partial<T> | null> {
    return this.server.recordOrText<T, A>(request, read).pipe(
      concatMap(async found => {
        const said = isStored && found && !Object.values(found).some(hasValue) ? '' : found;
        if (typeof said !== 'string') return said;
        return (await this.questions.ask(beginAnew(said))) ? {} : null;
      }),
    );
  }

  reloadLists() {
    this.outdated.set({});
  }

  /** Waits for an answer behind the app-wide loader. */
  async withLoader<T>(answer: Observable<T>) {
    const done = await this.dialogs.presentLoader();
    try {
      return await firstValueFrom(answer);
    } finally {
      await done();
    }
  }

  /** Loads again what somebody is about to act on. Where it does not come, he reads so, however far off its place is. */
  async ensureFresh(resource: Pick<ServerResource<unknown>, 'ensureFresh' | 'loading' | 'failed'>) {
    const refreshed = resource.ensureFresh();
    const isFresh = await (resource.loading() ? this.withLoader(from(refreshed)) : refreshed);
    if (resource.failed()) void this.dialogs.presentNoResponse();
    return isFresh;
  }

  /** A toast is gone before everybody has read where to look. */
  private unanswered(
    { safeToRepeat, noResponse: said, howToCheck }: SubmitOptions<never>,
    lists: VisibleList[],
    isSilent: boolean,
  ): Pick<Message, 'by' | 'text'> {
    if (safeToRepeat || said !== undefined) return { by: 'toast', text: said ?? noResponseText };
    const list = lists.findLast(list => this.lists.has(list) && list.isShown());
    const where = howToCheck ?? (list ? maybeSaved(list.where) : savedSomewhere);
    return { by: 'alert', text: `The server ${isSilent ? 'did not answer' : 'gave no clear answer'}. ${where}` };
  }

  private async show(messages: Message[]) {
    for (const by of ['alert', 'toast'] as const) {
      const shown = messages.filter(message => message.by === by && message.text);
      const text = [...new Set(shown.map(({ text }) => text))].join('\n');
      const tone = shown.some(({ tone }) => tone === 'refusal') ? 'refusal' : 'success';
      if (text) await (by === 'alert' ? this.dialogs.showConfirm(text, tone) : this.dialogs.presentToast(text, tone));
    }
  }
}

/**
 * For what shows a list: without an answer to a change, only the list can tell whether it was made; and after some
 * refusals, whether somebody else has made it before.
 */
export function reloadWhenStale(resource: Reloadable, isShown = () => true, where = 'the list') {
  const { lists, outdated } = inject(ServerActions);
  const list = { where, isShown };
  lists.add(list);
  inject(DestroyRef).onDestroy(() => lists.delete(list));
  const before = outdated();
  effect(() => {
    const now = outdated();
    if (now === before) return;
    untracked(() => {
      if (!now.refused) return resource.reload();
      resource.markStale?.();
      if (now.refused.reloadIfRefused) void resource.ensureFresh?.();
    });
  });
}

/** Some records bring the time at which they are sent. It makes no other request of them. */
const keyOf = ({ body, ...request }: Request) =>
  JSON.stringify([
    request,
    body instanceof FormData ? [...body].map(([name, part]) => [name, nameOf(part)]) : body,
  ]).replace(/("(?:created|updated)date\\*":)\\*"[^"]*"/g, '$1');

/** Files are the same when they look so. */
const nameOf = (part: FormDataEntryValue) => (typeof part === 'string' ? part : [part.name, part.size]);

const judgeIn = <T>(accepted: SubmitOptions<T>['accepted']) =>
  typeof accepted === 'object' && typeof accepted.isSuccess === 'function' ? (accepted as SuccessCheck<T>) : undefined;

/** The text to show for a yes, `false` for a no, and nothing where it stays open. */
async function acceptedText<T>(
  { value, text }: { value: T; text: string },
  accepted: SubmitOptions<T>['accepted'],
): Promise<string | false | undefined> {
  const judge = judgeIn(accepted);
  if (judge) {
    const { isSuccess, message = text } = judge;
    const isYes = await isSuccess(value, text);
    if (isYes !== false) return isYes && (typeof message === 'function' ? message(value) : message);
  } else {
    const words = typeof accepted === 'string' ? { [accepted]: accepted } : (accepted as Record<string, string>);
    if (Object.hasOwn(words, text)) return words[text];
  }
  // Without a single letter it is neither a yes nor a no.
  return value === '' ? undefined : false;
}

/** Some refusals come without a word, and nobody should take that for a yes. */
export function refusalText(text: string, refused: SubmitOptions<unknown>['refused'], at = 0) {
  if (typeof refused === 'string') return refused;
  const reason = htmlToText(text) || 'The server refused this without giving a reason.';
  if (typeof refused === 'function') return refused(reason, at);
  return refused?.[text] ?? refused?.['else'] ?? reason;
}
