import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  model,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Dialogs } from '@app/services/dialogs';
import { formatCount } from '@app/services/numbers';
import { phoneLayout } from '@app/services/phone/device';
import { warnAboutMissingKeys } from '@app/services/server/response-warnings';
import { ResourceStatusComponent } from '../resource-status/resource-status.component';
import { followListUpdates } from '../server-actions';
import { CardListComponent } from '../card/card-list.component';
import { dashes, shortListLength, getColumnFields, mustWaitForRefresh, getRowName } from '../data-grid/column';
import { DataGridComponent } from '../data-grid/data-grid.component';
import { GridExporter, ListExport } from '../grid-export';
import {
  ScreenReaderMessageComponent,
  rowCountMessage,
} from '../screen-reader-message/screen-reader-message.component';
import { Menus } from '../menus';
import { createExclusiveRunner } from '../exclusive-runner';
import { isEnabled, Overlays } from '../overlays';
import { PageSearchComponent } from '../page-search/page-search.component';
import { PageComponent } from '../page/page.component';
import { PopupComponent } from '../popup/popup.component';
import { Questions } from '../questions';
import { Saving } from '../record-form/saving';
import { SheetChooserComponent } from '../sheet/sheet-chooser.component';
import { ButtonAction, RowAction } from './action';
import { createRowActions } from './row-actions';
import { resolveValue, Table } from './table';
import { buildToolbar, Tool } from './tools';

const constantSignal = (value: boolean) => signal(value).asReadonly();

/**
 * Labels that complete the message "Please select a row to …". For other actions, such as "History", it just says
 * "Please select a row".
 */
const verbLabels = ['Edit', 'Delete', 'Remove', 'Replace'];

/** Placeholder resource for when nothing has been requested. */
const idleResource = {
  loaded: constantSignal(false),
  loading: constantSignal(false),
  failed: constantSignal(false),
  reload: () => undefined,
  markStale: () => undefined,
  ensureFresh: () => Promise.resolve(true),
};
/** Placeholder resource for pages that provide the rows themselves. */
const loadedResource = { ...idleResource, loaded: constantSignal(true) };

/**
 * A page with a list: a heading, buttons for the actions and exports of its `Table`, and a grid. Phones show cards
 * instead of the grid if the table has a `card`. Set `popup` to show the list in a popup, or `part` if it's one of
 * several parts of a page.
 *
 * You can also project an `app-record-form`, and elements marked `search`, which go into the toolbar.
 */
@Component({
  selector: 'app-list-page',
  imports: [
    ResourceStatusComponent,
    CardListComponent,
    DataGridComponent,
    ScreenReaderMessageComponent,
    IonButton,
    IonIcon,
    NgTemplateOutlet,
    PageComponent,
    PageSearchComponent,
    PopupComponent,
    SheetChooserComponent,
  ],
  template: `
    @if (popup()) {
      <app-popup fills [size]="popupSize()" [heading]="heading()">
        <ng-container ngProjectAs="[bar]" [ngTemplateOutlet]="menu" />
        <ng-container [ngTemplateOutlet]="list" />
      </app-popup>
    } @else if (part()) {
      <ng-container [ngTemplateOutlet]="list" />
    } @else {
      <app-page fills class="list" [heading]="heading()" [back]="back()">
        <ng-content select="[bar]" ngProjectAs="[bar]" />
        @if (hasCards() && (search() || rows().length > shortListLength)) {
          <app-page-search bar label="Search" [(text)]="search" />
        }
        <ng-container ngProjectAs="[bar]" [ngTemplateOutlet]="menu" />
        <ng-container [ngTemplateOutlet]="list" />
      </app-page>
    }
    <ng-template #list>
      <app-screen-reader-message [text]="screenReaderMessage()" />
      <ng-content select="app-record-form" />
      <div class="tools">
        @if (part()) {
          <h2>{{ heading() }}</h2>
          <ng-container [ngTemplateOutlet]="menu" />
        }
        <ng-content select="[search]" />
        @for (group of toolbar().groups; track $index) {
          <div
            class="set"
            role="group"
            [class.main]="group.isPrimary"
            [class.rests]="group.lacksSelection"
            [attr.aria-label]="group.name ?? 'Ticked rows'"
          >
            <div class="name">
              @if (group.name) {
                <b>{{ group.name }}</b>
              }
              @if (group.selectionText) {
                <span class="count" role="status">{{ group.selectionText }}</span>
              }
            </div>
            @for (tool of group.tools; track tool.label) {
              <ng-container [ngTemplateOutlet]="button" [ngTemplateOutletContext]="{ tool }" />
            }
          </div>
        }
        @for (upload of toolbar().uploads; track upload) {
          <app-sheet-chooser [upload]="upload" />
        }
        @for (tool of toolbar().tools; track tool.label) {
          <ng-container [ngTemplateOutlet]="button" [ngTemplateOutletContext]="{ tool }" />
        }
        @if (ticked().length && !isPhone && !toolbar().groups.length) {
          <span class="count" role="status">{{ toolbar().tickedText }}</span>
        }
      </div>
      <app-resource-status
        fills
        [resource]="retryableResource()"
        [prompt]="table().prompt ?? ''"
        failureMessage="The list could not be loaded."
      >
        @if (hasCards()) {
          <app-card-list
            [rows]="rows()"
            [options]="cardOptions()!"
            [loading]="resource().loading()"
            [class.rests]="isStale() && !!cardOptions()!.onClick"
            [columns]="columns()"
            [emptyCells]="emptyCells()"
            [emptyMessage]="emptyMessage()"
            [search]="search()"
          />
        } @else {
          <app-data-grid
            [rows]="rows()"
            [searchResults]="searchResults()"
            [totals]="totals()"
            [key]="table().key"
            [runAction]="rowActions.run"
            [loading]="resource().loading()"
            [isStale]="isStale()"
            [failed]="resource().failed()"
            [columns]="columns()"
            [emptyCells]="emptyCells()"
            [emptyMessage]="emptyMessage()"
            [ticks]="table().ticks ?? 'none'"
            [pageSizes]="table().pageSizes"
            [findTickError]="table().findTickError"
            [(current)]="current"
            [(ticked)]="ticked"
          />
        }
      </app-resource-status>
      @if (ticked().length && isPhone) {
        <div class="tools">
          <span class="count" role="status">{{ toolbar().tickedText }}</span>
          @for (tool of toolbar().toolsNeedingTicks; track tool.label) {
            <ng-container [ngTemplateOutlet]="button" [ngTemplateOutletContext]="{ tool }" />
          }
        </div>
      }
    </ng-template>
    <ng-template #menu>
      @if (toolbar().menu.length) {
        <button type="button" class="icon-button" aria-label="More" [disabled]="isMenuDisabled()" (click)="openMenu()">
          <ion-icon name="ellipsis-vertical" aria-hidden="true" />
        </button>
      }
    </ng-template>
    <ng-template #button let-tool="tool">
      <ion-button
        class="tool"
        [class.main]="tool.primary"
        [class.rests]="tool.lacksSelection"
        [class.file]="'kind' in tool.action"
        [class.destructive]="tool.isDestructive"
        [fill]="tool.primary ? 'solid' : 'outline'"
        [disabled]="tool.isDisabled"
        (click)="runTool(tool)"
      >
        @if (tool.icon) {
          <ion-icon slot="start" [name]="tool.icon" aria-hidden="true" />
        }
        {{ tool.label }}
      </ion-button>
    </ng-template>
  `,
  host: {
    '[class.part]': 'part()',
    '(focusin)': 'rememberFocus($event.target)',
    '(keydown)': 'lastInput = "key"',
    '(pointerdown)': 'lastInput = "pointer"',
  },
  styleUrl: './list-page.component.css',
})
export class ListPage<T extends object> {
  private readonly dialogs = inject(Dialogs);
  private readonly exporter = inject(GridExporter);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly menus = inject(Menus);
  private readonly overlays = inject(Overlays);
  private readonly questions = inject(Questions);
  private readonly saving = inject(Saving);
  private readonly runExclusively = createExclusiveRunner();

  readonly heading = input.required<string>();
  readonly table = input.required<Table<T>>();
  readonly popup = input(false, { transform: booleanAttribute });
  readonly part = input(false, { transform: booleanAttribute });
  /**
   * URL that the back arrow opens. By default, it returns to the previous page, or to the start page if there is none.
   */
  readonly back = input<string>();

  readonly current = model<T>();
  readonly ticked = model<readonly T[]>([]);

  private readonly grid = viewChild<DataGridComponent<T>>(DataGridComponent);

  /**
   * On phones, the buttons for ticked rows are below the list, so that the rows don't move when these buttons appear.
   */
  protected readonly isPhone = phoneLayout.matches;
  protected readonly hasCards = computed(() => this.isPhone && !!this.table().card);

  protected readonly shortListLength = shortListLength;
  protected readonly search = signal('');

  /** The rows, or the resource that loads them. `undefined` if nothing has been requested. */
  private readonly rowsOrResource = computed(() => resolveValue(this.table().rows));
  protected readonly resource = computed(() => {
    const rowsOrResource = this.rowsOrResource();
    if (!rowsOrResource) return idleResource;
    return 'reload' in rowsOrResource ? rowsOrResource : loadedResource;
  });
  /**
   * The resource for the "Try again" button. Unlike a plain reload, retrying keeps the user's selection where possible.
   */
  protected readonly retryableResource = computed(() => ({
    ...this.resource(),
    reload: () => void this.rowActions.refreshList(),
  }));
  /**
   * Whether the rows may be out of date: during a reload, after a failed one, or while a form on this page is being
   * saved. Editing a stale row would undo the latest change.
   */
  protected readonly isStale = computed(() => {
    const { loaded, loading, failed } = this.resource();
    return loaded() && (loading() || failed() || this.saving.isSaving());
  });
  protected readonly rows = computed(() => {
    const rowsOrResource = this.rowsOrResource() ?? [];
    return 'reload' in rowsOrResource ? rowsOrResource.value() : rowsOrResource;
  });
  /**
   * Whether the last search ended with a message instead of results, because it was refused or found nothing. The list
   * may still be showing older rows. Without a `nothingFoundMessage`, this is `false` even if the search found nothing.
   */
  private readonly foundNothing = computed(() => {
    const rowsOrResource = this.rowsOrResource();
    return !!rowsOrResource && 'reload' in rowsOrResource && !!rowsOrResource.foundNothing?.();
  });
  protected readonly screenReaderMessage = computed(() => {
    const { loaded, loading, failed } = this.resource();
    const isUpToDate = loaded() && !loading() && !failed() && !this.foundNothing();
    return isUpToDate ? rowCountMessage(this.rows()) : '';
  });
  protected readonly searchResults = computed(() => this.table().searchResults?.());
  protected readonly totals = computed(() => this.table().totals?.());
  protected readonly columns = computed(() => resolveValue(this.table().columns));
  /** A list with only a few columns would look too spread out in a large popup. */
  protected readonly popupSize = computed(() => ([1, 2, 3].includes(this.columns().length) ? 'medium' : 'large'));
  protected readonly emptyCells = computed(() => resolveValue(this.table().emptyCells) ?? dashes);
  protected readonly emptyMessage = computed(() => resolveValue(this.table().emptyMessage) ?? 'No rows');
  protected readonly rowActions = createRowActions<T>({
    resource: this.resource,
    rows: this.rows,
    naming: () => ({ key: this.table().key, columns: this.columns(), emptyCells: this.emptyCells() }),
    current: this.current,
    ticked: this.ticked,
    untickChangedRows: () => !!this.table().actions?.some(action => 'onTicked' in action && action.cancelIfRowsChanged),
  });

  protected readonly cardOptions = computed(() => {
    const { card } = this.table();
    const onClick = card?.onClick;
    if (!onClick) return card;
    const openCard = async (row: T) => {
      if (!this.isStale())
        await this.rowActions.run({
          rows: [row],
          change: { refreshRowsFirst: true },
          run: ([latestRow]) => onClick(latestRow),
        });
    };
    return { ...card, onClick: (row: T) => void this.runExclusively(card, () => openCard(row)) };
  });

  protected readonly toolbar = computed(() => {
    const { actions, exports, actionGroups } = this.table();
    const { loaded, loading, failed } = this.resource();
    const currentRow = this.current();
    return buildToolbar(
      { actions, exports: resolveValue(exports), actionGroups },
      {
        isPhone: this.isPhone,
        hasCards: this.hasCards(),
        loaded: loaded(),
        loading: loading(),
        failed: failed(),
        isStale: this.isStale(),
        tickedCount: this.ticked().length,
        currentRowName: currentRow && this.getName(currentRow),
      },
    );
  });

  /**
   * The last focused element, if it's a toolbar button or a cell. It may have lost the focus since, because it was
   * disabled or removed.
   */
  private lastFocused?: HTMLElement;
  protected lastInput?: 'key' | 'pointer';

  protected readonly isMenuDisabled = computed(() => this.toolbar().menu.some(({ isDisabled }) => isDisabled));

  constructor() {
    // Untick all rows when the list reloads, for example after a change. Otherwise, the user could accidentally repeat
    // the change.
    effect(() => {
      const isReloading = this.resource().loading() && !this.rowActions.isRefreshing();
      if (!isReloading) return;
      this.ticked.set([]);
      // Deselect the current row right away rather than after the reload, because the user may select another one in
      // the meantime.
      if (untracked(this.table).deselectOnReload) this.current.set(undefined);
    });
    effect(() => {
      const isFromServer = this.resource() !== loadedResource;
      if (isFromServer) warnAboutMissingKeys(this.rows(), getColumnFields(this.columns()));
    });
    followListUpdates(
      {
        reload: () => this.resource().reload(),
        markStale: () => this.resource().markStale(),
        ensureFresh: () => this.rowActions.refreshList(),
      },
      { isShown: () => this.resource().loaded() },
    );
    afterRenderEffect(() => {
      // Read the current row, so that this also runs when it changes. In lists with `actionGroups`, some buttons are
      // disabled without one.
      this.current();
      // Wait a frame, because `ion-button` enables the actual button inside it a moment later.
      if (!this.isStale() && this.lastFocused) requestAnimationFrame(() => void this.restoreFocus());
    });
  }

  protected rememberFocus(target: EventTarget | null) {
    const isToolOrCell = target instanceof HTMLElement && target.matches('ion-button.tool, .ag-cell');
    this.lastFocused = isToolOrCell ? target : undefined;
  }

  /**
   * If the focused element was disabled or removed, moves the focus to the last used toolbar button. If that isn't
   * possible, keyboard users return to the grid, or to the first enabled button if the list is empty.
   */
  private async restoreFocus() {
    if (!(await this.overlays.hasLostFocus(this.host))) return;
    const enabledTools = [...this.host.querySelectorAll('ion-button.tool')].filter(isEnabled);
    const focusTool = (tool?: Element) => tool?.shadowRoot?.querySelector('button')?.focus({ preventScroll: true });
    const lastUsedTool = enabledTools.find(tool => tool === this.lastFocused);
    if (lastUsedTool) {
      focusTool(lastUsedTool);
      return;
    }
    const isKeyboardUser = this.lastInput === 'key';
    if (!isKeyboardUser) return;
    const isRowFocused = this.grid()?.restoreFocus();
    if (!isRowFocused) focusTool(enabledTools.at(0));
  }

  protected openMenu() {
    const entries = this.toolbar().menu.map(tool => ({ ...tool, run: () => this.runTool(tool) }));
    // Include the name of the current row in the heading, because the menu may cover the row itself.
    const hasRowAction = entries.some(({ action }) => 'onRow' in action);
    const currentRow = hasRowAction ? this.current() : undefined;
    const heading = currentRow ? `${this.heading()}: ${this.getName(currentRow)}` : this.heading();
    void this.menus.open(heading, entries);
  }

  protected runTool({ action }: Tool<T>) {
    void this.runExclusively(action, () => ('kind' in action ? this.export(action) : this.runAction(action)));
  }

  private export(listExport: ListExport<T>) {
    return this.exporter.export(this.findRowsToExport(listExport), this.columns(), listExport, this.emptyCells());
  }

  private findRowsToExport({ kind }: ListExport<T>) {
    if (this.foundNothing()) return [];
    // Printouts match the grid's current filters and sort order. There may be no grid on phones, which can show cards
    // instead.
    const displayedRows = kind === 'paper' ? this.grid()?.displayedRows() : undefined;
    return displayedRows ?? this.rows();
  }

  private async runAction(action: ButtonAction<T>) {
    if ('run' in action) {
      const isConfirmed = await this.questions.confirmAction(action.label, '', action);
      if (isConfirmed) action.run();
    } else {
      await this.runRowAction(action);
    }
  }

  private async runRowAction(action: RowAction<T>) {
    // The list may have become stale while the user had the menu open.
    if (mustWaitForRefresh(action, this.isStale(), this.resource().failed())) return;
    const chosenRows = this.findChosenRows(action);
    if (!chosenRows) {
      this.askForRow(action);
      return;
    }
    await this.rowActions.run({
      rows: chosenRows,
      change: action,
      confirm: rows => this.confirmRowAction(action, rows),
      run: rows => ('onRow' in action ? action.onRow(rows[0]) : action.onTicked(rows)),
    });
  }

  private async confirmRowAction(action: RowAction<T>, rows: readonly T[]) {
    const isOnRow = 'onRow' in action;
    const subject = isOnRow ? this.getName(rows[0]) : formatCount(rows.length, 'row');
    const confirmation = typeof action.confirmation === 'function' ? action.confirmation(rows[0]) : action.confirmation;
    const isConfirmed = await this.questions.confirmAction(action.label, subject, { ...action, confirmation });
    if (!isConfirmed && isOnRow) action.onCancel?.();
    return isConfirmed;
  }

  /**
   * Returns the rows that an action should run on: the ticked rows or the current one. Returns `undefined` if there are
   * none.
   */
  private findChosenRows(action: RowAction<T>): readonly T[] | undefined {
    if ('onTicked' in action) return this.ticked().length ? this.ticked() : undefined;
    const fallbackRow = action.orFirstRow ? this.rows().at(0) : undefined;
    const chosenRow = this.current() ?? fallbackRow;
    return chosenRow && [chosenRow];
  }

  private askForRow({ label, noRowMessage }: RowAction<T>) {
    const purpose = verbLabels.includes(label) ? ` to ${label.toLowerCase()}` : '';
    void this.dialogs.presentToast(noRowMessage ?? `Please select a row${purpose}`);
  }

  private getName(row: T) {
    return getRowName(row, this.columns(), this.emptyCells());
  }
}
