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

/** An action that the user has chosen for some rows. */
export interface ChosenAction<T> {
  rows: readonly T[];
  /** What the action does to the rows. */
  change: Change;
  /** Asks the user before the action, and returns whether it may run. */
  confirm?: (latestRows: readonly T[]) => Promise<boolean>;
  run: (latestRows: readonly T[]) => unknown;
}

/**
 * A grid with filters, sorting and pages. The current row is the one that the user has clicked or ticked last, or whose
 * button was pressed. `ticked` contains all ticked rows, in the order in which they were ticked. When `rows` changes,
 * the current row is deselected, unless `key` identifies it among the new rows. All rows are unticked if a ticked one
 * is no longer in the list. If a filter or another page hides the current row, it is deselected, but ticked rows stay
 * ticked.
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
  /** Shown if there are no rows. For more than a text, project content into the element. */
  readonly emptyMessage = input('No rows');
  readonly loading = input(false);
  /**
   * Whether the rows may be outdated. Their buttons are disabled then. After a failed reload, buttons that change
   * nothing are enabled again.
   */
  readonly isStale = input(false);
  readonly failed = input(false);
  /**
   * How many rows can be ticked. With 'many' and 'all', the heading has a box that ticks all rows. 'many' hides it if
   * there is a `findTickError`.
   */
  readonly ticks = input<'none' | 'one' | 'many' | 'all'>('none');
  /** Returns why a row can't be ticked, which is shown to users who try; `undefined` if it can. */
  readonly findTickError = input<(row: T) => string | undefined>();
  readonly pageSizes = input<number[]>();
  readonly totals = input<T>();
  readonly key = input<RowKey<T>>();
  /**
   * For live lists, whose rows change all the time: the field that identifies a row. Only changed rows are drawn again,
   * and the order, filters, current row and scroll position stay.
   */
  readonly liveKey = input<keyof T>();
  /** Identifies the order of `rows`. When it changes, the grid is no longer sorted by a column. */
  readonly rowOrder = input<unknown>();
  /** Scroll position and sorting, for pages that restore them. The grid updates this object. */
  readonly viewState = input<GridViewState>({});
  /** The rows that match a search of the page; `undefined` shows all. Hidden rows stay ticked. */
  readonly searchResults = input<readonly T[]>();
  /** Runs the actions of buttons. By default they get the rows as they are, without a refresh. */
  readonly runAction = input(async ({ rows, confirm, run }: ChosenAction<T>) => {
    const isConfirmed = !confirm || (await confirm(rows));
    if (isConfirmed) await run(rows);
  });

  /** Phones have no room for a row of filters. */
  readonly filters = input<FilterPlacement>(phoneLayout.matches ? 'menu' : 'row');

  /** Whether long lists have arrows for scrolling. Popups and live lists never have them. */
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
    // After rendering, because the grid can only measure its columns when the list is part of the page again.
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

  /** Returns the rows as they are filtered and sorted, on all pages. */
  displayedRows() {
    return this.engine()?.getDisplayedRows() ?? this.rows();
  }

  /** Focuses the current row or the last focused cell. Returns `false` if the grid has no rows. */
  restoreFocus() {
    return !!this.engine()?.restoreFocus();
  }

  /** Finds the current row among new rows, and unticks all rows if a ticked one is no longer in the list. */
  private updateSelection(rows: readonly T[]) {
    const key = this.key();
    const previousRow = this.current();
    // The page may have selected some of the new rows already.
    const isStillListed = !!previousRow && rows.includes(previousRow);
    if (!isStillListed) {
      const id = previousRow && getRowId(previousRow, key);
      const rowWithSameId = id === undefined ? undefined : rows.find(row => getRowId(row, key) === id);
      this.current.set(rowWithSameId);
    }
    // Reloaded rows are new objects, so a reload always unticks all rows.
    const areAllTickedListed = this.ticked().every(row => rows.includes(row));
    if (!areAllTickedListed) this.ticked.set([]);
  }

  /** Creates the grid. The grid library is only loaded when the first grid is needed. */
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

  /** Makes the buttons of a column select their row, ask for confirmation, and act on the up-to-date row. */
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
 * Waits until an element has a size, because the grid measures its columns when it is created. A list that is loading
 * for the first time is not in the document yet.
 */
const waitUntilRendered = (element: HTMLElement) =>
  new Promise<void>(resolve => {
    const observer = new ResizeObserver(() => {
      observer.disconnect();
      resolve();
    });
    observer.observe(element);
  });
