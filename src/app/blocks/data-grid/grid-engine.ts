import {
  CellStyleModule,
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
  TextFilterModule,
  themeQuartz,
  TooltipModule,
} from 'ag-grid-community';
import { ButtonColumn, cellText, Column, EmptyCells, FieldColumn, isField } from './column';

ModuleRegistry.registerModules([
  CellStyleModule,
  ClientSideRowModelModule,
  ExternalFilterModule,
  PaginationModule,
  PinnedRowModule,
  RenderApiModule,
  RowApiModule,
  RowAutoHeightModule,
  RowSelectionModule,
  RowStyleModule,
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
    comparator: compare,
    tooltipValueGetter: ({ data }) => text(data),
    filter: 'agTextColumnFilter',
    suppressFloatingFilterButton: true,
    wrapText: column.lines,
    autoHeight: column.lines,
    cellStyle:
      column.colours &&
      (({ data }) => {
        const colours = data && column.colours!(data);
        return { backgroundColor: colours?.background ?? '', color: colours?.ink ?? '' };
      }),
    ...size(column.width),
  };
}

function buttonColumn<T>(column: ButtonColumn<T>): ColDef<T> {
  return {
    headerName: column.title ?? '',
    sortable: false,
    cellRenderer: ({ data }: { data?: T }) => {
      if (!data) return '';
      const button = document.createElement('button');
      button.type = 'button';
      button.className = 'cell-button';
      button.textContent = column.button;
      button.addEventListener('click', () => column.press(data));
      return button;
    },
    ...size(column.width ?? 64 + 8 * column.button.length),
  };
}

/** A column without a width takes its share of the room that is left. */
const size = (width?: number) => (width ? { width } : { flex: 1, minWidth: 140 });

export interface GridSettings<T> {
  ticks: 'none' | 'one' | 'many';
  pageSizes: number[];
  /** The filter row is for wide screens. */
  filters: boolean;
  refuse: (row: T) => string | undefined;
  onRefused: (reason: string) => void;
  onClicked: (row: T) => void;
  onTicked: (rows: T[]) => void;
}

const tickColumn = 'ag-Grid-SelectionColumn';

/** The grid library behind the data grid. It is loaded with the first grid. */
export class GridEngine<T extends object> {
  private readonly grid: GridApi<T>;
  private ticked: T[] = [];
  private current?: IRowNode<T>;
  private found?: Set<T>;

  constructor(
    element: HTMLElement,
    private readonly settings: GridSettings<T>,
  ) {
    const { ticks, pageSizes, filters } = settings;
    const choice = {
      enableClickSelection: false,
      // Nobody ticks what he does not see.
      selectAll: 'filtered' as const,
      isRowSelectable: ({ data }: IRowNode<T>) => !data || !settings.refuse(data),
    };
    this.grid = createGrid<T>(element, {
      theme,
      defaultColDef: {
        suppressHeaderFilterButton: filters,
        resizable: true,
        suppressMovable: true,
        suppressHeaderMenuButton: true,
        floatingFilter: filters,
      },
      rowSelection: ticks === 'none' ? undefined : { mode: ticks === 'one' ? 'singleRow' : 'multiRow', ...choice },
      isExternalFilterPresent: () => !!this.found,
      doesExternalFilterPass: ({ data }) => !!data && this.found!.has(data),
      pagination: pageSizes.length > 0,
      paginationPageSize: pageSizes[0],
      paginationPageSizeSelector: pageSizes,
      enableCellTextSelection: true,
      ensureDomOrder: true,
      tooltipShowDelay: 600,
      tooltipShowMode: 'whenTruncated',
      animateRows: false,
      onCellClicked: ({ column, data }) => {
        const reason = column.getColId() === tickColumn && data && settings.refuse(data);
        if (reason) settings.onRefused(reason);
      },
      rowClassRules: { 'current-row': ({ node }) => node === this.current },
      onRowClicked: ({ node }) => {
        this.mark(node as IRowNode<T>);
        if (node.data) settings.onClicked(node.data);
      },
      onSelectionChanged: () => this.follow(),
    });
  }

  showColumns(columns: readonly Column<T>[], empty: EmptyCells) {
    this.grid.setGridOption('columnDefs', columnDefinitions(columns, empty));
  }

  showRows(rows: readonly T[]) {
    this.ticked = [];
    this.current = undefined;
    this.grid.setGridOption('rowData', [...rows]);
  }

  showOnly(rows?: readonly T[]) {
    this.found = rows && new Set(rows);
    this.grid.onFilterChanged();
  }

  showTotals(totals?: T) {
    this.grid.setGridOption('pinnedBottomRowData', totals ? [totals] : []);
  }

  showLoading(loading: boolean) {
    this.grid.setGridOption('loading', loading);
  }

  showCurrent(row?: T) {
    if (this.current?.data === row) return;
    let found: IRowNode<T> | undefined;
    if (row) this.grid.forEachNode(node => (found = node.data === row ? node : found));
    this.mark(found);
  }

  untick() {
    this.grid.deselectAll();
  }

  close() {
    this.grid.destroy();
  }

  private mark(node: IRowNode<T> | undefined) {
    const changed = [this.current, node].filter(row => row !== undefined);
    this.current = node;
    this.grid.redrawRows({ rowNodes: changed });
  }

  /** Keeps the ticked rows in the order in which they were ticked. */
  private follow() {
    const selected = new Set(this.grid.getSelectedRows());
    const kept = this.ticked.filter(row => selected.delete(row));
    this.ticked = [...kept, ...selected];
    this.settings.onTicked(this.ticked);
  }
}
