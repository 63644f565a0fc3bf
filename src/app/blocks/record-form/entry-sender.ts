import { inject } from '@angular/core';
import { Request } from '@app/services/server/request';
import { ServerActions, SubmitOptions, Outcome } from '../server-actions';
import { FormState } from './form-state';
import { Saving } from './saving';

type ResponseOptions<A> = Omit<SubmitOptions<A>, 'dedupeKey' | 'duplicatePaymentKey' | 'showMessages'>;

interface DedupeOptions<E> {
  /**
   * Identifies the record being saved, e.g. by a vehicle's IMEI, so that we can detect duplicate submissions. By
   * default, only identical submissions count as duplicates.
   */
  dedupeKey?: (entries: E) => unknown;
}

/** For forms that save with a single request. */
interface RequestOptions<R, E, A>
  extends DedupeOptions<E>, Omit<ResponseOptions<A>, 'successResponse' | 'loader' | 'noResponseHint'> {
  /** Builds the request that saves the entries. `edited` is `undefined` for a new record. */
  request: (entries: E, edited?: R, document?: File) => Request;
  /**
   * For payments: identifies what is being paid for, such as an invoice. See `duplicatePaymentKey` in `SubmitOptions`.
   */
  duplicatePaymentKey?: (entries: E) => string | number;
  successResponse:
    SubmitOptions<A>['successResponse'] | ((entries: E, edited?: R) => SubmitOptions<A>['successResponse']);
  noResponseHint?: string | (() => string);
  loader?: boolean | (() => boolean);
  /** Overrides for saving changes to an existing record. */
  optionsWhenEditing?: Partial<ResponseOptions<A>>;
  afterRefusal?: () => unknown;
}

/** For forms with their own function for saving, e.g. because they need several requests. */
interface SaveOptions<R, E, A> extends DedupeOptions<E> {
  /** Saves the entries. A falsy result counts as a failure, so the form keeps its entries. */
  save: (entries: E, edited?: R, document?: File) => Promise<A | false | undefined | void>;
}

export type SenderOptions<R, E, A> = RequestOptions<R, E, A> | SaveOptions<R, E, A>;

/** Creates a function that sends the form's current entries and returns the outcome. */
export const createEntrySender = <R extends object, E extends object, A>(
  options: SenderOptions<R, E, A>,
  state: FormState<R, E>,
): (() => Promise<Outcome<A>>) =>
  'save' in options ? createCustomSender(options, state) : createRequestSender(options, state);

function createCustomSender<R extends object, E extends object, A>(
  { save, dedupeKey = entries => entries }: SaveOptions<R, E, A>,
  { source, draft, document }: FormState<R, E>,
) {
  const saving = inject(Saving);
  return async (): Promise<Outcome<A>> => {
    const { editedRecord } = source();
    const value = await saving.runExclusively(dedupeKey(draft()), () => save(draft(), editedRecord, document()));
    return { accepted: !!value, value: value || undefined };
  };
}

function createRequestSender<R extends object, E extends object, A>(
  options: RequestOptions<R, E, A>,
  { source, draft, document }: FormState<R, E>,
) {
  const serverActions = inject(ServerActions);
  const saving = inject(Saving);
  const { dedupeKey, duplicatePaymentKey, successResponse, noResponseHint, loader, optionsWhenEditing, afterRefusal } =
    options;
  const resolveOptions = (editedRecord?: R) => ({
    // Saving an existing record twice does no harm, so don't ask before a retry.
    skipRetryConfirmation: !!editedRecord,
    ...options,
    successResponse: typeof successResponse === 'function' ? successResponse(draft(), editedRecord) : successResponse,
    noResponseHint: typeof noResponseHint === 'function' ? noResponseHint() : noResponseHint,
    loader: typeof loader === 'function' ? loader() : loader,
    duplicatePaymentKey: duplicatePaymentKey && String(duplicatePaymentKey(draft())),
    ...(editedRecord && optionsWhenEditing),
  });

  return async (): Promise<Outcome<A>> => {
    const { editedRecord } = source();
    const request = options.request(draft(), editedRecord, document());
    const key = dedupeKey && JSON.stringify([request.url, dedupeKey(draft())]);
    if (serverActions.isInFlight(request, key)) {
      saving.showDuplicateWarning();
      return { accepted: false };
    }
    const outcome = await serverActions.send<A>(request, { ...resolveOptions(editedRecord), dedupeKey: key });
    const isRefused = !outcome.accepted && outcome.text !== undefined;
    if (isRefused) await afterRefusal?.();
    return outcome;
  };
}
