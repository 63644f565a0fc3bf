import {
  CellStyleModule,
  ClientSideRowModelApiModule,
  ClientSideRowModelModule,
  ColDef,
  ColGroupDef,
  createGrid,
  ExternalFilterModule,
  GridApi,
  IRowNode,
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
import { ButtonColumn, cellText, Column, EmptyCells, FieldColumn, isField } from './column';

ModuleRegistry.registerModules([
  CellStyleModule,
  ClientSideRowModelApiModule,
  ClientSideRowModelModule,
  ExternalFilterModule,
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
  rowHeight: 36,
  wrapperBorderRadius: 0,
});

/** Numbers that name things are texts, and still sort as people expect: 9 before 10. */
const collator = new Intl.Collator(undefined, { numeric: true });

/** IMEIs and the like come by the thousand, all of one length, and need no such care. */
const compare = (a: string, b: string) =>
  a.length === b.length && /^\d+$/.test(a) && /^\d+$/.test(b) ? Number(a > b) - Number(a < b) : collator.compare(a, b);

const inOrder = (a: string | number, b: string | number) => Number(a > b) - Number(a < b);

function columnDefinitions<T>(columns: readonly Column<T>[], empty: EmptyCells) {
  const definitions: (ColDef<T> | ColGroupDef<T>)[] = [];
  for (const column of columns) {
    if (!isField(column)) definitions.push(buttonColumn(column));
    else if (!column.group) definitions.push(fieldColumn(column, empty));
    else {
      const last = definitions.at(-1);
      const child = fieldColumn(column, empty);
      if (last && 'children' in last && last.headerName === column.group) last.children.push(child);
      else definitions.push({ headerName: column.group, children: [child] });
    }
  }
  return definitions;
}

function fieldColumn<T>(column: FieldColumn<T>, empty: EmptyCells): ColDef<T> {
  const text = (row?: T) => (row ? cellText(column, row, empty) : '');
  return {
    colId: column.field,
    headerName: column.title,
    headerTooltip: column.title,
    // The cell, its filter, its order and its tooltip all go by the text that people see.
    valueGetter: ({ data }) => text(data),
    comparator: column.order
      ? (_a, _b, { data: a }, { data: b }) => inOrder(column.order!(a!), column.order!(b!))
      : compare,
    tooltipValueGetter: ({ data }) => text(data),
    filter: 'agTextColumnFilter',
    suppressFloatingFilterButton: true,
    wrapText: column.lines,
    autoHeight: column.lines,
    cellClass: column.picture && 'with-picture',
    ...((column.colours || column.picture) && {
      cellStyle: ({ data }) => looks(column, data),
      // The looks may change while the text stays.
      equals: () => false,
    }),
    onCellClicked: column.press && (({ data }) => data && column.press!(data)),
    ...size(column),
  };
}

function looks<T>({ colours, picture }: FieldColumn<T>, row?: T) {
  const { background = '', ink = '' } = (row && colours?.(row)) ?? {};
  return { backgroundColor: background, color: ink, backgroundImage: row && picture ? `url("${picture(row)}")` : '' };
}

function buttonColumn<T>(column: ButtonColumn<T>): ColDef<T> {
  return {
    headerName: column.title ?? '',
    sortable: false,
    // Buttons stay in sight, but not where they would cover half of the rows.
    pinned: phoneLayout.matches ? null : 'right',
    cellRenderer: ({ data }: { data?: T }) => {
      if (!data) return '';
      const button = document.createElement('button');
      button.type = 'button';
      button.className = 'cell-button';
      button.textContent = column.button;
      button.addEventListener('click', () => column.press(data));
      return button;
    },
    width: column.width ?? 64 + 8 * column.button.length,
  };
}

/** What a heading takes whole, on phones with the button of its filter. */
const headingWidth = (title: string) => 7 * title.length + (phoneLayout.matches ? 52 : 28);

/** Columns without a width take the room that is left; where all have one, they share it in proportion. */
const size = <T>({ width, title }: FieldColumn<T>) => ({
  flex: width ?? 1e6,
  minWidth: Math.max(width ?? 140, headingWidth(title)),
});

/** Where a column's filter is: beneath its heading, behind a button in it, or nowhere. */
export type Filters = 'row' | 'menu' | 'none';

export interface GridSettings<T> {
  columns: readonly Column<T>[];
  empty: EmptyCells;
  rows: readonly T[];
  live?: keyof T;
  ticks: 'none' | 'one' | 'many';
  pageSizes: number[];
  filters: Filters;
  refuse: (row: T) => string | undefined;
  onRefused: (reason: string) => void;
  onClicked: (row: T) => void;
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
  private ticked: T[] = [];
  /** The library's name for the current row. */
  private current?: string;
  private found?: Set<T>;

  constructor(
    element: HTMLElement,
    private readonly settings: GridSettings<T>,
  ) {
    const { columns, empty, rows, live, ticks, pageSizes, filters } = settings;
    this.columns = columns;
    this.empty = empty;
    this.rows = rows;
    const choice = {
      enableClickSelection: false,
      // Nobody ticks what he does not see.
      selectAll: 'filtered' as const,
      isRowSelectable: ({ data }: IRowNode<T>) => !data || !settings.refuse(data),
    };
    this.grid = createGrid<T>(element, {
      theme,
      // All at once: each later change would lay out the grid anew.
      columnDefs: columnDefinitions(columns, empty),
      rowData: [...rows],
      getRowId: live && (({ data }) => String(data[live])),
      deltaSort: !!live,
      defaultColDef: {
        suppressHeaderFilterButton: filters !== 'menu',
        resizable: true,
        suppressMovable: true,
        suppressHeaderMenuButton: true,
        floatingFilter: filters === 'row',
      },
      rowSelection: ticks === 'none' ? undefined : { mode: ticks === 'one' ? 'singleRow' : 'multiRow', ...choice },
      isExternalFilterPresent: () => !!this.found,
      doesExternalFilterPass: ({ data }) => !!data && this.found!.has(data),
      pagination: pageSizes.length > 0,
      paginationPageSize: pageSizes[0],
      paginationPageSizeSelector: pageSizes,
      enableCellTextSelection: true,
      // Costs too much where rows come and go all the time.
      ensureDomOrder: !live,
      tooltipShowDelay: 600,
      tooltipShowMode: 'whenTruncated',
      animateRows: false,
      onCellClicked: ({ column, data }) => {
        const reason = column.getColId() === tickColumn && data && settings.refuse(data);
        if (reason) settings.onRefused(reason);
      },
      rowClassRules: { 'current-row': ({ node }) => node.id === this.current },
      onRowClicked: ({ node }) => this.choose(node),
      onCellKeyDown: ({ event }) => pressCell(event as KeyboardEvent),
      onSelectionChanged: () => this.follow(),
    });
  }

  showColumns(columns: readonly Column<T>[], empty: EmptyCells) {
    if (columns === this.columns && empty === this.empty) return;
    this.columns = columns;
    this.empty = empty;
    this.grid.setGridOption('columnDefs', columnDefinitions(columns, empty));
  }

  showRows(rows: readonly T[]) {
    const { live } = this.settings;
    const before = this.rows;
    if (rows === before) return;
    this.rows = rows;
    if (live && rows.length === before.length && rows.every((row, i) => row[live] === before[i][live]))
      return void this.grid.applyTransaction({ update: rows.filter((row, i) => row !== before[i]) });
    this.ticked = [];
    if (!live) this.current = undefined;
    this.grid.setGridOption('rowData', [...rows]);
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

  private idOf(row: T) {
    const { live } = this.settings;
    if (live) return String(row[live]);
    let id: string | undefined;
    this.grid.forEachNode(node => (id = node.data === row ? node.id : id));
    return id;
  }

  private choose({ id, data }: IRowNode<T>) {
    this.mark(id);
    if (data) this.settings.onClicked(data);
  }

  private mark(id?: string) {
    const changed = [this.current, id].map(row => (row === undefined ? row : this.grid.getRowNode(row)));
    this.current = id;
    this.grid.redrawRows({ rowNodes: changed.filter(node => node !== undefined) });
  }

  /** Keeps the ticked rows in the order in which they were ticked. */
  private follow() {
    const selected = new Set(this.grid.getSelectedRows());
    const kept = this.ticked.filter(row => selected.delete(row));
    this.ticked = [...kept, ...selected];
    this.settings.onTicked(this.ticked);
  }
}
