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
import { exclusiveRunner } from '../exclusive-runner';
import { NodataImageComponent } from '../nodata-image/nodata-image.component';
import { Popup } from '../popup/popup';
import { Questions } from '../questions';
import { ButtonColumn, Change, Column, dashes, EmptyCells, mustWait, rowId, isField, Key, rowName } from './column';
import type { FilterPlacement, GridEngine, GridViewState } from './grid-engine';

/** Does something with rows as they are now, once `allow` has asked what there is to ask. */
export type RunAction<T> = (
  rows: readonly T[],
  change: Change,
  act: (rows: readonly T[]) => unknown,
  allow?: (rows: readonly T[]) => Promise<boolean>,
) => Promise<unknown>;

/**
 * The data grid. The current row (clicked, ticked, or its button pressed) and the ticked rows (in the order ticked) are
 * two separate things, and always records, never positions. New rows end both, unless `key` names the field by which
 * the current row is found again. A filter or another page ends the current row that it hides; ticked rows stay.
 */
@Component({
  selector: 'app-data-grid',
  imports: [NodataImageComponent],
  template: `
    @if (engine() && !loading() && !rows().length) {
      <app-nodata-image class="none" [class.above-totals]="totals()">
        <ng-content>{{ emptyMessage() }}</ng-content>
      </app-nodata-image>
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
  /** Said in place of rows, where there are none; for more than words, put it inside. */
  readonly emptyMessage = input('No rows');
  readonly loading = input(false);
  /** While the rows may be old ones, their buttons do nothing. Where no others came, what changes nothing goes on. */
  readonly isStale = input(false);
  readonly failed = input(false);
  readonly ticks = input<'none' | 'one' | 'many' | 'all'>('none');
  /** Why a row can't be ticked, told at each attempt. With such a rule, only 'all' has a box for all rows. */
  readonly findTickError = input<(row: T) => string | undefined>();
  readonly pageSizes = input<number[]>();
  readonly totals = input<T>();
  readonly key = input<Key<T>>();
  /**
   * For a list that never rests, the field that tells its rows apart. Rows that are new objects take their places, and
   * only they cost work; the order, the filter, the current row and the scroll position stay.
   */
  readonly live = input<keyof T>();
  /** The order in which the page hands over the rows. When it changes, sorting by a heading ends. */
  readonly rowOrder = input<unknown>();
  /** For a page that shows the list again as it was left. */
  readonly viewState = input<GridViewState>({});
  /** Those of the rows that a search has found. Ticked rows stay ticked while they are out of sight. */
  readonly searchResults = input<readonly T[]>();
  /** For a list that is loaded. */
  readonly runAction = input<RunAction<T>>(async (rows, _, act, allow) => (!allow || (await allow(rows))) && act(rows));

  /** Phones have no room for a row of column filters. */
  readonly filters = input<FilterPlacement>(phoneLayout.matches ? 'menu' : 'row');

  readonly current = model<T>();
  readonly ticked = model<readonly T[]>([]);

  private readonly watchedColumns = computed(() => this.columns().map(column => this.watched(column)));
  protected readonly engine = signal<GridEngine<T> | undefined>(undefined);

  constructor() {
    void this.open();
    effect(() => {
      const rows = this.rows();
      if (this.live()) return;
      untracked(() => {
        const [key, former] = [this.key(), this.current()];
        const id = former && rowId(former, key);
        const isThere = (row: T) => rows.includes(row);
        // Some are chosen already for what goes on with them.
        if (!former || !isThere(former))
          this.current.set(id === undefined ? undefined : rows.find(row => rowId(row, key) === id));
        if (!this.ticked().every(isThere)) this.ticked.set([]);
      });
    });
    // A list whose answer has just come is back on the page only then, and the grid takes its measures there.
    afterRenderEffect(() =>
      this.engine()?.show(this.watchedColumns(), this.emptyCells(), this.rows(), untracked(this.current)),
    );
    afterRenderEffect(() => this.engine()?.orderBy(this.rowOrder()));
    afterRenderEffect(() => this.engine()?.showOnly(this.searchResults()));
    afterRenderEffect(() => this.engine()?.showTotals(this.totals()));
    afterRenderEffect(() => this.engine()?.showLoading(this.loading()));
    // Whoever chooses or lets go of rows from outside does so on screen too.
    afterRenderEffect(() => this.engine()?.showCurrent(this.current()));
    afterRenderEffect(() => this.engine()?.showTicked(this.ticked()));
  }

  /** The rows as they are seen now: filtered and sorted, those of all pages. */
  displayedRows() {
    return this.engine()?.shown() ?? this.rows();
  }

  /** For whoever works with the keyboard, when the list has come anew. Tells whether there is a row for it. */
  restoreFocus() {
    return !!this.engine()?.goBack();
  }

  private async open() {
    let left = false;
    inject(DestroyRef).onDestroy(() => {
      left = true;
      this.engine()?.close();
    });
    const { GridEngine } = await import('./grid-engine');
    if (left) return;
    const make = () =>
      new GridEngine<T>(this.host, {
        columns: this.watchedColumns(),
        empty: this.emptyCells(),
        rows: this.rows(),
        live: this.live(),
        ticks: this.ticks(),
        pageSizes: this.pageSizes() ?? [100, 200, 500, 1000],
        filters: this.filters(),
        refuse: this.findTickError(),
        onRefused: reason => void this.dialogs.showConfirm(reason),
        order: this.rowOrder(),
        place: this.viewState(),
        isAsHighAsRows: !!this.popup,
        onCurrent: row => this.current.set(row),
        onMenu: (row, buttons) => this.offer(row, buttons),
        onTicked: rows => this.ticked.set(rows),
      });
    this.engine.set(onPage(this.host, make));
  }

  /** A pressed button makes its row the current one before it acts. */
  private watched(column: Column<T>): Column<T> {
    if (isField(column)) return column;
    const once = exclusiveRunner();
    const press = async (row: T) => {
      if (mustWait(column, this.isStale(), this.failed())) return;
      this.current.set(row);
      const allow = async ([seen]: readonly T[]) => {
        const refusal = column.findRowError?.(seen);
        if (refusal) void this.dialogs.showConfirm(refusal);
        const ask = typeof column.ask === 'function' ? column.ask(seen) : column.ask;
        return !refusal && this.questions.confirmAction(column.button, this.nameOf(seen), { ...column, ask });
      };
      await this.runAction()([row], column, ([present]) => column.press(present), allow);
    };
    return { ...column, press: row => void once(row, () => press(row)) };
  }

  private offer(row: T, buttons: readonly ButtonColumn<T>[]) {
    this.current.set(row);
    const entries = buttons.map(({ button, removes, press }) => ({ label: button, removes, run: () => press(row) }));
    void this.menus.open(this.nameOf(row), entries);
  }

  private nameOf(row: T) {
    return rowName(row, this.columns(), this.emptyCells());
  }
}

/**
 * A list that waits for its first answer is not on the page yet. The grid takes its measures when it is made, and would
 * lay out all rows again for each one that it learns later. So it is made where it will be about as wide.
 */
function onPage<V>(element: HTMLElement, make: () => V) {
  if (element.isConnected) return make();
  const waiting = element.getRootNode() as ChildNode;
  const places = document.querySelectorAll('main, app-popup .content');
  (places[places.length - 1] ?? document.body).append(waiting);
  try {
    return make();
  } finally {
    waiting.remove();
  }
}
