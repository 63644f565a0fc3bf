import { inject, signal, Signal } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { Questions } from '../questions';
import { readInBackground, SheetContent } from './read-in-background';
import { ColumnKind, toColumnList, Sheet, SheetError } from './sheet';

const defaultTexts = {
  wrongFile: 'Please insert only excel file (.xlsx)',
  noRecords: "Check your excell file,don't enter blank spaces",
  /**
   * Shown on sending if the first record has none of the keys in `requiresOneOf`. Also shown if the user has replaced a
   * valid spreadsheet with another type of file and `keepsWrongFile` is set.
   */
  invalid: 'Please insert valid excel file (.xlsx)',
};

export interface SheetOptions<R> extends Sheet<R> {
  /** Label of the button that sends the records. Defaults to "Upload". */
  submitLabel?: string | (() => string);
  /** Label of the button for choosing a file. Set this on pages with several such buttons. */
  chooseLabel?: string;
  /** A blank spreadsheet for users to download and fill in. `name` is the file name of the download. */
  template?: { url: string; name: string };
  /** The first record must have at least one of these keys. */
  requiresOneOf?: (keyof R & string)[];
  /**
   * If the user picks a file that isn't a spreadsheet, keep it on screen with an error message. By default, we remove
   * it right away.
   */
  keepsWrongFile?: boolean;
  /**
   * Returns an error message if a record is invalid, otherwise a falsy value. A single invalid record is enough to
   * reject the whole file.
   */
  findRecordError?: (record: R, rowNumber: number) => string | false;
  /**
   * Overrides for the default messages. An empty string turns a message off. For `noRecords` and `invalid`, that also
   * turns off the check itself.
   */
  messages?: Partial<typeof defaultTexts>;
  showErrorsAs?: 'alert' | 'toast';
}

/** A spreadsheet upload, either on its own or as part of a form. Pass it to `app-sheet-chooser` to display it. */
export interface SheetUpload<R = unknown> {
  readonly submitLabel: () => string;
  readonly chooseLabel: string;
  readonly template?: SheetOptions<R>['template'];
  /** Describes the columns to the user, e.g. "IMEI_NO; optional: comment". */
  readonly columns: string;
  /** Columns for a grid that previews the records. */
  readonly fields: readonly { field: string; title: string }[];
  /** The chosen file, even if its content was rejected. */
  readonly file: Signal<File | undefined>;
  readonly records: Signal<readonly R[]>;
  /** Number of rows that are hidden in the sheet, e.g. by a filter. We send them too. */
  readonly hiddenRowCount: Signal<number>;
  /** Why the file can't be used. */
  readonly errorMessage: Signal<string>;
  readonly state: Signal<'idle' | 'reading' | 'sending'>;
  /** Waits until the file has been read. Returns an error message if it can't be sent, otherwise an empty string. */
  validate(): Promise<string>;
  choose(file: File): Promise<void>;
  /** Sends the records. `undefined` if a form submits them instead. */
  send?: () => Promise<void>;
  clear(): void;
}

/**
 * Creates an upload for one spreadsheet. `send` returns whether to remove the file afterwards, usually because the
 * server has accepted the records. That way, users don't send them twice.
 */
export function sheetUpload<R extends object>(
  options: SheetOptions<R>,
  send?: (records: R[]) => Promise<boolean>,
): SheetUpload<R> {
  const dialogs = inject(Dialogs);
  const questions = inject(Questions);
  const {
    submitLabel = 'Upload',
    chooseLabel = 'Choose file',
    template,
    requiresOneOf,
    keepsWrongFile,
    findRecordError,
    ...sheet
  } = options;
  const texts = { ...defaultTexts, ...options.messages };

  const file = signal<File | undefined>(undefined);
  const records = signal<R[]>([]);
  const hiddenRowCount = signal(0);
  const errorMessage = signal('');
  const state = signal<'idle' | 'reading' | 'sending'>('idle');

  let latestReading: Promise<unknown>;
  const validate = async () => {
    // Check again after each wait, because the user may have chosen another file.
    while (state() === 'reading') await latestReading;
    const firstRecord = records().at(0);
    if (!firstRecord) {
      if (!texts.noRecords) return '';
      return [texts.noRecords, errorMessage()].filter(Boolean).join('\n');
    }
    const hasKey = !requiresOneOf || requiresOneOf.some(key => key in firstRecord);
    return isSpreadsheet() && hasKey ? '' : texts.invalid;
  };

  const columns = toColumnList(options.columns);
  const isSpreadsheet = () => file()?.name.includes('.xlsx');
  const showError = async (text: string) => {
    if (!text) return;
    await (options.showErrorsAs === 'toast' ? dialogs.presentToast(text, 'error') : dialogs.showAlert(text, 'error'));
  };
  /** Asks the user whether a row that looks like a total is really a record. Throws a `SheetError` if it isn't. */
  const confirmTotalIsRecord = async (rowNumber: number) => {
    const message = `Row ${rowNumber} looks like a total. Please delete it from the file.`;
    const isRecord = await questions.ask({
      header: 'Message',
      message,
      okLabel: 'It is not a total',
      cancelLabel: 'Ok',
    });
    if (!isRecord) throw new SheetError(message);
  };
  const checkContent = async (chosenFile: File, { records, rowNumbers, totalRowNumber }: SheetContent<R>) => {
    const recordErrors = records.map((record, i) => findRecordError?.(record, rowNumbers[i]));
    const recordError = recordErrors.find(error => !!error);
    if (recordError) throw new SheetError(recordError, { showWhen: 'immediately' });
    const isStillChosen = file() === chosenFile;
    if (totalRowNumber && isStillChosen) await confirmTotalIsRecord(totalRowNumber);
  };
  const readAndCheck = async (chosenFile: File): Promise<{ content: SheetContent<R> } | { error: SheetError }> => {
    try {
      const content = await readInBackground(chosenFile, sheet);
      await checkContent(chosenFile, content);
      return { content };
    } catch (error) {
      return { error: error as SheetError };
    }
  };
  const clear = () => {
    file.set(undefined);
    records.set([]);
    errorMessage.set('');
    state.set('idle');
  };
  return {
    submitLabel: () => (typeof submitLabel === 'function' ? submitLabel() : submitLabel),
    chooseLabel,
    template,
    columns: describeColumns(columns),
    fields: columns.map(({ key, heading }) => ({ field: key, title: heading })),
    file,
    records,
    hiddenRowCount,
    errorMessage,
    state,
    validate,
    clear,

    async choose(chosenFile) {
      file.set(chosenFile);
      errorMessage.set('');
      state.set('idle');
      if (!isSpreadsheet()) {
        if (keepsWrongFile) errorMessage.set(texts.wrongFile);
        else clear();
        return showError(texts.wrongFile);
      }
      records.set([]);
      state.set('reading');
      const reading = readAndCheck(chosenFile);
      latestReading = reading;
      const result = await reading;
      const hasChosenOtherFile = file() !== chosenFile;
      if (hasChosenOtherFile) return;
      state.set('idle');
      if ('error' in result) {
        const { message, showWhen } = result.error;
        errorMessage.set(message);
        if (showWhen === 'immediately') await showError(message);
        return;
      }
      hiddenRowCount.set(result.content.hiddenRowCount);
      records.set(result.content.records);
    },

    send:
      send &&
      (async () => {
        // Ignore the second click of a double click.
        if (state() !== 'idle') return;
        state.set('sending');
        try {
          const problem = await validate();
          if (problem) await showError(problem);
          else if (await send(records())) clear();
        } finally {
          state.set('idle');
        }
      }),
  };
}

function describeColumns(columns: ReturnType<typeof toColumnList>) {
  const joinHeadings = (isIncluded: (kind: ColumnKind) => boolean) =>
    columns
      .filter(({ kind }) => isIncluded(kind))
      .map(({ heading }) => heading)
      .join(', ');
  const required = joinHeadings(kind => kind === 'required');
  const optional = joinHeadings(kind => kind !== 'required');
  if (!required) return `${optional} (all optional)`;
  return optional ? `${required}; optional: ${optional}` : required;
}
