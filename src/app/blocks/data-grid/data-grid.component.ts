import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  model,
  signal,
  untracked,
  ViewEncapsulation,
} from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { phoneLayout } from '@app/services/phone/device';
import { Menus } from '../menus';
import { createExclusiveRunner } from '../exclusive-runner';
import { NodataImageComponent } from '../nodata-image/nodata-image.component';
import { Popup } from '../popup/popup';
import { Questions } from '../questions';
import { ScrollArrowsComponent } from '../scroll-arrows/scroll-arrows.component';
import {
  ButtonColumn,
  Change,
  Column,
  dashes,
  EmptyCells,
  mustWaitForRefresh,
  getRowId,
  isFieldColumn,
  RowKey,
  getRowName,
} from './column';
import type { FilterPlacement, GridEngine, GridViewState } from './grid-engine';

/** An action that the user has chosen, and the rows to run it on. */
export interface ChosenAction<T> {
  rows: readonly T[];
  /** Tells `runAction` whether to refresh the rows first, and whether to cancel if they have changed. */
  change: Change;
  /** Checks whether the action may run, for example by asking the user to confirm. */
  confirm?: (latestRows: readonly T[]) => Promise<boolean>;
  run: (latestRows: readonly T[]) => unknown;
}

/**
 * A data grid with filtering, sorting and pagination.
 *
 * The current row is the one that the user last clicked or ticked, or whose button they pressed, unless the page has
 * selected another one. `ticked` lists all ticked rows in the order they were ticked.
 *
 * When `rows` changes, the current row stays selected if it's still in the list, or if `key` identifies it among the
 * new rows. If any ticked row is missing from the new rows, all rows are unticked.
 *
 * If a filter or another page hides the current row, it's deselected, but ticked rows stay ticked.
 *
 * Live lists (see `liveKey`) keep the current row in all these cases.
 */
@Component({
  selector: 'app-data-grid',
  imports: [NodataImageComponent, ScrollArrowsComponent],
  template: `
    @if (engine() && !loading() && !rows().length) {
      <app-nodata-image class="none" [class.above-totals]="totals()">
        <ng-content>{{ emptyMessage() }}</ng-content>
      </app-nodata-image>
    }
    @if (scroller(); as scroller) {
      <app-scroll-arrows [scroller]="scroller" />
    }
  `,
  host: { '[class.rests]': 'isStale()', '[class.failed]': 'failed()' },
  styleUrl: './data-grid.component.css',
  encapsulation: ViewEncapsulation.None,
})
export class DataGridComponent<T extends object> {
  private readonly dialogs = inject(Dialogs);
  private readonly menus = inject(Menus);
  private readonly popup = inject(Popup, { optional: true });
  private readonly questions = inject(Questions);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly rows = input.required<readonly T[]>();
  readonly columns = input.required<readonly Column<T>[]>();
  readonly emptyCells = input<EmptyCells>(dashes);
  /** Shown when there are no rows. For anything beyond plain text, project content instead. */
  readonly emptyMessage = input('No rows');
  readonly loading = input(false);
  /**
   * Whether the rows may be out of date. While they are, row buttons are blocked. If the reload fails, only buttons
   * that change data stay blocked.
   */
  readonly isStale = input(false);
  readonly failed = input(false);
  /**
   * How many rows the user can tick. 'many' and 'all' add a header checkbox that ticks all selectable rows on the
   * current page. If there's a `findTickError`, only 'all' has this checkbox.
   */
  readonly ticks = input<'none' | 'one' | 'many' | 'all'>('none');
  /** Returns the reason why a row can't be ticked, or `undefined` if it can. Users see the reason when they try. */
  readonly findTickError = input<(row: T) => string | undefined>();
  readonly pageSizes = input<number[]>();
  readonly totals = input<T>();
  readonly key = input<RowKey<T>>();
  /**
   * The ID field of a live list, whose rows change all the time. If it's set, the grid only redraws rows that have
   * changed, and keeps the sorting, filters, current row and scroll position.
   */
  readonly liveKey = input<keyof T>();
  /**
   * Identifies how `rows` is sorted. When this changes, the grid drops any column sorting and follows the new order.
   */
  readonly rowOrder = input<unknown>();
  /** Scroll position and sorting. The grid updates this object, so a page that keeps it can restore both later. */
  readonly viewState = input<GridViewState>({});
  /**
   * Limits the grid to these rows, for example the results of a search; `undefined` shows all rows. Hidden rows stay
   * ticked.
   */
  readonly searchResults = input<readonly T[]>();
  /** Runs the action of a row button. The default doesn't refresh the rows first. */
  readonly runAction = input(async ({ rows, confirm, run }: ChosenAction<T>) => {
    const isConfirmed = !confirm || (await confirm(rows));
    if (isConfirmed) await run(rows);
  });

  /** Phones don't have room for a filter row, so filters open from the column headers there. */
  readonly filters = input<FilterPlacement>(phoneLayout.matches ? 'menu' : 'row');

  /** Whether to show scroll arrows for long lists. Popups and live lists never have them. */
  readonly hasScrollArrows = input(true);

  readonly current = model<T>();
  readonly ticked = model<readonly T[]>([]);

  private readonly gridColumns = computed(() => this.columns().map(column => this.guardButton(column)));
  protected readonly engine = signal<GridEngine<T> | undefined>(undefined);
  /** The element that the arrows scroll. `undefined` if there are no arrows. */
  protected readonly scroller = computed(() => {
    const needsArrows = this.hasScrollArrows() && !this.popup && !this.liveKey();
    return needsArrows ? this.engine()?.viewport : undefined;
  });

  constructor() {
    void this.initializeGrid();
    effect(() => {
      const rows = this.rows();
      if (!this.liveKey()) untracked(() => this.updateSelection(rows));
    });
    // Update the grid after rendering, because it can't measure its columns until the list is in the DOM.
    afterRenderEffect(() =>
      this.engine()?.showRows(this.gridColumns(), this.emptyCells(), this.rows(), untracked(this.current)),
    );
    afterRenderEffect(() => this.engine()?.setRowOrder(this.rowOrder()));
    afterRenderEffect(() => this.engine()?.showSearchResults(this.searchResults()));
    afterRenderEffect(() => this.engine()?.showTotals(this.totals()));
    afterRenderEffect(() => this.engine()?.showLoading(this.loading()));
    afterRenderEffect(() => this.engine()?.showCurrent(this.current()));
    afterRenderEffect(() => this.engine()?.showTicked(this.ticked()));
  }

  /** Returns the rows as the user has filtered and sorted them, including those on other pages. */
  displayedRows() {
    return this.engine()?.getDisplayedRows() ?? this.rows();
  }

  /** Focuses the current row, or else the last focused cell. Returns `false` if there's nothing to focus. */
  restoreFocus() {
    return !!this.engine()?.restoreFocus();
  }

  /** Keeps the current row selected if it's among the new rows, and unticks all rows if any ticked one is missing. */
  private updateSelection(rows: readonly T[]) {
    const key = this.key();
    const previousRow = this.current();
    // The page may already have selected one of the new rows.
    const isStillListed = !!previousRow && rows.includes(previousRow);
    if (!isStillListed) {
      const id = previousRow && getRowId(previousRow, key);
      const rowWithSameId = id === undefined ? undefined : rows.find(row => getRowId(row, key) === id);
      this.current.set(rowWithSameId);
    }
    // A reload creates new row objects, so it unticks all rows unless the page has already ticked the new ones.
    const areAllTickedListed = this.ticked().every(row => rows.includes(row));
    if (!areAllTickedListed) this.ticked.set([]);
  }

  /** Creates the grid. The first grid also lazy-loads the grid library, unless it has already been prefetched. */
  private async initializeGrid() {
    let isDestroyed = false;
    inject(DestroyRef).onDestroy(() => {
      isDestroyed = true;
      this.engine()?.destroy();
    });
    const [{ GridEngine }] = await Promise.all([import('./grid-engine'), waitUntilRendered(this.host)]);
    if (isDestroyed) return;
    this.engine.set(
      new GridEngine<T>(this.host, {
        columns: this.gridColumns(),
        emptyCells: this.emptyCells(),
        rows: this.rows(),
        liveKey: this.liveKey(),
        ticks: this.ticks(),
        pageSizes: this.pageSizes() ?? [100, 200, 500, 1000],
        filters: this.filters(),
        findTickError: this.findTickError(),
        onTickError: reason => void this.dialogs.showAlert(reason),
        rowOrder: this.rowOrder(),
        viewState: this.viewState(),
        fitsHeightToRows: !!this.popup,
        onCurrentChange: row => this.current.set(row),
        onMenuClick: (row, buttons) => this.openRowMenu(row, buttons),
        onTickedChange: rows => this.ticked.set(rows),
      }),
    );
  }

  /**
   * Wraps the click handler of a button column. A click selects the row, asks for confirmation if needed, and then
   * calls the original handler with the row from `runAction`, which may be a refreshed copy.
   */
  private guardButton(column: Column<T>): Column<T> {
    if (isFieldColumn(column)) return column;
    const runExclusively = createExclusiveRunner();
    const checkAndConfirm = async ([row]: readonly T[]) => {
      const error = column.findRowError?.(row);
      if (error) {
        void this.dialogs.showAlert(error);
        return false;
      }
      const confirmation = typeof column.confirmation === 'function' ? column.confirmation(row) : column.confirmation;
      return this.questions.confirmAction(column.button, this.getName(row), { ...column, confirmation });
    };
    const pressButton = async (row: T) => {
      if (mustWaitForRefresh(column, this.isStale(), this.failed())) return;
      this.current.set(row);
      const runAction = this.runAction();
      await runAction({
        rows: [row],
        change: column,
        confirm: checkAndConfirm,
        run: ([latestRow]) => column.onClick(latestRow),
      });
    };
    return { ...column, onClick: row => runExclusively(row, () => pressButton(row)) };
  }

  private openRowMenu(row: T, buttons: readonly ButtonColumn<T>[]) {
    this.current.set(row);
    const entries = buttons.map(({ button, isDestructive, onClick }) => ({
      label: button,
      isDestructive,
      run: () => onClick(row),
    }));
    void this.menus.open(this.getName(row), entries);
  }

  private getName(row: T) {
    return getRowName(row, this.columns(), this.emptyCells());
  }
}

/**
 * Resolves once the browser has reported the element's size. The grid measures its columns as soon as it's created, so
 * the element should be laid out by then. The size can still be 0, because a list that's loading for the first time
 * isn't in the DOM yet.
 */
const waitUntilRendered = (element: HTMLElement) =>
  new Promise<void>(resolve => {
    const observer = new ResizeObserver(() => {
      observer.disconnect();
      resolve();
    });
    observer.observe(element);
  });
