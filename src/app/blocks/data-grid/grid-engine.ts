import { ColDef, createGrid, GridApi, IRowNode } from 'ag-grid-community';
import { ButtonColumn, Column, EmptyCells, FieldColumn, shortListLength } from './column';
import { columnDefinitions, Drawing, needMenu, textWidths } from './grid-columns';
import { theme } from './grid-library';

/** Where a column's filter is: beneath its heading, behind a button in it, or nowhere. */
export type FilterPlacement = 'row' | 'menu' | 'none';

/** Where a user is in a list. The grid keeps it up to date, and begins there. */
export interface GridViewState {
  /** How far it is scrolled, in pixels. */
  top?: number;
  heading?: { colId: string; sort?: 'asc' | 'desc' | null }[];
}

interface GridSettings<T> {
  columns: readonly Column<T>[];
  empty: EmptyCells;
  rows: readonly T[];
  live?: keyof T;
  ticks: 'none' | 'one' | 'many' | 'all';
  pageSizes: number[];
  filters: FilterPlacement;
  order: unknown;
  place: GridViewState;
  /** Where the grid is only as high as its rows. */
  isAsHighAsRows: boolean;
  refuse?: (row: T) => string | undefined;
  onRefused: (reason: string) => void;
  onCurrent: (row?: T) => void;
  /** For a list that has no room for the buttons of its rows. */
  onMenu: (row: T, buttons: readonly ButtonColumn<T>[]) => void;
  onTicked: (rows: T[]) => void;
}

const tickColumn = 'ag-Grid-SelectionColumn';

/** The Enter key does what a click does, and presses the button of a cell that has one. */
function pressCell({ key, target }: KeyboardEvent) {
  const cell = target as HTMLElement;
  if (key === 'Enter' && cell.matches('.ag-cell')) (cell.querySelector('button') ?? cell).click();
}

/** In a filter the Enter key only filters; the form around the grid, if there is one, is not sent. */
function keepForm(event: KeyboardEvent) {
  if (event.key === 'Enter' && event.target instanceof HTMLInputElement) event.preventDefault();
}

/** The grid library behind the data grid. It is loaded with the first grid. */
export class GridEngine<T extends object> {
  private readonly grid: GridApi<T>;
  private columns: readonly Column<T>[];
  private empty: EmptyCells;
  private rows: readonly T[];
  private totals?: T;
  private texts: Drawing<T>['texts'];
  private look: ColDef<T>;
  private hasMenu = false;
  private ticked: T[] = [];
  /** Where the keyboard last was. */
  private left?: { rowIndex: number; column: string };
  /** The library's name for the current row. */
  private current?: string;
  private found?: Set<T>;
  private order: unknown;
  /** Where it can't share out the room among its columns. */
  private isOffPage = false;
  private readonly growth = new ResizeObserver(() => this.makeRoom());

  constructor(
    private readonly element: HTMLElement,
    private readonly settings: GridSettings<T>,
  ) {
    const { columns, empty, rows, live, ticks, pageSizes, order, place } = settings;
    this.columns = columns;
    this.empty = empty;
    this.rows = rows;
    this.order = order;
    this.texts = this.measured();
    this.look = this.columnLook();
    const { top } = place;
    const choice = {
      enableClickSelection: false,
      // Nobody ticks what he does not see.
      selectAll: 'currentPage' as const,
      isRowSelectable: ({ data }: IRowNode<T>) => !data || !settings.refuse?.(data),
    };
    element.addEventListener('keydown', keepForm);
    this.grid = createGrid<T>(element, {
      theme,
      // All at once: each later change would lay out the grid anew.
      columnDefs: this.definitions(),
      rowData: [...rows],
      getRowId: live && (({ data }) => String(data[live])),
      deltaSort: !!live,
      // Sorting asks for two texts at each comparison. New rows or columns end what is kept; the times of a list that
      // never rests change by themselves.
      valueCache: !live,
      defaultColDef: this.look,
      rowSelection:
        ticks === 'none'
          ? undefined
          : ticks === 'one'
            ? { mode: 'singleRow', ...choice }
            : { mode: 'multiRow', headerCheckbox: ticks === 'all' || !settings.refuse, ...choice },
      selectionColumnDef: { pinned: 'left' },
      isExternalFilterPresent: () => !!this.found,
      doesExternalFilterPass: ({ data }) => !!data && this.found!.has(data),
      floatingFiltersHeight: 32,
      pagination: this.hasPages(),
      paginationPageSize: pageSizes[0],
      paginationPageSizeSelector: pageSizes,
      localeText: { noMatchingRows: 'No row matches' },
      suppressOverlays: ['noRows'],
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
      tabToNextGridContainer: ({ backwards, nextContainer }) =>
        backwards && nextContainer === 'gridBody' ? { ...this.leftCell(), rowPinned: null } : undefined,
      onCellClicked: ({ column, data }) => {
        if (column.getColId() === tickColumn) this.tellRefusal(data);
      },
      rowClassRules: { 'current-row': ({ node }) => node.id === this.current },
      onRowClicked: ({ node }) => this.choose(node),
      onCellKeyDown: ({ event, data }) => {
        pressCell(event as KeyboardEvent);
        // The space bar ticks the row from any of its cells.
        if ((event as KeyboardEvent).key === ' ' && settings.ticks !== 'none') this.tellRefusal(data);
      },
      onGridSizeChanged: () => this.needsMenu() !== this.hasMenu && this.drawColumns(),
      onSelectionChanged: () => this.follow(),
      onModelUpdated: () => this.letGo(),
      onPaginationChanged: () => this.letGo(),
      onSortChanged: ({ api }) => (place.heading = api.getColumnState().map(({ colId, sort }) => ({ colId, sort }))),
      onFirstDataRendered: ({ api }) =>
        top && api.ensureIndexVisible(Math.round(top / api.getSizesForCurrentTheme().rowHeight), 'top'),
      onBodyScroll: ({ top }) => (place.top = top),
    });
    if (place.heading) this.grid.applyColumnState({ state: place.heading });
    if (settings.isAsHighAsRows) this.parts().forEach(part => this.growth.observe(part));
  }

  /**
   * New columns and their rows come together: a column never meets a row of another kind. Rows that follow others leave
   * the user where he is, and `current` is the one among them that he had chosen.
   */
  show(columns: readonly Column<T>[], empty: EmptyCells, rows: readonly T[], current?: T) {
    const isBack = this.isOffPage && this.element.isConnected;
    this.isOffPage = !this.element.isConnected;
    const hasNewColumns = columns !== this.columns || empty !== this.empty || isBack;
    // Those of a list that never rests are of one kind, and changed ones need their places.
    if (hasNewColumns && rows !== this.rows && !this.settings.live) this.grid.setGridOption('rowData', []);
    if (hasNewColumns) {
      this.columns = columns;
      this.empty = empty;
    }
    const isMoved = rows !== this.rows && this.showRows(rows);
    if (hasNewColumns || isMoved) this.layOut(hasNewColumns);
    if (!isMoved) return;
    this.grid.setGridOption('suppressScrollOnNewData', true);
    this.grid.setGridOption('rowData', [...rows]);
    this.grid.setGridOption('suppressScrollOnNewData', false);
    if (!this.settings.live) this.mark(current && this.idOf(current));
  }

  /** All rows that the filters leave, as they are sorted, those of other pages too. */
  shown() {
    const rows: T[] = [];
    this.grid.forEachNodeAfterFilterAndSort(({ data }) => data && rows.push(data));
    return rows;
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
    this.totals = totals;
    if (totals) this.layOut(false);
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

  /** Leads the keyboard back to the current row, or else to where it was. Tells whether there are rows at all. */
  goBack() {
    const { rowIndex: left, column } = this.leftCell();
    const current = this.current !== undefined && this.isInReach(this.current) && this.grid.getRowNode(this.current);
    const rowIndex = current ? current.rowIndex! : left;
    if (rowIndex < 0) return false;
    this.grid.ensureIndexVisible(rowIndex);
    this.grid.setFocusedCell(rowIndex, column);
    return true;
  }

  /** The current row stays, unlike when a user ticks or unticks one. */
  showTicked(rows: readonly T[]) {
    const { ticked } = this;
    if (rows === ticked || (!rows.length && !ticked.length)) return;
    this.ticked = [...rows];
    const wanted = new Set(rows);
    const nodes: IRowNode<T>[] = [];
    this.grid.forEachNode(node => node.data && wanted.has(node.data) && nodes.push(node));
    this.grid.deselectAll();
    this.grid.setNodesSelected({ nodes, newValue: true });
  }

  close() {
    this.growth.disconnect();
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
    return true;
  }

  /**
   * Longer texts may need more room, much shorter ones leave some to the other columns, and a longer list needs its filters
   * and pages. Else no column moves, nor when a list becomes empty.
   */
  private layOut(hasNewColumns: boolean) {
    const { look } = this;
    const texts = this.rows.length || hasNewColumns ? this.measured() : this.texts;
    const isFitting = [...texts].every(([column, width]) => {
      const drawn = this.texts.get(column)!;
      return width <= drawn && width > drawn - 50;
    });
    this.look = this.columnLook(this.rows.length > 0 && this.grid.isColumnFilterPresent());
    const hasNewLook = this.look.filter !== look.filter;
    if (hasNewColumns || hasNewLook || !isFitting) {
      this.texts = texts;
      this.drawColumns();
    }
    if (this.hasPages() !== this.grid.getGridOption('pagination'))
      this.grid.setGridOption('pagination', this.hasPages());
    if (hasNewLook) {
      this.grid.setFilterModel(null);
      this.grid.setGridOption('defaultColDef', this.look);
    }
  }

  /** The widths that a user has given to columns stay. */
  private drawColumns() {
    const given = this.grid.getColumnState().filter(({ pinned, flex }) => !pinned && !flex);
    this.grid.setGridOption('columnDefs', this.definitions());
    this.grid.applyColumnState({ state: given });
  }

  private definitions() {
    this.hasMenu = this.needsMenu();
    const { columns, empty, texts, look, hasMenu, settings } = this;
    const hasFilterButtons = !!look.filter && !look.suppressHeaderFilterButton;
    return columnDefinitions({ columns, empty, texts, hasFilterButtons, hasMenu, onMenu: settings.onMenu });
  }

  /** A list that is out of sight has no width, and stays as it is. */
  private needsMenu() {
    const room = this.element.clientWidth;
    return room ? needMenu(this.columns, this.texts, room) : this.hasMenu;
  }

  /** A few hundred rows tell how wide the texts of a list are. One that never rests is not measured. */
  private measured() {
    const { columns, empty, rows, totals, settings } = this;
    if (settings.live) return new Map<FieldColumn<T>, number>();
    const step = Math.ceil(rows.length / 300) || 1;
    const sample = rows.filter((_, i) => i % step === 0);
    return textWidths(columns, empty, sample, totals);
  }

  private hasPages() {
    return this.rows.length > (this.settings.pageSizes.at(0) ?? Infinity);
  }

  /** A filter stays within reach as long as it hides rows. */
  private columnLook(isFiltered = false): ColDef<T> {
    const filters = isFiltered || this.rows.length > shortListLength ? this.settings.filters : 'none';
    return {
      filter: filters !== 'none' && 'agTextColumnFilter',
      floatingFilter: filters === 'row',
      suppressHeaderFilterButton: filters !== 'menu',
      resizable: true,
      suppressMovable: true,
      suppressHeaderMenuButton: true,
    };
  }

  /** The rows that a filter leaves keep the room of all. */
  private makeRoom() {
    const { element } = this;
    if (this.grid.isAnyFilterPresent()) return;
    const frame = element.offsetHeight - element.querySelector('.ag-grid-viewport')!.clientHeight;
    const content = this.parts().reduce((sum, { offsetHeight }) => sum + offsetHeight, 0);
    element.style.height = `${frame + content}px`;
  }

  /** Headings, rows and totals. */
  private parts() {
    const names = '.ag-grid-pinned-top-rows, .ag-grid-scrolling-container, .ag-grid-pinned-bottom-rows';
    return [...this.element.querySelectorAll<HTMLElement>(names)];
  }

  private tellRefusal(row?: T) {
    const reason = row && this.settings.refuse?.(row);
    if (reason) this.settings.onRefused(reason);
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

  /** No action takes a row that a filter or another page hides. */
  private letGo() {
    if (this.settings.live || this.current === undefined || this.isInReach(this.current)) return;
    this.mark();
    this.settings.onCurrent();
  }

  /** The cell where the keyboard last was, as far as the list still reaches. */
  private leftCell() {
    const { grid, left } = this;
    const column = grid.getColumn(left?.column ?? '') ?? grid.getAllDisplayedColumns()[0];
    const rowIndex = Math.min(left?.rowIndex ?? grid.getFirstDisplayedRowIndex(), grid.getLastDisplayedRowIndex());
    return { rowIndex, column };
  }

  /** Whether the row is on the page that is shown, however far that is scrolled. */
  private isInReach(id: string) {
    const { rowIndex = null } = this.grid.getRowNode(id) ?? {};
    if (rowIndex === null || !this.hasPages()) return rowIndex !== null;
    return Math.floor(rowIndex / this.grid.paginationGetPageSize()) === this.grid.paginationGetCurrentPage();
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
    // The library tells later of what came from outside, and by then other rows may be ticked there.
    if (!first && !isUnticked) return;
    this.ticked = [...kept, ...selected];
    this.settings.onTicked(this.ticked);
    if ((first && !others.length) || isUnticked) {
      const current = this.ticked.at(-1);
      this.mark(current && this.idOf(current));
      this.settings.onCurrent(current);
      this.letGo();
    }
  }
}
