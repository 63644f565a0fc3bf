import { inject } from '@angular/core';
import { Request } from '@app/services/server/request';
import { Answers, Expected, Outcome } from '../answers';
import { HeldRecord } from './held-record';
import { Saving } from './saving';

type Judged<A> = Omit<Expected<A>, 'knownBy' | 'pays' | 'isWanted'>;

interface Known<E> {
  /** What makes other entries the same thing, as an IMEI makes a vehicle; else only equal ones are. */
  knownBy?: (entries: E) => unknown;
}

interface Requested<R, E, A> extends Known<E>, Omit<Judged<A>, 'accepted' | 'loader' | 'unsure'> {
  /** What saves the entries. There is no edited record when they are a new one. */
  request: (entries: E, edited?: R, document?: File) => Request;
  /** What is paid, for records that are payments. */
  pays?: (entries: E) => string | number;
  accepted: Expected<A>['accepted'] | ((entries: E, edited?: R) => Expected<A>['accepted']);
  unsure?: string | (() => string);
  loader?: boolean | (() => boolean);
  /** What differs in the answer for an edited record. */
  forEdited?: Partial<Judged<A>>;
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
  const answers = inject(Answers);
  const saving = inject(Saving);

  if ('save' in options) {
    const { save, knownBy = entries => entries } = options;
    return async () => {
      const { record } = held();
      const value = await saving.once(knownBy(draft()), () => save(draft(), record, document()));
      return { accepted: !!value, value: value || undefined };
    };
  }

  const { request, knownBy, pays, accepted, unsure, loader, forEdited, afterRefusal } = options;
  return async () => {
    const { record } = held();
    const asked = request(draft(), record, document());
    const key = knownBy && JSON.stringify([asked.url, knownBy(draft())]);
    if (answers.isUnderWay(asked, key)) {
      saving.refuseTwin();
      return { accepted: false };
    }
    const outcome = await answers.send<A>(asked, {
      repeatable: !!record,
      ...options,
      accepted: typeof accepted === 'function' ? accepted(draft(), record) : accepted,
      unsure: typeof unsure === 'function' ? unsure() : unsure,
      ...(record && forEdited),
      knownBy: key,
      pays: pays && String(pays(draft())),
      loader: typeof loader === 'function' ? loader() : loader,
    });
    if (!outcome.accepted && outcome.text !== undefined) await afterRefusal?.();
    return outcome;
  };
}
