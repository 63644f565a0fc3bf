import { expect, it } from 'vitest';
import { printout, pdfFile, excelFile } from '../grid-export';
import { buildToolbar, ListState } from './tools';

const doNothing = () => undefined;
const add = { label: 'Add', primary: true, run: doNothing };
const edit = { label: 'Edit', refreshRowsFirst: true, onRow: doNothing };
const view = { label: 'Details', onRow: doNothing };
const remove = { label: 'Delete', isDestructive: true, onRow: doNothing };
const assign = { label: 'Assign', onTicked: doNothing };
const certify = { label: 'Certify', noRowMessage: 'Please tick the devices', onTicked: doNothing };
const exports = [excelFile('Devices'), pdfFile('Devices', [])];
const actionGroups = { ticked: 'Ticked', row: 'One', list: 'List' };

type ToolbarOptions = Parameters<typeof buildToolbar>[0];

/** Summarises a toolbar as text, e.g. "Add, (Excel) | menu: Edit". Disabled tools are in brackets. */
function describeToolbar(options: ToolbarOptions, state: ListState) {
  const { tools, menu, toolsNeedingTicks, groups } = buildToolbar(options, state);
  const joinLabels = (shownTools: typeof tools) =>
    shownTools.map(({ label, isDisabled }) => (isDisabled ? `(${label})` : label)).join(', ');
  return [
    joinLabels(tools),
    ...groups.map(({ name, selectionText, tools }) => `${name ?? selectionText}: ${joinLabels(tools)}`),
    menu.length && `menu: ${joinLabels(menu)}`,
    toolsNeedingTicks.length && `ticked: ${joinLabels(toolsNeedingTicks)}`,
  ]
    .filter(Boolean)
    .join(' | ');
}

const loaded = true;
const isPhone = true;
const isStale = true;
const crudList = { actions: [add, edit, remove], exports };

it.each<[string, ToolbarOptions, ListState, string]>([
  ['before it is requested', crudList, {}, 'Add'],
  ['after it has loaded', crudList, { loaded }, 'Add, Edit, Delete, Excel, PDF'],
  ['while it loads for the first time', crudList, { loading: true }, 'Add, Edit, Delete, (Excel), PDF'],
  ['during a reload', crudList, { loaded, loading: true, isStale }, 'Add, (Edit), (Delete), Excel, PDF'],
  [
    'after a reload has failed',
    { actions: [edit, view], exports },
    { loaded, failed: true, isStale },
    '(Edit), Details, Excel, PDF',
  ],
  ['if it has failed to load', crudList, { failed: true }, 'Add, Edit, Delete, (Excel), (PDF)'],
  ['on a phone', crudList, { loaded, isPhone }, 'Add | menu: Edit, Delete, Excel, PDF'],
  [
    'on a phone during a reload',
    crudList,
    { loaded, isPhone, loading: true, isStale },
    'Add | menu: (Edit), (Delete), Excel, PDF',
  ],
  ['on a phone with cards', crudList, { loaded, isPhone, hasCards: true }, 'Add | menu: Excel, PDF'],
  ['on a phone, with a single secondary action', { actions: [add, edit] }, { loaded, isPhone }, 'Add, Edit'],
  ['on a phone, with only an export', { exports: [excelFile('Devices')] }, { loaded, isPhone }, 'menu: Export'],
  ['with a single export', { exports: [excelFile('Devices')] }, { loaded }, 'Export'],
  ['with a file and a printout', { exports: [excelFile('Devices'), printout('Devices')] }, { loaded }, 'Excel, Print'],
  ['with an action that is not available', { actions: [{ ...add, when: () => false }, edit] }, { loaded }, 'Edit'],
  [
    'with actions for ticked rows, before any row is ticked',
    { actions: [edit, assign, certify] },
    { loaded },
    'Edit, Certify | Tick some rows: (Assign)',
  ],
  [
    'with a thousand ticked rows',
    { actions: [edit, assign] },
    { loaded, tickedCount: 1000 },
    'Edit | 1,000 ticked: Assign',
  ],
  [
    'with action groups, before anything is selected',
    { actions: [edit, assign, add], actionGroups },
    { loaded },
    'List: Add | Ticked: (Assign) | One: (Edit)',
  ],
  [
    'with action groups and a selection',
    { actions: [edit, assign], actionGroups },
    { loaded, tickedCount: 2, currentRowName: 'A 1' },
    'Ticked: Assign | One: Edit',
  ],
  [
    'with action groups on a phone',
    { actions: [edit, assign, remove], actionGroups },
    { loaded, isPhone, tickedCount: 1 },
    'menu: Edit, Delete | ticked: Assign',
  ],
])('a list shows its tools %s', (_, options, state, expected) => {
  expect(describeToolbar(options, state)).toBe(expected);
});
