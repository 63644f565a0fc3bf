import {
  CellStyleModule,
  ClientSideRowModelApiModule,
  ClientSideRowModelModule,
  ColumnApiModule,
  ColDef,
  ColGroupDef,
  createGrid,
  ExternalFilterModule,
  GridApi,
  IRowNode,
  LocaleModule,
  ModuleRegistry,
  PaginationModule,
  PinnedRowModule,
  RenderApiModule,
  RowApiModule,
  RowAutoHeightModule,
  RowSelectionModule,
  RowStyleModule,
  ScrollApiModule,
  TextFilterModule,
  themeQuartz,
  TooltipModule,
} from 'ag-grid-community';
import { phoneLayout } from '@app/services/phone/device';
import { drawParts } from './cell-parts';
import {
  ButtonColumn,
  cellText,
  Column,
  EmptyCells,
  FieldColumn,
  isButton,
  isField,
  namingColumn,
  orderOf,
} from './column';

ModuleRegistry.registerModules([
  CellStyleModule,
  ClientSideRowModelApiModule,
  ClientSideRowModelModule,
  ColumnApiModule,
  ExternalFilterModule,
  LocaleModule,
  PaginationModule,
  PinnedRowModule,
  RenderApiModule,
  RowApiModule,
  RowAutoHeightModule,
  RowSelectionModule,
  RowStyleModule,
  ScrollApiModule,
  TextFilterModule,
  TooltipModule,
]);

const rowHeight = 36;

const theme = themeQuartz.withParams({
  accentColor: 'var(--accent)',
  backgroundColor: 'var(--surface)',
  borderColor: 'var(--line)',
  cellHorizontalPadding: 12,
  fontFamily: 'inherit',
  fontSize: 13,
  foregroundColor: 'var(--ink)',
  headerBackgroundColor: 'var(--ground)',
  headerFontWeight: 600,
  headerHeight: 36,
  rowHeight,
  rowHoverColor: 'color-mix(in srgb, var(--ink) 4%, transparent)',
  selectedRowBackgroundColor: 'transparent',
  wrapperBorderRadius: 0,
});

/** Numbers that name things are texts, and still sort as people expect: 9 before 10. */
const collator = new Intl.Collator(undefined, { numeric: true });

/** IMEIs and the like come by the thousand, all of one length, and need no such care. */
const compare = (a: string, b: string) =>
  a.length === b.length && /^\d+$/.test(a) && /^\d+$/.test(b) ? Number(a > b) - Number(a < b) : collator.compare(a, b);

const inOrder = (a: string | number, b: string | number) => Number(a > b) - Number(a < b);

/** Lists up to this length are looked over without a filter. */
const handful = 10;

interface Drawing<T> {
  columns: readonly Column<T>[];
  empty: EmptyCells;
  /** The least width of the columns whose texts must be read whole. */
  whole: Map<FieldColumn<T>, number>;
  onMenu: GridSettings<T>['onMenu'];
}

function columnDefinitions<T>({ columns, empty, whole, onMenu }: Drawing<T>) {
  const definitions: (ColDef<T> | ColGroupDef<T>)[] = [];
  const buttons = columns.filter(isButton);
  const naming = namingColumn(columns);
  for (const column of columns) {
    if (!isField(column)) continue;
    const child = fieldColumn(column, empty, whole.get(column));
    if (column === naming && phoneLayout.matches && columns.length > 2)
      Object.assign(child, { pinned: 'left', flex: undefined, width: child.minWidth });
    const last = definitions.at(-1);
    if (!column.group) definitions.push(child);
    else if (last && 'children' in last && last.headerName === column.group) last.children.push(child);
    else definitions.push({ headerName: column.group, children: [child] });
  }
  // Phones have room for one column of buttons.
  if (phoneLayout.matches && buttons.length > 1) definitions.push(menuColumn(row => onMenu(row, buttons)));
  else definitions.push(...buttons.map(buttonColumn));
  return definitions;
}

/**
 * Numbers that name things, as well as amounts, dates and durations, say nothing without their last digits. A few
 * hundred rows tell how long they are.
 */
function wholeWidths<T>(columns: readonly Column<T>[], rows: readonly T[], empty: EmptyCells) {
  const step = Math.ceil(rows.length / 300) || 1;
  const sample = rows.filter((_, i) => i % step === 0);
  return new Map(
    columns.filter(isField).map(column => {
      const texts = sample
        .map(row => cellText(column, row, empty))
        .filter(text => column.kind || /^[\d:]+$/.test(text));
      return [column, 28 + 7.6 * Math.min(24, Math.max(0, ...texts.map(({ length }) => length)))] as const;
    }),
  );
}

function fieldColumn<T>(column: FieldColumn<T>, empty: EmptyCells, whole = 0): ColDef<T> {
  const order = orderOf(column);
  const text = (row?: T) => (row ? cellText(column, row, empty) : '');
  return {
    colId: column.field,
    headerName: column.title,
    headerTooltip: column.title,
    // The cell, its filter, its order and its tooltip all go by the text that people see.
    valueGetter: ({ data }) => text(data),
    comparator: order ? (_a, _b, { data: a }, { data: b }) => inOrder(order(a!), order(b!)) : compare,
    tooltipValueGetter: ({ data }) => text(data),
    suppressFloatingFilterButton: true,
    wrapText: column.lines || !!column.picture,
    autoHeight: column.lines || !!column.parts,
    headerClass: alignment(column, 'header'),
    headerStyle: column.colour ? inColour(column.colour) : undefined,
    cellClass: column.picture ? 'with-picture' : alignment(column, 'cell'),
    cellRenderer: column.parts && (({ data }: { data?: T }) => (data ? drawParts(column.parts!(data)) : '')),
    ...((column.colours || column.picture) && {
      cellStyle: ({ data }) => looks(column, data),
      // The looks may change while the text stays.
      equals: () => false,
    }),
    onCellClicked: column.press && (({ data }) => data && column.press!(data)),
    ...size(column, whole),
  };
}

const inColour = (colour: string) => ({
  backgroundColor: `color-mix(in srgb, ${colour} 12%, var(--surface))`,
  color: `color-mix(in srgb, ${colour} 65%, var(--ink))`,
});

const alignment = <T>({ centred, kind }: FieldColumn<T>, part: 'header' | 'cell') =>
  centred ? `centred-${part}` : kind ? `ag-right-aligned-${part}` : '';

function looks<T>({ colours, picture }: FieldColumn<T>, row?: T) {
  const { background = '', ink = '' } = (row && colours?.(row)) ?? {};
  return { backgroundColor: background, color: ink, backgroundImage: row && picture ? `url("${picture(row)}")` : '' };
}

function buttonColumn<T>(column: ButtonColumn<T>): ColDef<T> {
  return {
    ...buttons(column.button, column.removes ? 'cell-button removes' : 'cell-button', column.press),
    headerName: column.title ?? '',
    width: column.width ?? 50 + 7.5 * column.button.length,
  };
}

const menuColumn = <T>(open: (row: T) => void): ColDef<T> => ({
  ...buttons('⋯', 'cell-button menu', open, 'More'),
  headerName: '',
  width: 56,
});

const buttons = <T>(text: string, className: string, press: (row: T) => void, label = text): ColDef<T> => ({
  sortable: false,
  filter: false,
  resizable: false,
  pinned: 'right',
  cellRenderer: ({ data }: { data?: T }) => {
    if (!data) return '';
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

/** What a heading takes whole, on phones with the button of its filter. */
const headingWidth = (title: string) => 7.8 * title.length + (phoneLayout.matches ? 52 : 28);

/** Columns without a width take the room that is left; where all have one, they share it in proportion. */
const size = <T>({ width, grows, kind, title }: FieldColumn<T>, whole: number) => {
  const wanted = width ?? (kind ? 88 : undefined);
  return { flex: (!grows && wanted) || 1e6, minWidth: Math.max(wanted ?? 140, headingWidth(title), whole) };
};

/** Where a column's filter is: beneath its heading, behind a button in it, or nowhere. */
export type Filters = 'row' | 'menu' | 'none';

/** Where a user is in a list. The grid keeps it up to date, and begins there. */
export interface GridPlace {
  /** How far it is scrolled, in pixels. */
  top?: number;
  heading?: { colId: string; sort?: 'asc' | 'desc' | null }[];
}

export interface GridSettings<T> {
  columns: readonly Column<T>[];
  empty: EmptyCells;
  rows: readonly T[];
  live?: keyof T;
  ticks: 'none' | 'one' | 'many';
  pageSizes: number[];
  filters: Filters;
  /** Said in place of rows. */
  none: () => string;
  order: unknown;
  place: GridPlace;
  refuse?: (row: T) => string | undefined;
  onRefused: (reason: string) => void;
  onCurrent: (row?: T) => void;
  /** On phones the buttons of a row come as a menu. */
  onMenu: (row: T, buttons: readonly ButtonColumn<T>[]) => void;
  onTicked: (rows: T[]) => void;
}

const tickColumn = 'ag-Grid-SelectionColumn';

/** The Enter key does what a click does, and presses the button of a cell that has one. */
function pressCell({ key, target }: KeyboardEvent) {
  const cell = target as HTMLElement;
  if (key === 'Enter' && cell.matches('.ag-cell')) (cell.querySelector('button') ?? cell).click();
}

/** The grid library behind the data grid. It is loaded with the first grid. */
export class GridEngine<T extends object> {
  private readonly grid: GridApi<T>;
  private columns: readonly Column<T>[];
  private empty: EmptyCells;
  private rows: readonly T[];
  private whole: Drawing<T>['whole'];
  private ticked: T[] = [];
  /** Where the keyboard last was. */
  private left?: { rowIndex: number; column: string };
  /** The library's name for the current row. */
  private current?: string;
  private found?: Set<T>;
  private order: unknown;

  constructor(
    private readonly element: HTMLElement,
    private readonly settings: GridSettings<T>,
  ) {
    const { columns, empty, rows, live, ticks, pageSizes, none, order, place } = settings;
    this.columns = columns;
    this.empty = empty;
    this.rows = rows;
    this.order = order;
    this.whole = this.measured();
    const { top } = place;
    const choice = {
      enableClickSelection: false,
      // Nobody ticks what he does not see.
      selectAll: 'filtered' as const,
      isRowSelectable: ({ data }: IRowNode<T>) => !data || !settings.refuse?.(data),
    };
    this.grid = createGrid<T>(element, {
      theme,
      // All at once: each later change would lay out the grid anew.
      columnDefs: this.definitions(),
      rowData: [...rows],
      getRowId: live && (({ data }) => String(data[live])),
      deltaSort: !!live,
      defaultColDef: this.columnLook(),
      rowSelection:
        ticks === 'none'
          ? undefined
          : ticks === 'one'
            ? { mode: 'singleRow', ...choice }
            : { mode: 'multiRow', headerCheckbox: !settings.refuse, ...choice },
      selectionColumnDef: { pinned: phoneLayout.matches ? 'left' : null },
      isExternalFilterPresent: () => !!this.found,
      doesExternalFilterPass: ({ data }) => !!data && this.found!.has(data),
      pagination: this.hasPages(),
      paginationPageSize: pageSizes[0],
      paginationPageSizeSelector: pageSizes,
      localeText: {
        // Read whenever the grid turns out empty: it may list something else by then.
        get noRowsToShow() {
          return none();
        },
        noMatchingRows: 'No row matches',
      },
      enableCellTextSelection: true,
      // Costs too much where rows come and go all the time.
      ensureDomOrder: !live,
      tooltipShowDelay: 600,
      tooltipShowMode: 'whenTruncated',
      animateRows: false,
      // The arrows lead through the grid, and the next Tab out of it.
      tabToNextCell: () => false,
      tabToNextHeader: () => false,
      // Whoever comes back from the pager finds the cell that he left.
      onCellFocused: ({ rowIndex, column }) => {
        if (rowIndex !== null && column && typeof column === 'object')
          this.left = { rowIndex, column: column.getColId() };
      },
      tabToNextGridContainer: ({ api, backwards, nextContainer }) => {
        if (!backwards || nextContainer !== 'gridBody') return undefined;
        const column = api.getColumn(this.left?.column ?? '') ?? api.getAllDisplayedColumns()[0];
        const rowIndex = Math.min(
          this.left?.rowIndex ?? api.getFirstDisplayedRowIndex(),
          api.getLastDisplayedRowIndex(),
        );
        return { rowIndex, rowPinned: null, column };
      },
      onCellClicked: ({ column, data }) => {
        const reason = column.getColId() === tickColumn && data && settings.refuse?.(data);
        if (reason) settings.onRefused(reason);
      },
      rowClassRules: { 'current-row': ({ node }) => node.id === this.current },
      onRowClicked: ({ node }) => this.choose(node),
      onCellKeyDown: ({ event }) => pressCell(event as KeyboardEvent),
      onSelectionChanged: () => this.follow(),
      onSortChanged: ({ api }) => (place.heading = api.getColumnState().map(({ colId, sort }) => ({ colId, sort }))),
      onFirstDataRendered: ({ api }) => top && api.ensureIndexVisible(Math.round(top / rowHeight), 'top'),
      onBodyScroll: ({ top }) => (place.top = top),
    });
    if (place.heading) this.grid.applyColumnState({ state: place.heading });
  }

  /** New columns and their rows come together: a column never meets a row of another kind. */
  show(columns: readonly Column<T>[], empty: EmptyCells, rows: readonly T[]) {
    const hasNewColumns = columns !== this.columns || empty !== this.empty;
    if (hasNewColumns && rows !== this.rows) this.grid.setGridOption('rowData', []);
    if (hasNewColumns) {
      this.columns = columns;
      this.empty = empty;
    }
    const isMoved = rows !== this.rows && this.showRows(rows);
    if (hasNewColumns || isMoved) this.layOut(hasNewColumns);
    if (isMoved) this.grid.setGridOption('rowData', [...rows]);
  }

  /** An order chosen outside replaces one by a heading. */
  orderBy(order: unknown) {
    if (order === this.order) return;
    this.order = order;
    this.grid.applyColumnState({ defaultState: { sort: null } });
  }

  showOnly(rows?: readonly T[]) {
    if (!rows && !this.found) return;
    this.found = rows && new Set(rows);
    this.grid.onFilterChanged();
  }

  showTotals(totals?: T) {
    this.grid.setGridOption('pinnedBottomRowData', totals && [totals]);
  }

  showLoading(loading: boolean) {
    this.grid.setGridOption('loading', loading);
  }

  showCurrent(row?: T) {
    const id = row && this.idOf(row);
    if (id === this.current) return;
    this.mark(id);
    const node = id && this.grid.getRowNode(id);
    if (node) this.grid.ensureNodeVisible(node);
  }

  untick() {
    if (this.ticked.length) this.grid.deselectAll();
  }

  close() {
    this.grid.destroy();
  }

  /** Tells whether the grid needs all rows anew; of a list that never rests, changed rows take their places. */
  private showRows(rows: readonly T[]) {
    const { live } = this.settings;
    const before = this.rows;
    this.rows = rows;
    if (live && rows.length === before.length && rows.every((row, i) => row[live] === before[i][live])) {
      this.grid.applyTransaction({ update: rows.filter((row, i) => row !== before[i]) });
      return false;
    }
    this.ticked = [];
    if (!live) this.current = undefined;
    return true;
  }

  /** Longer numbers may need more room, and a longer list its filters and pages. */
  private layOut(hasNewColumns: boolean) {
    const before = this.whole;
    this.whole = this.measured();
    if (hasNewColumns || [...this.whole].some(([column, width]) => width > before.get(column)!))
      this.grid.setGridOption('columnDefs', this.definitions());
    if (this.hasPages() !== this.grid.getGridOption('pagination'))
      this.grid.setGridOption('pagination', this.hasPages());
    const look = this.columnLook();
    if (look.filter !== this.grid.getGridOption('defaultColDef')?.filter) {
      this.grid.setFilterModel(null);
      this.grid.setGridOption('defaultColDef', look);
    }
  }

  private definitions() {
    const { columns, empty, whole, settings } = this;
    return columnDefinitions({ columns, empty, whole, onMenu: settings.onMenu });
  }

  private measured() {
    return this.settings.live ? new Map<FieldColumn<T>, number>() : wholeWidths(this.columns, this.rows, this.empty);
  }

  private hasPages() {
    return this.rows.length > (this.settings.pageSizes.at(0) ?? Infinity);
  }

  private columnLook(): ColDef<T> {
    const filters = this.rows.length > handful ? this.settings.filters : 'none';
    return {
      filter: filters !== 'none' && 'agTextColumnFilter',
      floatingFilter: filters === 'row',
      suppressHeaderFilterButton: filters !== 'menu',
      resizable: true,
      suppressMovable: true,
      suppressHeaderMenuButton: true,
    };
  }

  private idOf(row: T) {
    const { live } = this.settings;
    if (live) return String(row[live]);
    let id: string | undefined;
    this.grid.forEachNode(node => (id = node.data === row ? node.id : id));
    return id;
  }

  private choose({ id, data }: IRowNode<T>) {
    this.mark(id);
    if (data) this.settings.onCurrent(data);
  }

  /** Drawing the rows anew would take the focus from their cells. */
  private mark(id?: string) {
    this.current = id;
    for (const row of this.element.querySelectorAll('.ag-row'))
      row.classList.toggle('current-row', row.getAttribute('row-id') === id);
  }

  /**
   * Keeps the ticked rows in the order in which they were ticked. The row ticked last is the current one, so that no
   * action takes another row than the one that looks chosen.
   */
  private follow() {
    const selected = new Set(this.grid.getSelectedRows());
    const kept = this.ticked.filter(row => selected.delete(row));
    const [first, ...others] = selected;
    const isUnticked = kept.length < this.ticked.length;
    this.ticked = [...kept, ...selected];
    this.settings.onTicked(this.ticked);
    if ((first && !others.length) || isUnticked) {
      const current = this.ticked.at(-1);
      this.mark(current && this.idOf(current));
      this.settings.onCurrent(current);
    }
  }
}
