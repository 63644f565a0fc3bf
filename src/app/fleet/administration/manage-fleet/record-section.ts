import { inject, InputSignal, Type } from '@angular/core';
import { Action } from '@app/blocks/list-page/action';
import { Popups } from '@app/blocks/popup/popups';
import { Marked } from '@app/blocks/record-form/record-form';
import { Question } from '@app/blocks/questions';
import { Latest } from '@app/services/latest';
import { Rights } from '@app/services/session/rights';

interface RecordSection<T> {
  /** The popup that adds and edits. */
  form: Type<{ value: InputSignal<Marked<T> | undefined> }>;
  records: Latest<readonly T[]>;
  ask: Question;
  /** Said when no row is chosen to delete, where the usual words don't fit. */
  missing?: string;
  /** Tells whether the list is worth asking for again. */
  delete: (record: T) => Promise<boolean>;
}

/**
 * What all records of the administration have in common: one popup adds and edits them, and the list loads again when
 * it closes, whatever came of it.
 */
export function recordSection<T extends object>({ form, records, ask, missing, delete: remove }: RecordSection<T>) {
  const popups = inject(Popups);
  const rights = inject(Rights);

  const open = async (value?: Marked<T>) => {
    await popups.open(form, { value });
    records.reload();
  };
  const edit = (record: T) => void open({ ...record, submit: 'available' });
  const actions: Action<T>[] = [
    { label: 'Add', icon: 'add-outline', main: true, run: () => void open() },
    { label: 'Edit', icon: 'create-outline', onRow: edit },
    {
      label: 'Delete',
      icon: 'trash-outline',
      removes: true,
      when: () => rights.may('Delete'),
      ask,
      missing,
      onRow: async record => void ((await remove(record)) && records.reload()),
    },
  ];
  return { actions, edit };
}
