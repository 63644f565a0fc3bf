import { inject, InputSignal, Type } from '@angular/core';
import { ServerResource } from '@app/services/server-resource';
import { CardOptions } from '../card/card-list.component';
import { Deletion, Deletions } from '../deletion';
import { Popups } from '../popup/popups';
import type { Question } from '../questions';
import { Action } from './action';
import { Table } from './table';

/**
 * The form for adding and editing records, which opens in a popup. Use `add` and `edit` to open something else instead.
 */
type FormOptions<T> =
  | { form: Type<{ value: InputSignal<T | undefined> }>; add?: undefined; edit?: undefined }
  | { form: Type<unknown>; add?: undefined; edit: (record: T) => Promise<unknown> }
  | { form?: undefined; add: () => Promise<unknown>; edit: (record: T) => Promise<unknown> };

interface CrudOptions<T extends object> extends Table<T> {
  rows: ServerResource<readonly T[]>;
  key: NonNullable<Table<T>['key']>;
  removal?: {
    when?: () => boolean;
    confirmation?: Question;
    noRowMessage?: string;
    /** Runs if the user cancels the confirmation prompt or enters a wrong password. */
    onCancel?: () => void;
    deletion: Deletion<T>;
  };
  /**
   * Shows the records as cards on phones, where tapping a card opens its record for editing. Cards have no "Delete"
   * button. To let users delete records there, also set the `removal` option of the form's `recordForm`.
   */
  card?: Omit<CardOptions<T>, 'onClick'>;
}

/**
 * Creates a list whose records can be added, edited and, with `removal`, deleted. The list reloads whenever the popup
 * for adding or editing closes, even if the user cancelled. Any `actions` you pass come after "Add", "Edit" and
 * "Delete".
 */
export function crudTable<T extends object>({
  form,
  add,
  edit,
  removal,
  card,
  actions = [],
  deselectOnReload = true,
  ...table
}: CrudOptions<T> & FormOptions<T>) {
  const deletions = inject(Deletions);
  const popups = inject(Popups);
  const { rows } = table;

  const reloadAfter = async (popupClosed: Promise<unknown>) => {
    await popupClosed;
    rows.reload();
  };
  const addRecord = () => void reloadAfter(add ? add() : popups.open(form));
  const editRecord = (record: T) =>
    // `submit: 'available'` tells the popup to edit this record instead of creating a new one. See `ifExisting`.
    void reloadAfter(edit ? edit(record) : popups.open(form, { value: { ...record, submit: 'available' } }));

  const crudActions: Action<T>[] = [
    { label: 'Add', icon: 'add-outline', primary: true, run: addRecord },
    { label: 'Edit', icon: 'create-outline', refreshRowsFirst: true, onRow: editRecord },
  ];
  if (removal) {
    const { deletion, ...actionOptions } = removal;
    const deleteRecord = async (record: T) => {
      if (await deletions.delete(record, deletion)) rows.reload();
    };
    crudActions.push({
      label: 'Delete',
      icon: 'trash-outline',
      isDestructive: true,
      ...actionOptions,
      onRow: record => void deleteRecord(record),
    });
  }
  return {
    ...table,
    deselectOnReload,
    actions: [...crudActions, ...actions],
    card: card && { ...card, onClick: editRecord },
  } satisfies Table<T>;
}
