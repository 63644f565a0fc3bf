import { inject, InputSignal, Type } from '@angular/core';
import { ServerResource } from '@app/services/server-resource';
import { CardOptions } from '../card/card-list.component';
import { Deletion, Deletions } from '../deletion';
import { Popups } from '../popup/popups';
import type { Question } from '../questions';
import { Action } from './action';
import { Table } from './table';

/** The popup that adds a record, and edits the one that it is given; `add` and `edit` open what does so in its place. */
type Editing<T> =
  | { form: Type<{ value: InputSignal<T | undefined> }>; add?: undefined; edit?: undefined }
  | { form: Type<unknown>; add?: undefined; edit: (record: T) => Promise<unknown> }
  | { form?: undefined; add: () => Promise<unknown>; edit: (record: T) => Promise<unknown> };

type CrudTable<T extends object> = CrudOptions<T> & Editing<T>;

interface CrudOptions<T extends object> extends Table<T> {
  rows: ServerResource<readonly T[]>;
  key: NonNullable<Table<T>['key']>;
  removal?: {
    when?: () => boolean;
    ask?: Question;
    /** Said when no row is chosen, where the usual words don't fit. */
    noRowMessage?: string;
    /** What follows a "Cancel". */
    onCancel?: () => void;
    deletion: Deletion<T>;
  };
  /** On phones a tap on a card edits its record. */
  card?: Omit<CardOptions<T>, 'press'>;
}

/**
 * A list whose records are added, edited and deleted one by one. It loads again when a popup closes, whatever came of
 * it. Actions of the page's own follow these.
 */
export function crudTable<T extends object>({
  form,
  add: opened,
  edit,
  removal,
  card,
  actions = [],
  deselectOnReload = true,
  ...table
}: CrudTable<T>) {
  const deletions = inject(Deletions);
  const popups = inject(Popups);
  const { rows } = table;

  const reloadAfter = async (popup: Promise<unknown>) => {
    await popup;
    rows.reload();
  };
  const add = () => reloadAfter(opened ? opened() : popups.open(form));
  const change = (record: T) =>
    void reloadAfter(edit ? edit(record) : popups.open(form, { value: { ...record, submit: 'available' } }));

  const own: Action<T>[] = [
    { label: 'Add', icon: 'add-outline', primary: true, run: () => void add() },
    { label: 'Edit', icon: 'create-outline', edits: true, onRow: change },
  ];
  if (removal) {
    const { deletion, ...asked } = removal;
    const remove = async (record: T) => {
      if (await deletions.delete(record, deletion)) rows.reload();
    };
    own.push({ label: 'Delete', icon: 'trash-outline', removes: true, ...asked, onRow: record => void remove(record) });
  }
  return {
    ...table,
    deselectOnReload,
    actions: [...own, ...actions],
    card: card && { ...card, press: change },
  } satisfies Table<T>;
}
