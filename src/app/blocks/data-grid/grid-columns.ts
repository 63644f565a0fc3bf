import type { ColDef, ColGroupDef, ICellRendererParams, ITextFilterParams } from 'ag-grid-community';
import { toIsoDate } from '@app/services/dates';
import { parseNumber } from '@app/services/numbers';
import { phoneLayout } from '@app/services/phone/device';
import { createPartsElement } from './cell-parts';
import {
  ButtonColumn,
  getCellText,
  Column,
  EmptyCells,
  FieldColumn,
  groupColumns,
  getHeading,
  isButtonColumn,
  changesData,
  isDateColumn,
  isEmptyCell,
  isFieldColumn,
  isNumericColumn,
  findRowHeaderColumn,
  createSortValueGetter,
  toSearchableText,
} from './column';

/** Width of the widest text in each column, in pixels. Includes the cell padding. */
export type TextWidths<T> = Map<FieldColumn<T>, number>;

interface GridColumnOptions<T> {
  columns: readonly Column<T>[];
  emptyCells: EmptyCells;
  textWidths: TextWidths<T>;
  /** Whether each column header has a filter button. */
  hasFilterButtons: boolean;
  /** Whether a row's buttons are collapsed into a menu. */
  hasMenu: boolean;
  onMenuClick: (row: T, buttons: readonly ButtonColumn<T>[]) => void;
}

/**
 * Column widths in pixels. `longTextWidth` fits the longest number and most names. Columns with longer text can shrink
 * to `minWidthOfLongTexts`.
 */
const longTextWidth = 211;
const minWidthOfLongTexts = 140;

/** Converts a list's columns to column definitions for the grid library. */
export function buildColumnDefinitions<T>({
  columns,
  emptyCells,
  textWidths,
  hasFilterButtons,
  hasMenu,
  onMenuClick,
}: GridColumnOptions<T>) {
  const buttonColumns = columns.filter(isButtonColumn);
  const rowHeader = findRowHeaderColumn(columns);
  const toDefinition = (column: FieldColumn<T>): ColDef<T> => {
    const isRowHeader = column === rowHeader;
    const definition = buildFieldColumn(column, emptyCells, isRowHeader);
    const textWidth = textWidths.get(column);
    const { minWidth, flex } = getColumnSize(column, textWidth, hasFilterButtons);
    // On phones, the column that identifies the rows stays visible while the others scroll.
    const isPinned = isRowHeader && phoneLayout.matches && columns.length > 2;
    // `null` unpins a column that was pinned before the phone was rotated.
    if (!isPinned) return { ...definition, pinned: null, minWidth, flex };
    const width = Math.min(Math.max(minWidth, textWidth ?? 0), longTextWidth);
    return { ...definition, pinned: 'left', width, minWidth: width };
  };
  const columnGroups = groupColumns(columns.filter(isFieldColumn));
  const definitions = columnGroups.map(({ title, columns: groupedColumns }): ColDef<T> | ColGroupDef<T> => {
    const isSingleColumn = !title;
    if (isSingleColumn) return toDefinition(groupedColumns[0]);
    return {
      headerName: title,
      headerClass: groupedColumns.every(({ centred }) => centred) ? 'centred-header' : '',
      children: groupedColumns.map(toDefinition),
    };
  });
  if (hasMenu) definitions.push(buildMenuColumn(row => onMenuClick(row, buttonColumns)));
  else definitions.push(...buttonColumns.map(buildButtonColumn));
  return definitions;
}

/**
 * Whether to collapse a row's buttons into a menu. Phones always do. Larger screens do if two or more buttons would
 * take up over a third of the width, or if three or more would push other columns out of view.
 */
export function needsRowMenu<T>(columns: readonly Column<T>[], textWidths: TextWidths<T>, availableWidth: number) {
  const buttonColumns = columns.filter(isButtonColumn);
  if (phoneLayout.matches) return buttonColumns.length > 0;
  if (buttonColumns.length < 2) return false;
  const buttonsWidth = sum(buttonColumns.map(measureButtonColumn));
  const takeTooMuchWidth = buttonsWidth > availableWidth / 3;
  if (takeTooMuchWidth) return true;
  if (buttonColumns.length < 3) return false;
  const fieldsWidth = sum(
    columns.filter(isFieldColumn).map(column => getMinColumnWidth(column, textWidths.get(column))),
  );
  return buttonsWidth + fieldsWidth > availableWidth;
}

const sum = (widths: readonly number[]) => widths.reduce((total, width) => total + width, 0);

/** Measures how wide the text in each column is, including the cell padding. */
export function measureTexts<T>(
  columns: readonly Column<T>[],
  emptyCells: EmptyCells,
  rows: readonly T[],
  totals?: T,
): TextWidths<T> {
  const rowHeader = findRowHeaderColumn(columns);
  return new Map(
    columns.filter(isFieldColumn).map(column => {
      const cellTexts = rows.map(row => getCellText(column, row, emptyCells));
      // Measure only the ten longest texts, because measuring is slow.
      const longestTexts = cellTexts.sort((a, b) => b.length - a.length).slice(0, 10);
      // Always leave room for a date, because the measured rows may have none.
      const sampleTexts = isDateColumn(column) ? [toIsoDate()] : [];
      const font = column === rowHeader ? boldFont : undefined;
      const cellsWidth = measureWidestText([...sampleTexts, ...longestTexts], font);
      const totalWidth = measureWidestText([getTotalText(column, emptyCells, totals)], boldFont);
      return [column, Math.max(cellsWidth, totalWidth) + cellPadding] as const;
    }),
  );
}

/** Returns a cell's text in the totals row. Cells of columns without a total are blank. */
const getTotalText = <T>(column: FieldColumn<T>, emptyCells: EmptyCells, totals?: T) =>
  totals ? getCellText({ ...column, emptyText: '' }, totals, emptyCells) : '';

function buildFieldColumn<T>(column: FieldColumn<T>, emptyCells: EmptyCells, isRowHeader: boolean): ColDef<T> {
  const getText = (row?: T) => (row ? getCellText(column, row, emptyCells) : '');
  const getSortValue = createSortValueGetter(column);
  const compareRows = getSortValue && ((a: T, b: T) => compareValues(getSortValue(a), getSortValue(b)));
  const hasOwnStyle = !!column.cellColours || !!column.picture;
  return {
    colId: column.field,
    headerName: getHeading(column),
    headerTooltip: getHeading(column),
    wrapHeaderText: column.wrapTitle,
    autoHeaderHeight: column.wrapTitle,
    // Use the displayed text as the cell value, so that filters match what the user sees. Columns without a sort value
    // are also sorted by it.
    valueGetter: ({ data, node }) => (node?.rowPinned ? getTotalText(column, emptyCells, data) : getText(data)),
    comparator: compareRows ? (_a, _b, { data: a }, { data: b }) => compareRows(a!, b!) : compareTexts,
    tooltipValueGetter: ({ data }) => getText(data),
    filterParams: isNumericColumn(column) ? numberFilterParams : textFilterParams,
    suppressFloatingFilterButton: true,
    wrapText: column.multiline || !!column.picture,
    autoHeight: column.multiline || !!column.parts,
    headerClass: getAlignmentClass(column, 'header'),
    headerStyle: column.colour ? buildHeadingStyle(column.colour) : undefined,
    cellClass: [column.picture ? 'with-picture' : getAlignmentClass(column, 'cell'), isRowHeader ? 'naming-cell' : ''],
    cellClassRules: { 'empty-cell': ({ data }) => !!data && isEmptyCell(column, data, emptyCells) },
    cellRenderer: column.parts && (({ data }: { data?: T }) => (data ? createPartsElement(column.parts!(data)) : '')),
    ...(hasOwnStyle && {
      cellStyle: ({ data }) => buildCellStyle(column, data),
      // Redraw the cell even if its text hasn't changed, because its colour or picture may have.
      equals: () => false,
    }),
    onCellClicked: column.onClick && (({ data }) => data && column.onClick!(data)),
  };
}

const areNumbersEqual = (a: string, b: string) => a === b || parseNumber(a) === parseNumber(b);

/** Comparisons for filtering numeric columns. `equals` compares by value, so "1500" matches "1,500.00". */
const numberComparisons: Record<string, (text: string, filterText: string) => boolean> = {
  contains: (text, filterText) => text.includes(filterText),
  notContains: (text, filterText) => !text.includes(filterText),
  equals: areNumbersEqual,
  notEqual: (text, filterText) => !areNumbersEqual(text, filterText),
  startsWith: (text, filterText) => text.startsWith(filterText),
  endsWith: (text, filterText) => text.endsWith(filterText),
};

/**
 * Debounce delay for column filters, in milliseconds. Filtering 20,000 rows takes about as long. The grid's own default
 * is half a second.
 */
const filterDelay = 100;

const textFilterParams: ITextFilterParams = {
  debounceMs: filterDelay,
  // Some servers send numbers instead of strings, and columns with a `text` function may pass them on.
  textFormatter: text => toSearchableText({}, String(text)),
};
const numberFilterParams: ITextFilterParams = {
  debounceMs: filterDelay,
  textFormatter: text => toSearchableText({ kind: 'number' }, text),
  textMatcher: ({ filterOption, value, filterText }) =>
    numberComparisons[filterOption!](value as string, filterText ?? ''),
};

const buildHeadingStyle = (colour: string) => ({
  backgroundColor: `color-mix(in srgb, ${colour} 12%, var(--surface))`,
  color: `color-mix(in srgb, ${colour} 65%, var(--ink))`,
});

function getAlignmentClass<T>({ centred, kind }: FieldColumn<T>, part: 'header' | 'cell') {
  if (centred) return `centred-${part}`;
  return kind ? `ag-right-aligned-${part}` : '';
}

function buildCellStyle<T>({ cellColours, picture }: FieldColumn<T>, row?: T) {
  const { background = '', ink = '' } = (row && cellColours?.(row)) ?? {};
  const backgroundImage = row && picture ? `url("${picture(row)}")` : '';
  return { backgroundColor: background, color: ink, backgroundImage };
}

function buildButtonColumn<T>(column: ButtonColumn<T>): ColDef<T> {
  const classNames = ['cell-button', column.isDestructive && 'destructive', changesData(column) && 'changes'];
  return {
    ...buildColumnOfButtons({
      text: column.button,
      className: classNames.filter(Boolean).join(' '),
      onClick: column.onClick,
    }),
    headerName: column.title ?? '',
    width: measureButtonColumn(column),
  };
}

function measureButtonColumn<T>({ button, title = '' }: ButtonColumn<T>) {
  const buttonPadding = 18;
  const columnPadding = 10;
  const buttonWidth = measureWidestText([button], buttonFont) + buttonPadding;
  return Math.max(buttonWidth, measureWidestText([title], headingFont)) + columnPadding;
}

/** Room for the padding on both sides of cells and headings, in pixels. */
const cellPadding = 26;

/** Used for totals and for the column that identifies the rows. */
const boldFont = '600 13px';
const headingFont = '600 12px';
const buttonFont = '500 12px';

const canvas = document.createElement('canvas').getContext('2d');
const measureOnCanvas = (text: string) => canvas!.measureText(text).width;

/**
 * Returns the width of the widest text. Phones may enlarge text, but a canvas ignores that, so we scale the result by
 * how much a sample grows when it's rendered on the page.
 */
function measureWidestText(texts: readonly string[], font = '13px') {
  const { fontFamily } = getComputedStyle(document.body);
  canvas!.font = `13px ${fontFamily}`;
  const enlargement = phoneLayout.matches ? measureRenderedSample() / measureOnCanvas(sampleText) : 1;
  canvas!.font = `${font} ${fontFamily}`;
  return Math.ceil(enlargement * Math.max(0, ...texts.map(measureOnCanvas)));
}

const sampleText = '0123456789'.repeat(4);

/** Renders a sample on the page to measure it at the text size that the user has set on the phone. */
function measureRenderedSample() {
  const element = document.createElement('span');
  element.textContent = sampleText;
  element.style.cssText = 'position: absolute; visibility: hidden; font-size: 13px';
  document.body.append(element);
  const { width } = element.getBoundingClientRect();
  element.remove();
  return width;
}

const buildMenuColumn = <T>(onClick: (row: T) => void): ColDef<T> => ({
  ...buildColumnOfButtons({ text: '⋯', className: 'cell-button menu', onClick, ariaLabel: 'More' }),
  headerName: '',
  width: 44,
});

interface CellButton<T> {
  text: string;
  className: string;
  onClick: (row: T) => void;
  /** What screen readers announce. Defaults to `text`. */
  ariaLabel?: string;
}

const buildColumnOfButtons = <T>({ text, className, onClick, ariaLabel = text }: CellButton<T>): ColDef<T> => ({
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
    button.ariaLabel = ariaLabel;
    button.addEventListener('click', () => onClick(data));
    return button;
  },
});

function measureHeading<T>(column: FieldColumn<T>, hasFilterButton: boolean) {
  const heading = getHeading(column);
  const lines = column.wrapTitle ? heading.split(' ') : [heading];
  const filterButtonWidth = hasFilterButton ? 24 : 0;
  return measureWidestText(lines, headingFont) + cellPadding + filterButtonWidth;
}

function getMinColumnWidth<T>(column: FieldColumn<T>, textWidth = 0, hasFilterButton = false) {
  const minTextWidth = textWidth > longTextWidth ? minWidthOfLongTexts : textWidth;
  return Math.max(column.width ?? minTextWidth, measureHeading(column, hasFilterButton));
}

/**
 * Columns share the available width in proportion to their text, so that nothing is truncated if there's enough room
 * for all of it. Very long text counts as at most three times `longTextWidth`, to leave room for the other columns.
 */
function getColumnSize<T>(column: FieldColumn<T>, textWidth = 0, hasFilterButton: boolean) {
  const minWidth = getMinColumnWidth(column, textWidth, hasFilterButton);
  // The grid distributes width in proportion to `flex`, so a huge value leaves the other columns with just their
  // minimum width.
  const flexToFillSpace = 1e6;
  const flex = column.fillsSpace ? flexToFillSpace : Math.max(minWidth, Math.min(textWidth, 3 * longTextWidth));
  return { minWidth, flex };
}

/** Sorts numbers inside text by value, so "Bus 9" comes before "Bus 10". */
const collator = new Intl.Collator(undefined, { numeric: true });

/**
 * The collator is slow for thousands of rows, so numbers of equal length, such as IMEIs, are compared as plain strings.
 */
function compareTexts(a: string, b: string) {
  const areSimpleNumbers = a.length === b.length && /^\d+$/.test(a) && /^\d+$/.test(b);
  return areSimpleNumbers ? compareValues(a, b) : collator.compare(a, b);
}

const compareValues = (a: string | number, b: string | number) => Number(a > b) - Number(a < b);
