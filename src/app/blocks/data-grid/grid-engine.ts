import { ColDef, createGrid, GridApi, IRowNode, RowSelectionOptions } from 'ag-grid-community';
import { ButtonColumn, Column, EmptyCells, shortListLength } from './column';
import { buildColumnDefinitions, measureTexts, needsRowMenu, TextWidths } from './grid-columns';
import { theme } from './grid-library';

/** Where column filters appear: in a row below the headers, behind a button in each header, or nowhere. */
export type FilterPlacement = 'row' | 'menu' | 'none';

/**
 * A grid's scroll position and sorting. The grid restores them when it's created, and updates this object when they
 * change.
 */
export interface GridViewState {
  /** Scroll position in pixels. */
  top?: number;
  sorting?: { colId: string; sort?: 'asc' | 'desc' | null }[];
}

/** Settings with the same name as an input of `DataGridComponent` are documented there. */
interface GridSettings<T> {
  columns: readonly Column<T>[];
  emptyCells: EmptyCells;
  rows: readonly T[];
  liveKey?: keyof T;
  ticks: 'none' | 'one' | 'many' | 'all';
  pageSizes: number[];
  filters: FilterPlacement;
  rowOrder: unknown;
  viewState: GridViewState;
  /** Whether the grid is only as tall as its rows. Otherwise, it fills its container. */
  fitsHeightToRows: boolean;
  findTickError?: (row: T) => string | undefined;
  onTickError: (reason: string) => void;
  onCurrentChange: (row?: T) => void;
  /** Called when the user clicks a row's menu button. `buttons` are the entries to show. */
  onMenuClick: (row: T, buttons: readonly ButtonColumn<T>[]) => void;
  onTickedChange: (rows: T[]) => void;
}

const tickColumnId = 'ag-Grid-SelectionColumn';

/** Makes the Enter key press the button in a cell, or click the cell if it has none. */
function clickCellOnEnter({ key, target }: KeyboardEvent) {
  const cell = target as HTMLElement;
  if (key === 'Enter' && cell.matches('.ag-cell')) (cell.querySelector('button') ?? cell).click();
}

/** Prevents the Enter key in a filter from submitting the form that contains the grid. */
function preventSubmitOnEnter(event: KeyboardEvent) {
  if (event.key === 'Enter' && event.target instanceof HTMLInputElement) event.preventDefault();
}

/** Returns the grid library's options for row checkboxes, or `undefined` if rows can't be ticked. */
function buildRowSelection<T>(
  tickMode: GridSettings<T>['ticks'],
  findTickError: GridSettings<T>['findTickError'],
): RowSelectionOptions<T> | undefined {
  if (tickMode === 'none') return undefined;
  const commonOptions = {
    enableClickSelection: false,
    isRowSelectable: ({ data }: IRowNode<T>) => !data || !findTickError?.(data),
  };
  if (tickMode === 'one') return { mode: 'singleRow', ...commonOptions };
  const canTickAllAtOnce = tickMode === 'all' || !findTickError;
  return {
    mode: 'multiRow',
    headerCheckbox: canTickAllAtOnce,
    // The header checkbox mustn't tick rows that are filtered out or on another page.
    selectAll: 'currentPage',
    ...commonOptions,
  };
}

/** Wraps the grid library. The library is large, so load this file lazily. */
export class GridEngine<T extends object> {
  /** The grid's scroll container. */
  readonly viewport: HTMLElement;
  private readonly grid: GridApi<T>;
  private columns: readonly Column<T>[];
  private emptyCells: EmptyCells;
  private rows: readonly T[];
  private totals?: T;
  private textWidths: TextWidths<T>;
  private defaultColumn: ColDef<T>;
  private hasRowMenu = false;
  /** Ticked rows, in the order they were ticked. */
  private ticked: T[] = [];
  private lastFocusedCell?: { rowIndex: number; column: string };
  /** The grid library's ID for the current row. */
  private currentId?: string;
  private searchResults?: Set<T>;
  private rowOrder: unknown;
  private readonly rowsResizeObserver = new ResizeObserver(() => this.fitHeightToRows());

  constructor(
    private readonly element: HTMLElement,
    private readonly settings: GridSettings<T>,
  ) {
    const { columns, emptyCells, rows, liveKey, ticks, pageSizes, rowOrder, viewState, findTickError } = settings;
    this.columns = columns;
    this.emptyCells = emptyCells;
    this.rows = rows;
    this.rowOrder = rowOrder;
    this.textWidths = this.measureTexts();
    this.defaultColumn = this.buildDefaultColumn();
    // Read the scroll position now, because scroll events may change it before the rows are rendered.
    const initialScrollTop = viewState.top;
    element.addEventListener('keydown', preventSubmitOnEnter);
    this.grid = createGrid<T>(element, {
      theme,
      // Pass columns and rows right away, because setting them later would trigger another layout each time.
      columnDefs: this.buildColumnDefinitions(),
      rowData: [...rows],
      getRowId: liveKey && (({ data }) => String(data[liveKey])),
      deltaSort: !!liveKey,
      // Cache the cell text, because sorting needs two texts for each comparison. Live lists have no cache, because
      // some of their text changes at midnight even if the row doesn't.
      valueCache: !liveKey,
      defaultColDef: this.defaultColumn,
      rowSelection: buildRowSelection(ticks, findTickError),
      selectionColumnDef: { pinned: 'left' },
      isExternalFilterPresent: () => !!this.searchResults,
      doesExternalFilterPass: ({ data }) => !!data && this.searchResults!.has(data),
      floatingFiltersHeight: 32,
      pagination: this.needsPages(),
      paginationPageSize: pageSizes[0],
      paginationPageSizeSelector: pageSizes,
      localeText: { noMatchingRows: 'No row matches' },
      suppressOverlays: ['noRows'],
      enableCellTextSelection: true,
      // Keeping the DOM in row order is too slow for live lists.
      ensureDomOrder: !liveKey,
      tooltipShowDelay: 600,
      tooltipShowMode: 'whenTruncated',
      animateRows: false,
      // Let Tab leave the grid. The arrow keys move between cells.
      tabToNextCell: () => false,
      tabToNextHeader: () => false,
      onCellFocused: ({ rowIndex, column }) => {
        if (rowIndex !== null && column && typeof column === 'object')
          this.lastFocusedCell = { rowIndex, column: column.getColId() };
      },
      // Shift+Tab returns from the page buttons to the last focused cell.
      tabToNextGridContainer: ({ backwards, nextContainer }) =>
        backwards && nextContainer === 'gridBody' ? { ...this.findCellToFocus(), rowPinned: null } : undefined,
      // Without page buttons, Shift+Tab from the element after the grid returns to the last focused cell.
      focusGridInnerElement: ({ fromBottom }) =>
        fromBottom && !this.needsPages() && !!this.lastFocusedCell && this.focusCell(this.findCellToFocus()),
      onCellClicked: ({ column, data }) => {
        if (column.getColId() === tickColumnId) this.showTickError(data);
      },
      rowClassRules: { 'current-row': ({ node }) => node.id === this.currentId },
      onRowClicked: ({ node }) => this.selectRow(node),
      onCellKeyDown: ({ event, data }) => {
        clickCellOnEnter(event as KeyboardEvent);
        // Space ticks a row from any of its cells. If the row can't be ticked, tell the user why.
        if ((event as KeyboardEvent).key === ' ' && ticks !== 'none') this.showTickError(data);
      },
      onGridSizeChanged: () => {
        const mustToggleRowMenu = this.needsRowMenu() !== this.hasRowMenu;
        if (mustToggleRowMenu) this.updateColumns();
      },
      onSelectionChanged: () => this.handleTicksChange(),
      onModelUpdated: () => this.deselectHiddenRow(),
      onPaginationChanged: () => this.deselectHiddenRow(),
      onSortChanged: ({ api }) => {
        viewState.sorting = api.getColumnState().map(({ colId, sort }) => ({ colId, sort }));
      },
      onFirstDataRendered: ({ api }) => {
        if (!initialScrollTop) return;
        const firstVisibleIndex = Math.round(initialScrollTop / api.getSizesForCurrentTheme().rowHeight);
        api.ensureIndexVisible(Math.min(firstVisibleIndex, api.getDisplayedRowCount() - 1), 'top');
      },
      onBodyScroll: ({ top }) => {
        viewState.top = top;
      },
    });
    this.viewport = element.querySelector('.ag-grid-viewport')!;
    // Move the grid before the component's other elements, so that Tab reaches the rows first.
    element.prepend(element.lastElementChild!);
    if (viewState.sorting) this.grid.applyColumnState({ state: viewState.sorting });
    if (settings.fitsHeightToRows) this.findRowContainers().forEach(part => this.rowsResizeObserver.observe(part));
  }

  /**
   * Updates the columns and rows. The list only scrolls back to the top if both are new. `currentRow` is highlighted if
   * it's one of the new rows.
   */
  showRows(columns: readonly Column<T>[], emptyCells: EmptyCells, rows: readonly T[], currentRow?: T) {
    const hasNewRows = rows !== this.rows;
    const hasNewColumns = columns !== this.columns || emptyCells !== this.emptyCells;
    if (hasNewColumns) {
      // Clear the old rows first, because they may lack the fields of the new columns. In live lists, all rows are of
      // the same type, so there's no need.
      if (hasNewRows && !this.settings.liveKey) this.grid.setGridOption('rowData', []);
      this.columns = columns;
      this.emptyCells = emptyCells;
    }

    const previousRows = this.rows;
    this.rows = rows;
    const mustReplaceRows = hasNewRows && !this.tryUpdateInPlace(previousRows);
    // New rows may need wider columns.
    if (hasNewColumns || mustReplaceRows) this.updateLayout({ hasNewColumns });
    if (mustReplaceRows) this.replaceRows(currentRow);
  }

  /** Replaces all rows without scrolling back to the top. */
  private replaceRows(currentRow?: T) {
    this.ticked = [];
    this.grid.setGridOption('suppressScrollOnNewData', true);
    this.grid.setGridOption('rowData', [...this.rows]);
    this.grid.setGridOption('suppressScrollOnNewData', false);
    // Row IDs don't change in live lists, so the current row stays highlighted there.
    if (!this.settings.liveKey) this.highlightCurrentRow(currentRow && this.findNodeId(currentRow));
  }

  /** Returns the rows as the user has filtered and sorted them, including those on other pages. */
  getDisplayedRows() {
    const rows: T[] = [];
    this.grid.forEachNodeAfterFilterAndSort(({ data }) => {
      if (data) rows.push(data);
    });
    return rows;
  }

  /** Clears the column sorting when the page switches to a different row order. */
  setRowOrder(rowOrder: unknown) {
    if (rowOrder === this.rowOrder) return;
    this.rowOrder = rowOrder;
    this.grid.applyColumnState({ defaultState: { sort: null } });
  }

  /** Shows only the given rows; `undefined` shows all. */
  showSearchResults(rows?: readonly T[]) {
    if (!rows && !this.searchResults) return;
    this.searchResults = rows && new Set(rows);
    this.grid.onFilterChanged();
  }

  showTotals(totals?: T) {
    this.totals = totals;
    if (totals) this.updateLayout();
    this.grid.setGridOption('pinnedBottomRowData', totals && [totals]);
  }

  showLoading(loading: boolean) {
    this.grid.setGridOption('loading', loading);
  }

  /** Highlights the current row and scrolls it into view, unless it's already highlighted. */
  showCurrent(row?: T) {
    const id = row && this.findNodeId(row);
    if (id === this.currentId) return;
    this.highlightCurrentRow(id);
    const node = id && this.grid.getRowNode(id);
    if (node) this.grid.ensureNodeVisible(node);
  }

  /**
   * Focuses the current row if it's on the current page, or else the last focused cell. Returns `false` if there are no
   * rows.
   */
  restoreFocus() {
    const lastCell = this.findCellToFocus();
    const isCurrentRowShown = this.currentId !== undefined && this.isOnCurrentPage(this.currentId);
    const currentNode = isCurrentRowShown ? this.grid.getRowNode(this.currentId!) : undefined;
    const rowIndex = currentNode ? currentNode.rowIndex! : lastCell.rowIndex;
    return this.focusCell({ rowIndex, column: lastCell.column });
  }

  /** Ticks these rows and unticks all others. Unlike a tick by the user, this doesn't change the current row. */
  showTicked(rows: readonly T[]) {
    const isUnchanged = rows === this.ticked || (!rows.length && !this.ticked.length);
    if (isUnchanged) return;
    this.ticked = [...rows];
    const tickedRows = new Set(rows);
    const tickedNodes: IRowNode<T>[] = [];
    this.grid.forEachNode(node => {
      if (node.data && tickedRows.has(node.data)) tickedNodes.push(node);
    });
    this.grid.deselectAll();
    this.grid.setNodesSelected({ nodes: tickedNodes, newValue: true });
  }

  destroy() {
    this.rowsResizeObserver.disconnect();
    this.grid.destroy();
  }

  /**
   * Updates only the changed rows of a live list. Returns `false` if all rows have to be replaced, because the list
   * isn't live, or because it has different rows or a different order.
   */
  private tryUpdateInPlace(previousRows: readonly T[]) {
    const { rows } = this;
    const { liveKey } = this.settings;
    const hasSameIds =
      liveKey &&
      rows.length === previousRows.length &&
      rows.every((row, i) => row[liveKey] === previousRows[i][liveKey]);
    if (!hasSameIds) return false;
    const changedRows = rows.filter((row, i) => row !== previousRows[i]);
    this.grid.applyTransaction({ update: changedRows });
    return true;
  }

  /**
   * Adjusts the column widths to the rows, and shows or hides filters and pagination depending on the length of the
   * list. If the list becomes empty, the columns keep their widths.
   */
  private updateLayout({ hasNewColumns = false } = {}) {
    const isFiltered = this.rows.length > 0 && this.grid.isColumnFilterPresent();
    const newDefaultColumn = this.buildDefaultColumn({ keepFilters: isFiltered });
    const mustToggleFilters = newDefaultColumn.filter !== this.defaultColumn.filter;
    this.defaultColumn = newDefaultColumn;

    const newTextWidths = this.rows.length || hasNewColumns ? this.measureTexts() : this.textWidths;
    if (hasNewColumns || mustToggleFilters || !this.doColumnsFit(newTextWidths)) {
      this.textWidths = newTextWidths;
      this.updateColumns();
    }
    this.updatePagination();
    if (mustToggleFilters) this.resetFilters();
  }

  /** Whether the columns can keep their widths, because the new text fits without leaving much space unused. */
  private doColumnsFit(newTextWidths: TextWidths<T>) {
    const maxUnusedWidth = 50;
    return [...newTextWidths].every(([column, newWidth]) => {
      const unusedWidth = this.textWidths.get(column)! - newWidth;
      return unusedWidth >= 0 && unusedWidth < maxUnusedWidth;
    });
  }

  private updatePagination() {
    const needsPages = this.needsPages();
    if (needsPages !== this.grid.getGridOption('pagination')) this.grid.setGridOption('pagination', needsPages);
  }

  /** Clears the user's filters, and shows or hides the filter controls according to `defaultColumn`. */
  private resetFilters() {
    this.grid.setFilterModel(null);
    this.grid.setGridOption('defaultColDef', this.defaultColumn);
  }

  private updateColumns() {
    // Columns lose their `flex` when the user resizes them. Keep the widths of those columns.
    const resizedColumns = this.grid.getColumnState().filter(({ pinned, flex }) => !pinned && !flex);
    this.grid.setGridOption('columnDefs', this.buildColumnDefinitions());
    this.grid.applyColumnState({ state: resizedColumns });
  }

  private buildColumnDefinitions() {
    this.hasRowMenu = this.needsRowMenu();
    const { columns, emptyCells, textWidths, defaultColumn, hasRowMenu, settings } = this;
    return buildColumnDefinitions({
      columns,
      emptyCells,
      textWidths,
      hasFilterButtons: !!defaultColumn.filter && !defaultColumn.suppressHeaderFilterButton,
      hasMenu: hasRowMenu,
      onMenuClick: settings.onMenuClick,
    });
  }

  private needsRowMenu() {
    const width = this.element.clientWidth;
    // A hidden grid has no width, so leave the buttons as they are.
    return width ? needsRowMenu(this.columns, this.textWidths, width) : this.hasRowMenu;
  }

  /**
   * Measures the text of a sample of rows from across the list. Live lists aren't measured. Their columns specify a
   * width instead.
   */
  private measureTexts(): TextWidths<T> {
    const { columns, emptyCells, rows, totals, settings } = this;
    if (settings.liveKey) return new Map();
    const maxSampleRows = 300;
    const step = Math.max(1, Math.ceil(rows.length / maxSampleRows));
    const sampleRows = rows.filter((_, i) => i % step === 0);
    return measureTexts(columns, emptyCells, sampleRows, totals);
  }

  private needsPages() {
    return this.rows.length > (this.settings.pageSizes.at(0) ?? Infinity);
  }

  /**
   * Returns the options that all columns share. Short lists have no filters, unless one is active and the user needs a
   * way to remove it.
   */
  private buildDefaultColumn({ keepFilters = false } = {}): ColDef<T> {
    const needsFilters = keepFilters || this.rows.length > shortListLength;
    const filters = needsFilters ? this.settings.filters : 'none';
    return {
      filter: filters !== 'none' && 'agTextColumnFilter',
      floatingFilter: filters === 'row',
      suppressHeaderFilterButton: filters !== 'menu',
      resizable: true,
      suppressMovable: true,
      suppressHeaderMenuButton: true,
    };
  }

  /** Makes the grid as tall as its rows. The height doesn't change while rows are filtered. */
  private fitHeightToRows() {
    const { element } = this;
    if (this.grid.isAnyFilterPresent()) return;
    const heightAroundViewport = element.offsetHeight - this.viewport.clientHeight;
    const contentHeight = this.findRowContainers().reduce((total, { offsetHeight }) => total + offsetHeight, 0);
    element.style.height = `${heightAroundViewport + contentHeight}px`;
  }

  /** Returns the elements that contain the headings, the rows and the totals. */
  private findRowContainers() {
    const selector = '.ag-grid-pinned-top-rows, .ag-grid-scrolling-container, .ag-grid-pinned-bottom-rows';
    return [...this.element.querySelectorAll<HTMLElement>(selector)];
  }

  private showTickError(row?: T) {
    const reason = row && this.settings.findTickError?.(row);
    if (reason) this.settings.onTickError(reason);
  }

  /** Returns the grid library's ID for a row. */
  private findNodeId(row: T) {
    const { liveKey } = this.settings;
    if (liveKey) return String(row[liveKey]);
    let id: string | undefined;
    this.grid.forEachNode(node => {
      if (node.data === row) id = node.id;
    });
    return id;
  }

  private selectRow({ id, data }: IRowNode<T>) {
    this.highlightCurrentRow(id);
    if (data) this.settings.onCurrentChange(data);
  }

  /**
   * Deselects the current row if it's filtered out or on another page, so that the user can't run an action on it by
   * accident.
   */
  private deselectHiddenRow() {
    if (this.settings.liveKey || this.currentId === undefined || this.isOnCurrentPage(this.currentId)) return;
    this.highlightCurrentRow();
    this.settings.onCurrentChange();
  }

  /** Scrolls to a cell and focuses it. Returns `false` if there are no rows. */
  private focusCell({ rowIndex, column }: ReturnType<typeof this.findCellToFocus>) {
    const hasNoRows = rowIndex < 0;
    if (hasNoRows) return false;
    this.grid.ensureIndexVisible(rowIndex);
    this.grid.setFocusedCell(rowIndex, column);
    return true;
  }

  /**
   * Returns the last focused cell, or the first rendered one if none has been focused yet. Falls back to the first
   * column if the cell's column is gone, and to the last rendered row if the cell is further down.
   */
  private findCellToFocus() {
    const { grid, lastFocusedCell } = this;
    const column = grid.getColumn(lastFocusedCell?.column ?? '') ?? grid.getAllDisplayedColumns()[0];
    const rowIndex = lastFocusedCell?.rowIndex ?? grid.getFirstDisplayedRowIndex();
    return { rowIndex: Math.min(rowIndex, grid.getLastDisplayedRowIndex()), column };
  }

  /** Whether a row is on the current page, even if it's scrolled out of view. */
  private isOnCurrentPage(id: string) {
    const { rowIndex = null } = this.grid.getRowNode(id) ?? {};
    if (rowIndex === null) return false;
    if (!this.needsPages()) return true;
    return Math.floor(rowIndex / this.grid.paginationGetPageSize()) === this.grid.paginationGetCurrentPage();
  }

  /**
   * Highlights the current row. This only toggles a class, because redrawing the rows would make the focused cell lose
   * focus.
   */
  private highlightCurrentRow(id?: string) {
    this.currentId = id;
    for (const row of this.element.querySelectorAll('.ag-row'))
      row.classList.toggle('current-row', row.getAttribute('row-id') === id);
  }

  /**
   * Called when the user ticks or unticks rows. The last ticked row becomes the current one, so that actions on the
   * current row apply to the row that the user has just chosen. Ticking several rows at once doesn't change the current
   * row.
   */
  private handleTicksChange() {
    const tickedBefore = new Set(this.ticked);
    const tickedNow = new Set(this.grid.getSelectedRows());
    const stillTicked = this.ticked.filter(row => tickedNow.has(row));
    const newlyTicked = [...tickedNow].filter(row => !tickedBefore.has(row));
    const hasUntickedRow = stillTicked.length < tickedBefore.size;
    // The library also reports changes made by `showTicked`, but those are already in `this.ticked`.
    if (!newlyTicked.length && !hasUntickedRow) return;
    this.ticked = [...stillTicked, ...newlyTicked];
    this.settings.onTickedChange(this.ticked);

    const areAllTickedAtOnce = newlyTicked.length > 1 && !hasUntickedRow;
    if (areAllTickedAtOnce) return;
    const lastTickedRow = this.ticked.at(-1);
    this.highlightCurrentRow(lastTickedRow && this.findNodeId(lastTickedRow));
    this.settings.onCurrentChange(lastTickedRow);
    // After unticking a row, the last ticked one may be on another page or hidden by a filter.
    this.deselectHiddenRow();
  }
}
