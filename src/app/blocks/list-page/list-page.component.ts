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
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Dialogs } from '@app/services/dialogs';
import { formatCount } from '@app/services/numbers';
import { phoneLayout } from '@app/services/phone/device';
import { ResourceStatusComponent } from '../resource-status/resource-status.component';
import { reloadWhenStale } from '../server-actions';
import { CardListComponent } from '../card/card-list.component';
import { dashes, shortListLength, mustWait, rowName } from '../data-grid/column';
import { DataGridComponent } from '../data-grid/data-grid.component';
import { GridExporter, ListExport } from '../grid-export';
import {
  ScreenReaderMessageComponent,
  rowCountMessage,
} from '../screen-reader-message/screen-reader-message.component';
import { Menus } from '../menus';
import { exclusiveRunner } from '../exclusive-runner';
import { isEnabled, Overlays } from '../overlays';
import { PageSearchComponent } from '../page-search/page-search.component';
import { PageComponent } from '../page/page.component';
import { PopupComponent } from '../popup/popup.component';
import { Questions } from '../questions';
import { Saving } from '../record-form/saving';
import { SheetChooserComponent } from '../sheet/sheet-chooser.component';
import { ButtonAction } from './action';
import { chosenRows } from './chosen-rows';
import { resolveValue, Table } from './table';
import { Tool, toolbar } from './tools';

const no = signal(false);

/** These names of actions end a sentence. Many others, such as "History", don't. */
const verbs = ['Edit', 'Delete', 'Remove', 'Replace'];

/** A list that nobody has asked for yet. */
const nothingAsked = {
  loaded: no,
  loading: no,
  failed: no,
  reload: () => undefined,
  markStale: () => undefined,
  ensureFresh: () => Promise.resolve(true),
};
const given = { ...nothingAsked, loaded: signal(true) };

/**
 * A page with a list: heading, the form that adds and edits its records (`app-record-form`), what can be done, a search
 * form where the page has one (marked `search`), and the grid, or cards on phones. The page says only what is its own.
 * With `popup` the same stands in a popup, and with `part` among others on a page.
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
      <app-page fills [heading]="heading()" [back]="back()">
        <ng-content select="[bar]" ngProjectAs="[bar]" />
        @if (hasCards() && (search() || rows().length > handful)) {
          <app-page-search bar label="Search" [(text)]="search" />
        }
        <ng-container ngProjectAs="[bar]" [ngTemplateOutlet]="menu" />
        <ng-container [ngTemplateOutlet]="list" />
      </app-page>
    }
    <ng-template #list>
      <app-screen-reader-message [text]="heard()" />
      <ng-content select="app-record-form" />
      <div class="tools">
        @if (part()) {
          <h2>{{ heading() }}</h2>
          <ng-container [ngTemplateOutlet]="menu" />
        }
        <ng-content select="[search]" />
        @for (set of toolbar().sets; track $index) {
          <div class="set" role="group" [class.rests]="set.rests" [attr.aria-label]="set.name ?? 'Ticked rows'">
            <div class="name">
              @if (set.name) {
                <b>{{ set.name }}</b>
              }
              @if (set.chosen) {
                <span class="count" role="status">{{ set.chosen }}</span>
              }
            </div>
            @for (tool of set.tools; track tool.label) {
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
        @if (ticked().length && !isPhone && !toolbar().sets.length) {
          <span class="count" role="status">{{ toolbar().ticked }}</span>
        }
      </div>
      <app-resource-status
        fills
        [of]="retried()"
        [prompt]="of().prompt ?? ''"
        failureMessage="The list could not be loaded."
      >
        @if (hasCards()) {
          <app-card-list
            [rows]="rows()"
            [options]="cards()!"
            [loading]="answer().loading()"
            [class.rests]="isOld() && !!cards()!.press"
            [columns]="columns()"
            [emptyCells]="empty()"
            [emptyMessage]="none()"
            [search]="search()"
          />
        } @else {
          <app-data-grid
            [rows]="rows()"
            [searchResults]="only()"
            [totals]="totals()"
            [key]="of().deselectOnReload ? undefined : of().key"
            [runAction]="choice.act"
            [loading]="answer().loading()"
            [isStale]="isOld()"
            [failed]="answer().failed()"
            [columns]="columns()"
            [emptyCells]="empty()"
            [emptyMessage]="none()"
            [ticks]="of().ticks ?? 'none'"
            [pageSizes]="of().pageSizes"
            [findTickError]="of().findTickError"
            [(current)]="current"
            [(ticked)]="ticked"
          />
        }
      </app-resource-status>
      @if (ticked().length && isPhone) {
        <div class="tools">
          <span class="count" role="status">{{ toolbar().ticked }}</span>
          @for (tool of toolbar().forTicked; track tool.label) {
            <ng-container [ngTemplateOutlet]="button" [ngTemplateOutletContext]="{ tool }" />
          }
        </div>
      }
    </ng-template>
    <ng-template #menu>
      @if (toolbar().menu.length) {
        <button type="button" class="icon-button" aria-label="More" [disabled]="menuWaits()" (click)="openMenu()">
          <ion-icon name="ellipsis-vertical" aria-hidden="true" />
        </button>
      }
    </ng-template>
    <ng-template #button let-tool="tool">
      <ion-button
        class="tool"
        [class.main]="tool.primary"
        [class.removes]="tool.removes"
        [fill]="tool.primary ? 'solid' : 'outline'"
        [disabled]="tool.isWaiting"
        (click)="use(tool)"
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
    '(focusin)': 'note($event.target)',
    '(keydown)': 'follow("key")',
    '(pointerdown)': 'follow("pointer")',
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
  private readonly once = exclusiveRunner();

  readonly heading = input.required<string>();
  readonly of = input.required<Table<T>>();
  readonly popup = input(false, { transform: booleanAttribute });
  readonly part = input(false, { transform: booleanAttribute });
  /** Where the back arrow leads, if not to the page before. */
  readonly back = input<string>();

  readonly current = model<T>();
  readonly ticked = model<readonly T[]>([]);

  private readonly grid = viewChild<DataGridComponent<T>>(DataGridComponent);

  /** There the tools for ticked rows stand beneath the list, so that no row moves from under the next tap. */
  protected readonly isPhone = phoneLayout.matches;
  protected readonly hasCards = computed(() => this.isPhone && !!this.of().card);

  protected readonly handful = shortListLength;
  protected readonly search = signal('');

  private readonly source = computed(() => resolveValue(this.of().rows));
  protected readonly answer = computed(() => {
    const rows = this.source();
    if (!rows) return nothingAsked;
    return 'reload' in rows ? rows : given;
  });
  /** Where the list did not come for an action, another try keeps the rows that are still as people chose them. */
  protected readonly retried = computed(() => ({
    ...this.answer(),
    reload: () => void this.choice.ensureFresh(),
  }));
  /**
   * After a change the rows are old ones until the list has come again: whoever edited one of them would take the change
   * back. That begins while the change is on its way, from a form above the list or a popup that was left.
   */
  protected readonly isOld = computed(() => {
    const { loaded, loading, failed } = this.answer();
    return loaded() && (loading() || failed() || this.saving.isSaving());
  });
  protected readonly rows = computed(() => {
    const rows = this.source() ?? [];
    return 'reload' in rows ? rows.value() : rows;
  });
  private readonly foundNothing = computed(() => {
    const rows = this.source();
    return !!rows && 'reload' in rows && !!rows.foundNothing?.();
  });
  protected readonly heard = computed(() => {
    const { loaded, loading, failed } = this.answer();
    return loaded() && !loading() && !failed() && !this.foundNothing() ? rowCountMessage(this.rows()) : '';
  });
  protected readonly only = computed(() => this.of().searchResults?.());
  protected readonly totals = computed(() => this.of().totals?.());
  protected readonly columns = computed(() => resolveValue(this.of().columns));
  /** In a wide popup, few columns would stand far apart. */
  protected readonly popupSize = computed(() => ([1, 2, 3].includes(this.columns().length) ? 'medium' : 'large'));
  protected readonly empty = computed(() => resolveValue(this.of().emptyCells) ?? dashes);
  protected readonly none = computed(() => resolveValue(this.of().emptyMessage) ?? 'No rows');
  protected readonly choice = chosenRows<T>({
    answer: this.answer,
    rows: this.rows,
    look: () => ({ key: this.of().key, columns: this.columns(), empty: this.empty() }),
    current: this.current,
    ticked: this.ticked,
    ifUnchanged: () => !!this.of().actions?.some(action => 'onTicked' in action && action.ifUnchanged),
  });

  protected readonly cards = computed(() => {
    const { card } = this.of();
    const press = card?.press;
    if (!press) return card;
    const edit = (row: T) => this.isOld() || this.choice.act([row], { edits: true }, ([present]) => press(present));
    return { ...card, press: (row: T) => void this.once(card, () => edit(row)) };
  });

  protected readonly toolbar = computed(() => {
    const { actions, exports, actionGroups } = this.of();
    const { loaded, loading, failed } = this.answer();
    const row = this.current();
    return toolbar(
      { actions, exports: resolveValue(exports), sets: actionGroups },
      {
        isPhone: this.isPhone,
        hasCards: this.hasCards(),
        loaded: loaded(),
        loading: loading(),
        failed: failed(),
        isOld: this.isOld(),
        ticked: this.ticked().length,
        current: row && this.nameOf(row),
      },
    );
  });

  /** The tool or cell that has the focus, or lost it by having to wait or with its row. */
  private used?: HTMLElement;
  /** What the list was last used with. */
  private means?: 'key' | 'pointer';

  protected readonly menuWaits = computed(() => this.toolbar().menu.some(({ isWaiting }) => isWaiting));

  constructor() {
    // After a change the list loads again. Should it not come, nobody asks for the same twice.
    effect(() => this.answer().loading() && !this.choice.isRefreshing() && this.ticked.set([]));
    reloadWhenStale(
      {
        reload: () => this.answer().reload(),
        markStale: () => this.answer().markStale(),
        ensureFresh: () => this.choice.ensureFresh(),
      },
      () => this.answer().loaded(),
    );
    afterRenderEffect(() => {
      // Without a row many tools have to wait.
      this.current();
      // The button itself takes a moment until it can be used again.
      if (!this.isOld() && this.used) requestAnimationFrame(() => void this.goBack());
    });
  }

  protected note(target: EventTarget | null) {
    this.used = target instanceof HTMLElement && target.matches('ion-button.tool, .ag-cell') ? target : undefined;
  }

  protected follow(means: 'key' | 'pointer') {
    this.means = means;
  }

  /** Whoever works with the keyboard goes on from there. */
  private async goBack() {
    if (!(await this.overlays.hasLostFocus(this.host))) return;
    const tools = [...this.host.querySelectorAll('ion-button.tool')];
    const used = tools.find(tool => tool === this.used && isEnabled(tool));
    if (!used && (this.means !== 'key' || this.grid()?.restoreFocus())) return;
    (used ?? tools.find(isEnabled))?.shadowRoot?.querySelector('button')?.focus({ preventScroll: true });
  }

  protected openMenu() {
    const choices = this.toolbar().menu.map(tool => ({ ...tool, run: () => this.use(tool) }));
    // The menu may hide the row that it acts on.
    const row = choices.some(({ action }) => 'onRow' in action) ? this.current() : undefined;
    void this.menus.open(row ? `${this.heading()}: ${this.nameOf(row)}` : this.heading(), choices);
  }

  protected use({ action }: Tool<T>) {
    void this.once(action, () =>
      'kind' in action
        ? this.exporter.save(this.rowsFor(action), this.columns(), action, this.empty())
        : this.start(action),
    );
  }

  private rowsFor({ kind }: ListExport<T>) {
    if (this.foundNothing()) return [];
    return (kind === 'paper' && this.grid()?.displayedRows()) || this.rows();
  }

  private async start(action: ButtonAction<T>) {
    if ('run' in action) {
      if (await this.questions.confirmAction(action.label, '', action)) action.run();
      return;
    }
    // A menu may have been opened before.
    if (mustWait(action, this.isOld(), this.answer().failed())) return;
    const chosen = this.chosenFor(action);
    if (!chosen) return;
    const isOnRow = 'onRow' in action;
    const allow = async (rows: readonly T[]) => {
      const ask = typeof action.ask === 'function' ? action.ask(rows[0]) : action.ask;
      const what = isOnRow ? this.nameOf(rows[0]) : formatCount(rows.length, 'row');
      const isAllowed = await this.questions.confirmAction(action.label, what, { ...action, ask });
      if (!isAllowed && isOnRow) action.onCancel?.();
      return isAllowed;
    };
    const act = (rows: readonly T[]) => (isOnRow ? action.onRow(rows[0]) : action.onTicked(rows));
    await this.choice.act(chosen, action, act, allow);
  }

  /** The rows that are chosen for an action. Where there are none, the user reads so. */
  private chosenFor(action: Exclude<ButtonAction<T>, { run: unknown }>) {
    if ('onTicked' in action) {
      if (this.ticked().length) return this.ticked();
    } else {
      const row = this.current() ?? (action.orFirstRow ? this.rows().at(0) : undefined);
      if (row) return [row];
    }
    const what = verbs.includes(action.label) ? ` to ${action.label.toLowerCase()}` : '';
    void this.dialogs.presentToast(action.noRowMessage ?? `Please select a row${what}`);
    return undefined;
  }

  private nameOf(row: T) {
    return rowName(row, this.columns(), this.empty());
  }
}
