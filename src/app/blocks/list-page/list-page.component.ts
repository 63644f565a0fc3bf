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
import { counted } from '@app/services/numbers';
import { phoneLayout } from '@app/services/phone/device';
import { AnswerComponent } from '../answer/answer.component';
import { whenUnsure } from '../answers';
import { CardListComponent } from '../card/card-list.component';
import { dashes, handful, hasToWait, nameOf } from '../data-grid/column';
import { DataGridComponent } from '../data-grid/data-grid.component';
import { GridExporter, ListExport } from '../grid-export';
import { HeardComponent, rowsListed } from '../heard/heard.component';
import { Menus } from '../menus';
import { onceAtATime } from '../once-at-a-time';
import { isFree, Overlays } from '../overlays';
import { PageSearchComponent } from '../page-search/page-search.component';
import { PageComponent } from '../page/page.component';
import { PopupComponent } from '../popup/popup.component';
import { Questions } from '../questions';
import { Saving } from '../record-form/saving';
import { SheetChooserComponent } from '../sheet/sheet-chooser.component';
import { ButtonAction } from './action';
import { chosenRows } from './chosen-rows';
import { now, Table } from './table';
import { Tool, toolbar } from './tools';

const no = signal(false);

/** These names of actions end a sentence. Many others, such as "History", don't. */
const verbs = ['Edit', 'Delete', 'Remove', 'Replace'];

/** A list that nobody has asked for yet. */
const nothingAsked = {
  known: no,
  loading: no,
  failed: no,
  reload: () => undefined,
  age: () => undefined,
  renew: () => Promise.resolve(true),
};
const given = { ...nothingAsked, known: signal(true) };

/**
 * A page with a list: heading, the form that adds and edits its records (`app-record-form`), what can be done, a search
 * form where the page has one (marked `search`), and the grid, or cards on phones. The page says only what is its own.
 * With `popup` the same stands in a popup, and with `part` among others on a page.
 */
@Component({
  selector: 'app-list-page',
  imports: [
    AnswerComponent,
    CardListComponent,
    DataGridComponent,
    HeardComponent,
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
        @if (hasCards() && (search() || rows().length > handful)) {
          <app-page-search bar label="Search" [(text)]="search" />
        }
        <ng-container ngProjectAs="[bar]" [ngTemplateOutlet]="menu" />
        <ng-container [ngTemplateOutlet]="list" />
      </app-page>
    }
    <ng-template #list>
      <app-heard [text]="heard()" />
      <ng-content select="app-record-form" />
      <div class="tools">
        @if (part()) {
          <h2>{{ heading() }}</h2>
          <ng-container [ngTemplateOutlet]="menu" />
        }
        <ng-content select="[search]" />
        @for (set of toolbar().sets; track $index) {
          <div
            class="set"
            role="group"
            [class.main]="set.isMain"
            [class.rests]="set.rests"
            [attr.aria-label]="set.name ?? 'Ticked rows'"
          >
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
      <app-answer fills [of]="retried()" [first]="of().first ?? ''" failure="The list was not loaded.">
        @if (hasCards()) {
          <app-card-list
            [rows]="rows()"
            [look]="cards()!"
            [loading]="answer().loading()"
            [class.rests]="isOld() && !!cards()!.press"
            [columns]="columns()"
            [empty]="empty()"
            [none]="none()"
            [search]="search()"
          />
        } @else {
          <app-data-grid
            [rows]="rows()"
            [only]="only()"
            [totals]="totals()"
            [key]="of().forgets ? undefined : of().key"
            [act]="choice.act"
            [loading]="answer().loading()"
            [rests]="isOld()"
            [failed]="answer().failed()"
            [columns]="columns()"
            [empty]="empty()"
            [none]="none()"
            [ticks]="of().ticks ?? 'none'"
            [pageSizes]="of().pageSizes"
            [refuse]="of().refuse"
            [(current)]="current"
            [(ticked)]="ticked"
          />
        }
      </app-answer>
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
        [class.main]="tool.main"
        [class.rests]="tool.rests"
        [class.file]="'kind' in tool.does"
        [class.removes]="tool.removes"
        [fill]="tool.main ? 'solid' : 'outline'"
        [disabled]="tool.waits"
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
  private readonly once = onceAtATime();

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

  protected readonly handful = handful;
  protected readonly search = signal('');

  private readonly source = computed(() => now(this.of().rows));
  protected readonly answer = computed(() => {
    const rows = this.source();
    if (!rows) return nothingAsked;
    return 'reload' in rows ? rows : given;
  });
  /** Where the list did not come for an action, another try keeps the rows that are still as people chose them. */
  protected readonly retried = computed(() => ({
    ...this.answer(),
    reload: () => void this.choice.renew(),
  }));
  /**
   * After a change the rows are old ones until the list has come again: whoever edited one of them would take the change
   * back. That begins while the change is on its way, from a form above the list or a popup that was left.
   */
  protected readonly isOld = computed(() => {
    const { known, loading, failed } = this.answer();
    return known() && (loading() || failed() || this.saving.isUnderWay());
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
    const { known, loading, failed } = this.answer();
    return known() && !loading() && !failed() && !this.foundNothing() ? rowsListed(this.rows()) : '';
  });
  protected readonly only = computed(() => this.of().only?.());
  protected readonly totals = computed(() => this.of().totals?.());
  protected readonly columns = computed(() => now(this.of().columns));
  /** In a wide popup, few columns would stand far apart. */
  protected readonly popupSize = computed(() => ([1, 2, 3].includes(this.columns().length) ? 'medium' : 'large'));
  protected readonly empty = computed(() => now(this.of().empty) ?? dashes);
  protected readonly none = computed(() => now(this.of().none) ?? 'No rows');
  protected readonly choice = chosenRows<T>({
    answer: this.answer,
    rows: this.rows,
    look: () => ({ key: this.of().key, columns: this.columns(), empty: this.empty() }),
    current: this.current,
    ticked: this.ticked,
    decides: () => !!this.of().actions?.some(action => 'onTicked' in action && action.decides),
  });

  protected readonly cards = computed(() => {
    const { card } = this.of();
    const press = card?.press;
    if (!press) return card;
    const edit = (row: T) => this.isOld() || this.choice.act([row], { edits: true }, ([present]) => press(present));
    return { ...card, press: (row: T) => void this.once(card, () => edit(row)) };
  });

  protected readonly toolbar = computed(() => {
    const { actions, exports, sets } = this.of();
    const { known, loading, failed } = this.answer();
    const row = this.current();
    return toolbar(
      { actions, exports: now(exports), sets },
      {
        isPhone: this.isPhone,
        hasCards: this.hasCards(),
        known: known(),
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

  protected readonly menuWaits = computed(() => this.toolbar().menu.some(({ waits }) => waits));

  constructor() {
    // After a change the list loads again. Should it not come, nobody asks for the same twice.
    effect(() => this.answer().loading() && !this.choice.isRenewing() && this.ticked.set([]));
    whenUnsure(
      {
        reload: () => this.answer().reload(),
        age: () => this.answer().age(),
        renew: () => this.choice.renew(),
      },
      () => this.answer().known(),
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
    const used = tools.find(tool => tool === this.used && isFree(tool));
    if (!used && (this.means !== 'key' || this.grid()?.goBack())) return;
    (used ?? tools.find(isFree))?.shadowRoot?.querySelector('button')?.focus({ preventScroll: true });
  }

  protected openMenu() {
    const choices = this.toolbar().menu.map(tool => ({ ...tool, run: () => this.use(tool) }));
    // The menu may hide the row that it acts on.
    const row = choices.some(({ does }) => 'onRow' in does) ? this.current() : undefined;
    void this.menus.open(row ? `${this.heading()}: ${this.nameOf(row)}` : this.heading(), choices);
  }

  protected use({ does }: Tool<T>) {
    void this.once(does, () =>
      'kind' in does ? this.exporter.save(this.rowsFor(does), this.columns(), does, this.empty()) : this.start(does),
    );
  }

  private rowsFor({ kind }: ListExport<T>) {
    if (this.foundNothing()) return [];
    return (kind === 'paper' && this.grid()?.shown()) || this.rows();
  }

  private async start(action: ButtonAction<T>) {
    if ('run' in action) {
      if (await this.questions.allow(action.label, '', action)) action.run();
      return;
    }
    // A menu may have been opened before.
    if (hasToWait(action, this.isOld(), this.answer().failed())) return;
    const chosen = this.chosenFor(action);
    if (!chosen) return;
    const isOnRow = 'onRow' in action;
    const allow = async (rows: readonly T[]) => {
      const ask = typeof action.ask === 'function' ? action.ask(rows[0]) : action.ask;
      const what = isOnRow ? this.nameOf(rows[0]) : counted(rows.length, 'row');
      const isAllowed = await this.questions.allow(action.label, what, { ...action, ask });
      if (!isAllowed && isOnRow) action.left?.();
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
      const row = this.current() ?? (action.orFirst ? this.rows().at(0) : undefined);
      if (row) return [row];
    }
    const what = verbs.includes(action.label) ? ` to ${action.label.toLowerCase()}` : '';
    void this.dialogs.presentToast(action.missing ?? `Please select a row${what}`);
    return undefined;
  }

  private nameOf(row: T) {
    return nameOf(row, this.columns(), this.empty());
  }
}
