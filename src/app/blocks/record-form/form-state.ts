import { computed, linkedSignal, signal } from '@angular/core';
import { textOrEmpty } from '@app/services/missing-values';
import { ServerResource } from '@app/services/server-resource';
import { toNumberText } from '../form/numbers';
import { findChangedEntries } from '../form/changed-entries';
import { SheetUpload } from '../sheet/sheet-upload';

export type ResourceState = Omit<ServerResource<unknown>, 'value'>;

/** Where the initial entries of a form come from. */
export interface FormStateOptions<R, E> {
  /**
   * Initial entries of a new record. For an existing record, the form reads its properties of the same names, and
   * strings that the record lacks are empty.
   */
  defaults: () => E;
  /** Returns the entries that can't be read from a property with the same name. */
  fromRecord?: (record: R) => Partial<E>;
  /** Entries that must contain a number. The form keeps them as strings, because they come from text fields. */
  numberFields?: readonly (keyof E)[];
  /**
   * A spreadsheet that is sent with the entries. When the form is cleared, the spreadsheet is removed too, so that its
   * rows are never sent with another record.
   */
  sheet?: Pick<SheetUpload, 'clear' | 'validate'>;
  /**
   * The record that the form edits from the start. While it loads, the fields are disabled. If it has no properties,
   * the form creates a new record.
   */
  editedRecord?: (() => R | undefined) | ServerResource<R | undefined>;
  /**
   * The record from which a new record gets its initial entries, such as the device that is renewed. Unlike with
   * `editedRecord`, sending the form twice creates two records.
   */
  prefillFrom?: () => R | undefined;
  /** Other data that saving needs. While it loads, the fields are disabled. */
  waitFor?: ResourceState;
}

/** The record that a form is based on. None if it creates a new record from the defaults. */
export interface FormSource<R> {
  editedRecord?: R;
  /** The record whose entries a new record starts with. */
  copiedRecord?: R;
}

/** Creates the state of a record form: the record that it is based on, its entries, and a document. */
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
    // An edited record must not get default texts in place of those that it lacks.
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

    /** Updates the entries that the user hasn't changed, for example the default date on a new day. */
    updateDefaults() {
      const userEntries = findChangedEntries(draft(), initialEntries());
      initialEntries.set(buildInitialEntries());
      draft.set({ ...initialEntries(), ...userEntries });
    },

    /**
     * Fills the form from another record, or with the defaults. Only a copy keeps the chosen document and spreadsheet.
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
 * Reads the entries of a record. Text fields need strings, but servers also send numbers, leave properties out, or send
 * dashes for missing values.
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
