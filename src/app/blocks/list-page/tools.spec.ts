import { expect, it } from 'vitest';
import { printout, pdfFile, excelFile } from '../grid-export';
import { ListState, toolbar } from './tools';

const nothing = () => undefined;
const add = { label: 'Add', primary: true, run: nothing };
const edit = { label: 'Edit', edits: true, onRow: nothing };
const view = { label: 'Details', onRow: nothing };
const remove = { label: 'Delete', removes: true, onRow: nothing };
const assign = { label: 'Assign', onTicked: nothing };
const certify = { label: 'Certify', noRowMessage: 'Please tick the devices', onTicked: nothing };
const files = [excelFile('Devices'), pdfFile('Devices', [])];
const sets = { ticked: 'Ticked', row: 'One', list: 'List' };

type Offer = Parameters<typeof toolbar>[0];

/** "Add, (Excel) | menu: Edit" */
function shown(offer: Offer, state: ListState) {
  const { tools, menu, forTicked, sets } = toolbar(offer, state);
  const labels = (of: typeof tools) => of.map(({ label, isWaiting }) => (isWaiting ? `(${label})` : label)).join(', ');
  const places = { menu, ticked: forTicked };
  return [
    labels(tools),
    ...sets.map(set => `${set.name ?? set.chosen}: ${labels(set.tools)}`),
    ...Object.entries(places).map(([place, tools]) => tools.length && `${place}: ${labels(tools)}`),
  ]
    .filter(Boolean)
    .join(' | ');
}

const loaded = true;
const isPhone = true;
const isOld = true;
const register = { actions: [add, edit, remove], exports: files };

it.each<[string, Offer, ListState, string]>([
  ['before the list is asked for', register, {}, 'Add'],
  ['with the list', register, { loaded }, 'Add, Edit, Delete, Excel, PDF'],
  ['while the first answer is under way', register, { loading: true }, 'Add, Edit, Delete, (Excel), PDF'],
  ['during a reload', register, { loaded, loading: true, isOld }, 'Add, (Edit), (Delete), Excel, PDF'],
  [
    'after one that failed',
    { actions: [edit, view], exports: files },
    { loaded, failed: true, isOld },
    '(Edit), Details, Excel, PDF',
  ],
  ['when the list did not come', register, { failed: true }, 'Add, Edit, Delete, (Excel), (PDF)'],
  ['on a phone', register, { loaded, isPhone }, 'Add | menu: Edit, Delete, Excel, PDF'],
  [
    'on a phone during a reload',
    register,
    { loaded, isPhone, loading: true, isOld },
    'Add | menu: (Edit), (Delete), Excel, PDF',
  ],
  ['on a phone with cards', register, { loaded, isPhone, hasCards: true }, 'Add | menu: Excel, PDF'],
  ['on a phone, with one thing beside the main one', { actions: [add, edit] }, { loaded, isPhone }, 'Add, Edit'],
  ['on a phone, with a file alone', { exports: [excelFile('Devices')] }, { loaded, isPhone }, 'menu: Export'],
  ['with a single file', { exports: [excelFile('Devices')] }, { loaded }, 'Export'],
  ['with a file and paper', { exports: [excelFile('Devices'), printout('Devices')] }, { loaded }, 'Excel, Print'],
  ['without an action of another mode', { actions: [{ ...add, when: () => false }, edit] }, { loaded }, 'Edit'],
  [
    'for ticked rows, before there are any',
    { actions: [edit, assign, certify] },
    { loaded },
    'Edit, Certify | Tick some rows: (Assign)',
  ],
  ['for a thousand ticked rows', { actions: [edit, assign] }, { loaded, ticked: 1000 }, 'Edit | 1,000 ticked: Assign'],
  [
    'in sets, before anything is chosen',
    { actions: [edit, assign, add], sets },
    { loaded },
    'List: Add | Ticked: (Assign) | One: (Edit)',
  ],
  [
    'in sets, with a choice',
    { actions: [edit, assign], sets },
    { loaded, ticked: 2, current: 'A 1' },
    'Ticked: Assign | One: Edit',
  ],
  [
    'without sets on a phone',
    { actions: [edit, assign, remove], sets },
    { loaded, isPhone, ticked: 1 },
    'menu: Edit, Delete | ticked: Assign',
  ],
])('shows the tools %s', (_, offer, state, expected) => {
  expect(shown(offer, state)).toBe(expected);
});
