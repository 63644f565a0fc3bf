import { inject } from '@angular/core';
import { Request } from '@app/services/server/request';
import { ServerActions, SubmitOptions, Outcome } from '../server-actions';
import { HeldRecord } from './held-record';
import { Saving } from './saving';

type Judged<A> = Omit<SubmitOptions<A>, 'dedupeKey' | 'paymentFor' | 'isStillNeeded'>;

interface Known<E> {
  /** What makes other entries the same thing, as an IMEI makes a vehicle; else only equal ones are. */
  dedupeKey?: (entries: E) => unknown;
}

interface Requested<R, E, A> extends Known<E>, Omit<Judged<A>, 'accepted' | 'loader' | 'howToCheck'> {
  /** What saves the entries. There is no edited record when they are a new one. */
  request: (entries: E, edited?: R, document?: File) => Request;
  /** What is paid, for records that are payments. */
  paymentFor?: (entries: E) => string | number;
  accepted: SubmitOptions<A>['accepted'] | ((entries: E, edited?: R) => SubmitOptions<A>['accepted']);
  howToCheck?: string | (() => string);
  loader?: boolean | (() => boolean);
  /** What differs in the answer for an edited record. */
  whenEditing?: Partial<Judged<A>>;
  /** What follows a refusal, where the entries should not just stay. */
  afterRefusal?: () => unknown;
}

interface Stepwise<R, E, A> extends Known<E> {
  /** Saves where one request is not enough; what comes of it is a yes, unless it is nothing. */
  save: (entries: E, edited?: R, document?: File) => Promise<A | false | undefined | void>;
}

export type SendingOptions<R, E, A> = Requested<R, E, A> | Stepwise<R, E, A>;

/** Sends the entries as they stand, and tells what came of it. */
export function sending<R extends object, E extends object, A>(
  options: SendingOptions<R, E, A>,
  { held, draft, document }: HeldRecord<R, E>,
): () => Promise<Outcome<A>> {
  const serverActions = inject(ServerActions);
  const saving = inject(Saving);

  if ('save' in options) {
    const { save, dedupeKey = entries => entries } = options;
    return async () => {
      const { record } = held();
      const value = await saving.runExclusively(dedupeKey(draft()), () => save(draft(), record, document()));
      return { accepted: !!value, value: value || undefined };
    };
  }

  const { request, dedupeKey, paymentFor, accepted, howToCheck, loader, whenEditing, afterRefusal } = options;
  return async () => {
    const { record } = held();
    const asked = request(draft(), record, document());
    const key = dedupeKey && JSON.stringify([asked.url, dedupeKey(draft())]);
    if (serverActions.isInFlight(asked, key)) {
      saving.showDuplicateWarning();
      return { accepted: false };
    }
    const outcome = await serverActions.send<A>(asked, {
      retryWithoutAsking: !!record,
      ...options,
      accepted: typeof accepted === 'function' ? accepted(draft(), record) : accepted,
      howToCheck: typeof howToCheck === 'function' ? howToCheck() : howToCheck,
      ...(record && whenEditing),
      dedupeKey: key,
      paymentFor: paymentFor && String(paymentFor(draft())),
      loader: typeof loader === 'function' ? loader() : loader,
    });
    if (!outcome.accepted && outcome.text !== undefined) await afterRefusal?.();
    return outcome;
  };
}
