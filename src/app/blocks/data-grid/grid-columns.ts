import type { ColDef, ColGroupDef, ICellRendererParams, ITextFilterParams } from 'ag-grid-community';
import { isoDate } from '@app/services/dates';
import { parseNumber } from '@app/services/numbers';
import { phoneLayout } from '@app/services/phone/device';
import { drawParts } from './cell-parts';
import {
  ButtonColumn,
  cellText,
  Column,
  EmptyCells,
  FieldColumn,
  groupColumns,
  headingOf,
  isButton,
  isChange,
  isDate,
  isEmptyCell,
  isField,
  isNumeric,
  rowHeaderColumn,
  sortValueOf,
  searchableText,
} from './column';

export interface Drawing<T> {
  columns: readonly Column<T>[];
  empty: EmptyCells;
  /** What the texts of the columns take. */
  texts: Map<FieldColumn<T>, number>;
  /** Each heading has a button for its filter. */
  hasFilterButtons: boolean;
  /** The buttons of a row come as a menu. */
  hasMenu: boolean;
  onMenu: (row: T, buttons: readonly ButtonColumn<T>[]) => void;
}

/** Room for the longest number, and for most names. What is longer gives way to the other columns, down to `enough`. */
const ample = 211;
const enough = 140;

/** What the grid library is told of a list's columns. */
export function columnDefinitions<T>({ columns, empty, texts, hasFilterButtons, hasMenu, onMenu }: Drawing<T>) {
  const buttons = columns.filter(isButton);
  const naming = rowHeaderColumn(columns);
  const define = (column: FieldColumn<T>) => {
    const definition = fieldColumn(column, empty, column === naming);
    const { minWidth, flex } = size(column, texts.get(column), hasFilterButtons);
    if (column !== naming || !phoneLayout.matches || columns.length <= 2) return { ...definition, minWidth, flex };
    // Names give way to no other column.
    const width = Math.min(Math.max(minWidth, texts.get(column) ?? 0), ample);
    return { ...definition, pinned: 'left' as const, width, minWidth: width };
  };
  const definitions = groupColumns(columns.filter(isField)).map(({ title, columns }): ColDef<T> | ColGroupDef<T> =>
    title
      ? {
          headerName: title,
          headerClass: columns.every(({ centred }) => centred) ? 'centred-header' : '',
          children: columns.map(define),
        }
      : define(columns[0]),
  );
  if (hasMenu) definitions.push(menuColumn(row => onMenu(row, buttons)));
  else definitions.push(...buttons.map(buttonColumn));
  return definitions;
}

/**
 * All buttons on phones, and elsewhere those that would take more than a third of the list from its columns. Three or more
 * may not push a column out of sight either.
 */
export function needMenu<T>(columns: readonly Column<T>[], texts: Drawing<T>['texts'], room: number) {
  const buttons = columns.filter(isButton);
  if (phoneLayout.matches) return buttons.length > 0;
  const taken = sumOf(buttons.map(buttonWidth));
  const wanted = () => sumOf(columns.filter(isField).map(column => leastWidth(column, texts.get(column))));
  return (buttons.length > 1 && taken > room / 3) || (buttons.length > 2 && taken + wanted() > room);
}

const sumOf = (widths: readonly number[]) => widths.reduce((sum, width) => sum + width, 0);

/** What the texts of each column take, with their margins. */
export function textWidths<T>(columns: readonly Column<T>[], empty: EmptyCells, rows: readonly T[], totals?: T) {
  const naming = rowHeaderColumn(columns);
  return new Map(
    columns.filter(isField).map(column => {
      const texts = rows.map(row => cellText(column, row, empty)).sort((a, b) => b.length - a.length);
      // Few rows may have a day, and none of them be among those that are measured.
      if (isDate(column)) texts.unshift(isoDate());
      // Measuring takes its time, and the widest is among those with the most letters.
      const width = widthOf(texts.slice(0, 10), column === naming ? bold : undefined);
      const widest = Math.max(width, widthOf([totalText(column, empty, totals)], bold));
      return [column, widest + margins] as const;
    }),
  );
}

/** What has no total is not missing. */
const totalText = <T>(column: FieldColumn<T>, empty: EmptyCells, totals?: T) =>
  totals ? cellText({ ...column, emptyText: '' }, totals, empty) : '';

function fieldColumn<T>(column: FieldColumn<T>, empty: EmptyCells, isNaming: boolean): ColDef<T> {
  const order = sortValueOf(column);
  const text = (row?: T) => (row ? cellText(column, row, empty) : '');
  return {
    colId: column.field,
    headerName: headingOf(column),
    headerTooltip: headingOf(column),
    wrapHeaderText: column.wrapTitle,
    autoHeaderHeight: column.wrapTitle,
    // The cell, its filter, its order and its tooltip all go by the text that people see.
    valueGetter: ({ data, node }) => (node?.rowPinned ? totalText(column, empty, data) : text(data)),
    comparator: order ? (_a, _b, { data: a }, { data: b }) => inOrder(order(a!), order(b!)) : compare,
    tooltipValueGetter: ({ data }) => text(data),
    filterParams: isNumeric(column) ? numberFilter : undefined,
    suppressFloatingFilterButton: true,
    wrapText: column.multiline || !!column.picture,
    autoHeight: column.multiline || !!column.parts,
    headerClass: alignment(column, 'header'),
    headerStyle: column.colour ? inColour(column.colour) : undefined,
    cellClass: [column.picture ? 'with-picture' : alignment(column, 'cell'), isNaming ? 'naming-cell' : ''],
    cellClassRules: { 'empty-cell': ({ data }) => !!data && isEmptyCell(column, data, empty) },
    cellRenderer: column.parts && (({ data }: { data?: T }) => (data ? drawParts(column.parts!(data)) : '')),
    ...((column.cellColours || column.picture) && {
      cellStyle: ({ data }) => looks(column, data),
      // The looks may change while the text stays.
      equals: () => false,
    }),
    onCellClicked: column.press && (({ data }) => data && column.press!(data)),
  };
}

const isSame = (a: string, b: string) => a === b || parseNumber(a) === parseNumber(b);

/** How the choices of a filter's menu compare numbers: 1500 equals 1,500.00. */
const comparisons: Record<string, (text: string, sought: string) => boolean> = {
  contains: (text, sought) => text.includes(sought),
  notContains: (text, sought) => !text.includes(sought),
  equals: isSame,
  notEqual: (text, sought) => !isSame(text, sought),
  startsWith: (text, sought) => text.startsWith(sought),
  endsWith: (text, sought) => text.endsWith(sought),
};

/** One object for all: with new ones a filter would begin anew. */
const numberFilter: ITextFilterParams = {
  textFormatter: text => searchableText({ kind: 'number' }, text),
  textMatcher: ({ filterOption, value, filterText }) => comparisons[filterOption!](value as string, filterText ?? ''),
};

const inColour = (colour: string) => ({
  backgroundColor: `color-mix(in srgb, ${colour} 12%, var(--surface))`,
  color: `color-mix(in srgb, ${colour} 65%, var(--ink))`,
});

const alignment = <T>({ centred, kind }: FieldColumn<T>, part: 'header' | 'cell') =>
  centred ? `centred-${part}` : kind ? `ag-right-aligned-${part}` : '';

function looks<T>({ cellColours, picture }: FieldColumn<T>, row?: T) {
  const { background = '', ink = '' } = (row && cellColours?.(row)) ?? {};
  return { backgroundColor: background, color: ink, backgroundImage: row && picture ? `url("${picture(row)}")` : '' };
}

function buttonColumn<T>(column: ButtonColumn<T>): ColDef<T> {
  const classes = ['cell-button', column.removes && 'removes', isChange(column) && 'changes'];
  return {
    ...buttons(column.button, classes.filter(Boolean).join(' '), column.press),
    headerName: column.title ?? '',
    width: buttonWidth(column),
  };
}

const buttonWidth = <T>({ button, title = '' }: ButtonColumn<T>) =>
  Math.max(widthOf([button], '500 12px') + 18, widthOf([title], headingFont)) + 10;

/** Beside the text of a cell or heading. */
const margins = 26;

/** Font of totals and of the column that identifies the rows. */
const bold = '600 13px';
const headingFont = '600 12px';

const ruler = document.createElement('canvas').getContext('2d');
const measure = (text: string) => ruler!.measureText(text).width;

/** What the widest of some texts takes. */
function widthOf(texts: readonly string[], font = '13px') {
  const { fontFamily } = getComputedStyle(document.body);
  ruler!.font = `13px ${fontFamily}`;
  const larger = phoneLayout.matches ? drawnWidth() / measure(sample) : 1;
  ruler!.font = `${font} ${fontFamily}`;
  return Math.ceil(larger * Math.max(0, ...texts.map(measure)));
}

const sample = '0123456789'.repeat(4);

/** Phones draw texts larger than told, as people have set it. */
function drawnWidth() {
  const text = document.createElement('span');
  text.textContent = sample;
  text.style.cssText = 'position: absolute; visibility: hidden; font-size: 13px';
  document.body.append(text);
  const width = text.getBoundingClientRect().width;
  text.remove();
  return width;
}

const menuColumn = <T>(open: (row: T) => void): ColDef<T> => ({
  ...buttons('⋯', 'cell-button menu', open, 'More'),
  headerName: '',
  width: 44,
});

const buttons = <T>(text: string, className: string, press: (row: T) => void, label = text): ColDef<T> => ({
  sortable: false,
  filter: false,
  resizable: false,
  pinned: 'right',
  headerClass: 'button-header',
  cellClass: 'button-cell',
  cellRenderer: ({ data, node }: ICellRendererParams<T>) => {
    if (!data || node.rowPinned) return '';
    const button = document.createElement('button');
    button.type = 'button';
    button.tabIndex = -1;
    button.className = className;
    button.textContent = text;
    button.ariaLabel = label;
    button.addEventListener('click', () => press(data));
    return button;
  },
});

/** What a heading takes whole. */
function headingWidth<T>(column: FieldColumn<T>, hasFilterButton: boolean) {
  const heading = headingOf(column);
  const lines = column.wrapTitle ? heading.split(' ') : [heading];
  return widthOf(lines, headingFont) + margins + (hasFilterButton ? 24 : 0);
}

const leastWidth = <T>(column: FieldColumn<T>, texts = 0, hasFilterButton = false) =>
  Math.max(column.width ?? (texts > ample ? enough : texts), headingWidth(column, hasFilterButton));

/**
 * The columns share the room in proportion to what they show, so none is cut where there is enough for all. A whole story
 * counts no more than three long names, and leaves them some room.
 */
function size<T>(column: FieldColumn<T>, texts = 0, hasFilterButton: boolean) {
  const minWidth = leastWidth(column, texts, hasFilterButton);
  return { minWidth, flex: column.fillsSpace ? 1e6 : Math.max(minWidth, Math.min(texts, 3 * ample)) };
}

/** Numbers that name things are texts, and still sort as people expect: 9 before 10. */
const collator = new Intl.Collator(undefined, { numeric: true });

/** IMEIs and the like come by the thousand, all of one length, and need no such care. */
const compare = (a: string, b: string) =>
  a.length === b.length && /^\d+$/.test(a) && /^\d+$/.test(b) ? Number(a > b) - Number(a < b) : collator.compare(a, b);

const inOrder = (a: string | number, b: string | number) => Number(a > b) - Number(a < b);
