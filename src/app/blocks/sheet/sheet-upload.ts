import { inject, signal, Signal } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { Questions } from '../questions';
import { readInBackground } from './read-in-background';
import { ColumnKind, Sheet, SheetError, wantedColumns } from './sheet';

const usualTexts = {
  wrongFile: 'Please insert only excel file (.xlsx)',
  noRecords: "Check your excell file,don't enter blank spaces",
  /** After a refused file, or when the first record has none of the key columns. */
  invalid: 'Please insert valid excel file (.xlsx)',
};

export interface SheetOptions<R> extends Sheet<R> {
  /** What the button that sends says. */
  action?: string | (() => string);
  /** What the file is, where a page takes several. */
  label?: string;
  /** A file to fill in: where it lies, and the name it is kept under. */
  template?: { address: string; name: string };
  /** The first record must have one of these. Without any, a refused file takes the choice back at once. */
  keys?: (keyof R & string)[];
  /** What is wrong with a record and its row. It refuses the whole file. */
  findRecordError?: (record: R, row: number) => string | false;
  /** Where they differ from the usual ones; an empty text says nothing. */
  texts?: Partial<typeof usualTexts>;
  showErrorsAs?: 'alert' | 'toast';
}

/** A spreadsheet that the user chooses and sends, by itself or with a form; `app-sheet-chooser` shows it. */
export interface SheetUpload<R = unknown> {
  readonly action: () => string;
  readonly label: string;
  readonly template?: SheetOptions<R>['template'];
  /** What the file can hold, in words. */
  readonly columns: string;
  /** The same by the records' keys, for a grid that shows them. */
  readonly fields: readonly { field: string; title: string }[];
  /** The file chosen last, also when it was refused. */
  readonly file: Signal<File | undefined>;
  readonly records: Signal<readonly R[]>;
  /** How many of them a filter hides in the sheet. They are sent too. */
  readonly hiddenRowCount: Signal<number>;
  /** Why the file gives no records. */
  readonly errorMessage: Signal<string>;
  readonly state: Signal<'idle' | 'reading' | 'sending'>;
  /** Why there is nothing to send, as soon as the file has been read. */
  validate(): Promise<string>;
  choose(file: File): Promise<void>;
  /** Missing where a form sends the records. */
  send?: () => Promise<void>;
  clear(): void;
}

/**
 * `send` tells whether the server has taken the records. Then the file goes, so that nothing is sent twice. A newer
 * file wins over one still being read.
 */
export function sheetUpload<R extends object>(
  options: SheetOptions<R>,
  send?: (records: R[]) => Promise<boolean>,
): SheetUpload<R> {
  const common = inject(Dialogs);
  const questions = inject(Questions);
  const { action = 'Upload', label = 'Choose file', template, keys, findRecordError, ...sheet } = options;
  const texts = { ...usualTexts, ...options.texts };

  const file = signal<File | undefined>(undefined);
  const records = signal<R[]>([]);
  const hiddenRowCount = signal(0);
  const errorMessage = signal('');
  const state = signal<'idle' | 'reading' | 'sending'>('idle');

  let reading: Promise<unknown>;
  const validate = async () => {
    while (state() === 'reading') await reading;
    const [first] = records();
    if (!first) return texts.noRecords && [texts.noRecords, errorMessage()].filter(Boolean).join('\n');
    return isSpreadsheet() && (!keys || keys.some(key => key in first)) ? '' : texts.invalid;
  };

  const columns = wantedColumns(options.columns);
  const isSpreadsheet = () => file()?.name.includes('.xlsx');
  const tell = async (text: string) => {
    if (!text) return;
    await (options.showErrorsAs === 'toast'
      ? common.presentToast(text, 'refusal')
      : common.showConfirm(text, 'refusal'));
  };
  const refuseTotal = async (row: number) => {
    const message = `Row ${row} looks like a total. Please delete it from the file.`;
    const isRecord = await questions.ask({ header: 'Message', message, ok: 'It is not a total', cancel: 'Ok' });
    if (!isRecord) throw new SheetError(message);
  };
  const clear = () => {
    file.set(undefined);
    records.set([]);
    errorMessage.set('');
    state.set('idle');
  };
  return {
    action: () => (typeof action === 'function' ? action() : action),
    label,
    template,
    columns: inWords(columns),
    fields: columns.map(({ key, column }) => ({ field: key, title: column })),
    file,
    records,
    hiddenRowCount,
    errorMessage,
    state,
    validate,
    clear,

    async choose(chosen) {
      file.set(chosen);
      errorMessage.set('');
      state.set('idle');
      if (!isSpreadsheet()) {
        if (keys) errorMessage.set(texts.wrongFile);
        else clear();
        return tell(texts.wrongFile);
      }
      records.set([]);
      state.set('reading');
      const read = readInBackground(chosen, sheet)
        .then(async found => {
          const wrong =
            findRecordError &&
            found.records.map((record, i) => findRecordError(record, found.rows[i])).find(wrong => wrong);
          if (wrong) throw new SheetError(wrong, true);
          if (found.total && file() === chosen) await refuseTotal(found.total);
          return found;
        })
        .catch((reason: SheetError) => reason);
      reading = read;
      const result = await read;
      if (file() !== chosen) return;
      state.set('idle');
      if ('records' in result) {
        hiddenRowCount.set(result.hidden);
        return records.set(result.records);
      }
      errorMessage.set(result.message);
      if (result.urgent) await tell(result.message);
    },

    send:
      send &&
      (async () => {
        // A double click sends once.
        if (state() !== 'idle') return;
        state.set('sending');
        try {
          const problem = await validate();
          if (problem) await tell(problem);
          else if (await send(records())) clear();
        } finally {
          state.set('idle');
        }
      }),
  };
}

function inWords(columns: ReturnType<typeof wantedColumns>) {
  const names = (isMeant: (kind: ColumnKind) => boolean) =>
    columns
      .filter(({ kind }) => isMeant(kind))
      .map(({ column }) => column)
      .join(', ');
  const [required, optional] = [names(kind => kind === 'required'), names(kind => kind !== 'required')];
  if (!required) return `${optional} (all optional)`;
  return [required, optional && `optional: ${optional}`].filter(Boolean).join('; ');
}
