import { computed, linkedSignal, signal } from '@angular/core';
import { textOrEmpty } from '@app/services/missing-values';
import { ServerResource } from '@app/services/server-resource';
import { toNumberText } from '../form/numbers';
import { findChangedEntries } from '../form/changed-entries';
import { SheetUpload } from '../sheet/sheet-upload';

export type ResourceState = Omit<ServerResource<unknown>, 'value'>;

/** Options for a record form's initial state. */
export interface FormStateOptions<R, E> {
  /**
   * Initial entries for a new record. When editing, the form reads the record's properties with the same names instead.
   * If the record lacks a property, texts are left empty, and other values fall back to these defaults.
   */
  defaults: () => E;
  /** Returns the entries that can't simply be copied from the record's property with the same name. */
  fromRecord?: (record: R) => Partial<E>;
  /** Fields that only accept numbers. Their values are still strings, because they come from text fields. */
  numberFields?: readonly (keyof E)[];
  /**
   * A spreadsheet that's sent along with the entries. Clearing the form also removes the spreadsheet, so that its rows
   * aren't sent with the next record.
   */
  sheet?: Pick<SheetUpload, 'clear' | 'validate'>;
  /**
   * The record to edit when the form opens. The fields are disabled while it loads, and stay disabled if that fails. If
   * there's no record, or it's an empty object, the form creates a new one.
   */
  editedRecord?: (() => R | undefined) | ServerResource<R | undefined>;
  /**
   * An existing record to prefill the form from, such as the device being renewed. Use this instead of `editedRecord`
   * if saving twice would do harm, e.g. create two records.
   */
  prefillFrom?: () => R | undefined;
  /** Other data that the form needs. The fields are disabled while it loads, and stay disabled if that fails. */
  waitFor?: ResourceState;
}

/** The record that a form was filled from. Neither property is set if a new record starts with the defaults. */
export interface FormSource<R> {
  editedRecord?: R;
  /** An existing record that the new one was prefilled from. */
  copiedRecord?: R;
}

/** Creates a record form's state: the record it was filled from, its entries, and an attached document. */
export function createFormState<R extends object, E extends object>(options: FormStateOptions<R, E>) {
  const { defaults, fromRecord, numberFields = [], sheet, editedRecord, prefillFrom } = options;
  const recordResource = typeof editedRecord === 'object' ? editedRecord : undefined;
  const waitFor = [recordResource, options.waitFor].filter(resource => !!resource);
  const isMissing = ({ loaded, loading, failed }: ResourceState) => !loaded() && (loading() || failed());
  const source = linkedSignal<FormSource<R>>(() => ({
    editedRecord: undefinedIfEmpty(typeof editedRecord === 'function' ? editedRecord() : recordResource?.value()),
    copiedRecord: undefinedIfEmpty(prefillFrom?.()),
  }));
  const buildInitialEntries = () => {
    const { editedRecord, copiedRecord } = source();
    const storedRecord = copiedRecord ?? editedRecord;
    if (!storedRecord) return defaults();
    // Don't fill gaps in an existing record with default texts.
    const missingValues = editedRecord ? clearTexts(defaults()) : defaults();
    return readEntries({ ...storedRecord, ...fromRecord?.(storedRecord) }, missingValues, numberFields);
  };
  const initialEntries = linkedSignal(buildInitialEntries);
  const draft = linkedSignal(initialEntries);
  const document = signal<File | undefined>(undefined);

  return {
    source: source.asReadonly(),
    initialEntries: initialEntries.asReadonly(),
    draft,
    document,
    waitFor,
    isWaiting: computed(() => waitFor.some(isMissing)),

    /** Refreshes the entries that the user hasn't changed, e.g. the default date when a new day starts. */
    updateDefaults() {
      const userEntries = findChangedEntries(draft(), initialEntries());
      initialEntries.set(buildInitialEntries());
      draft.set({ ...initialEntries(), ...userEntries });
    },

    /**
     * Refills the form from another record or with the defaults. The chosen document and spreadsheet are only kept when
     * the user copies a record.
     */
    startFrom(nextSource: FormSource<R>) {
      const keepsFiles = !!nextSource.copiedRecord;
      if (!keepsFiles) {
        document.set(undefined);
        sheet?.clear();
      }
      source.set(nextSource);
    },
  };
}

export type FormState<R extends object, E extends object> = ReturnType<typeof createFormState<R, E>>;

const undefinedIfEmpty = <R extends object>(record?: R) => (record && Object.keys(record).length ? record : undefined);

/** Returns a copy of the entries in which all strings are empty. */
const clearTexts = <E extends object>(entries: E) =>
  Object.fromEntries(
    Object.entries(entries).map(([key, value]: [string, unknown]) => [key, typeof value === 'string' ? '' : value]),
  ) as E;

/**
 * Converts a record to form entries. Text fields need strings, but servers may also send numbers, omit missing values,
 * or send dashes for them.
 */
function readEntries<E extends object>(record: object, missingValues: E, numberFields: readonly (keyof E)[]) {
  const toEntry = (key: keyof E, value: unknown) => {
    const isTextField = typeof missingValues[key] === 'string';
    if (numberFields.includes(key)) return toNumberText(value);
    if (!isTextField) return value;
    return textOrEmpty(value as string) ? String(value) : '';
  };
  const values = { ...missingValues, ...record };
  const keys = Object.keys(missingValues) as (keyof E)[];
  return Object.fromEntries(keys.map(key => [key, toEntry(key, values[key])])) as E;
}
