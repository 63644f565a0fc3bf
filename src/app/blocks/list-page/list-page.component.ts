import { DecimalPipe, NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, effect, inject, input, model, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Dialogs } from '@app/services/dialogs';
import { Latest } from '@app/services/latest';
import { phoneLayout } from '@app/services/phone/device';
import { AnswerComponent } from '../answer/answer.component';
import { CardListComponent, CardLook } from '../card/card-list.component';
import { Column, dashes, EmptyCells, nameOf } from '../data-grid/column';
import { DataGridComponent } from '../data-grid/data-grid.component';
import { GridExporter, ListExport } from '../grid-export';
import { MenuChoice, Menus } from '../menus';
import { PageComponent } from '../page/page.component';
import { PopupComponent } from '../popup/popup.component';
import { Questions, removal } from '../questions';
import { SheetChooserComponent } from '../sheet/sheet-chooser.component';
import { Action, ActionSets, ButtonAction } from './action';

const no = signal(false);

/** A list that nobody has asked for yet. */
const nothingAsked = { known: no, loading: no, failed: no, reload: () => undefined };
const given = { ...nothingAsked, known: signal(true) };

const beginsByItself = (action: Action<never>) => 'run' in action || 'upload' in action;

/** A button of the toolbar, or an entry of its menu. */
interface Tool extends MenuChoice {
  main?: boolean;
  waits?: boolean;
}

/**
 * A page with a list: heading, the form that adds and edits its records (`app-record-form`), what can be done, a search
 * form where the page has one (marked `search`), and the grid, or cards on phones. The page says only what is its own.
 * With `popup` the same stands in a popup.
 */
@Component({
  selector: 'app-list-page',
  imports: [
    AnswerComponent,
    CardListComponent,
    DataGridComponent,
    DecimalPipe,
    IonButton,
    IonIcon,
    NgTemplateOutlet,
    PageComponent,
    PopupComponent,
    SheetChooserComponent,
  ],
  template: `
    @if (popup()) {
      <app-popup fills size="large" [heading]="heading()"><ng-container [ngTemplateOutlet]="list" /></app-popup>
    } @else {
      <app-page fills [heading]="heading()" [back]="back()">
        <ng-content select="[bar]" ngProjectAs="[bar]" />
        <ng-container [ngTemplateOutlet]="list" />
      </app-page>
    }
    <ng-template #list>
      <ng-content select="app-record-form" />
      <div class="tools">
        <ng-content select="[search]" />
        @for (upload of uploads(); track upload) {
          <app-sheet-chooser [upload]="upload" />
        }
        @for (set of toolSets(); track $index) {
          <div class="set" role="group" [attr.aria-label]="set.name">
            <div class="name">
              <b>{{ set.name }}</b>
              @if (set.chosen) {
                <span class="count" role="status">{{ set.chosen }}</span>
              }
            </div>
            @for (tool of set.tools; track tool.label) {
              <ng-container [ngTemplateOutlet]="button" [ngTemplateOutletContext]="{ tool }" />
            }
          </div>
        }
        @for (tool of tools(); track tool.label) {
          <ng-container [ngTemplateOutlet]="button" [ngTemplateOutletContext]="{ tool }" />
        }
        @if (folded().length) {
          <button type="button" class="icon-button" aria-label="More" (click)="menus.open(heading(), folded())">
            <ion-icon name="ellipsis-vertical" aria-hidden="true" />
          </button>
        }
        @if (ticked().length && !isPhone && !toolSets().length) {
          <ng-container [ngTemplateOutlet]="selected" />
        }
      </div>
      <app-answer [of]="answer()" [first]="first()" failure="The list was not loaded.">
        @if (hasCards()) {
          <app-card-list
            [rows]="shownRows()"
            [look]="card()!"
            [columns]="columns()"
            [empty]="empty()"
            [none]="none()"
          />
        } @else {
          <app-data-grid
            [rows]="shownRows()"
            [only]="only()"
            [totals]="totals()"
            [key]="key()"
            [loading]="answer().loading()"
            [columns]="columns()"
            [empty]="empty()"
            [none]="none()"
            [ticks]="ticks()"
            [refuse]="refuse()"
            [(current)]="current"
            [(ticked)]="ticked"
          />
        }
      </app-answer>
      @if (ticked().length && isPhone) {
        <div class="tools"><ng-container [ngTemplateOutlet]="selected" /></div>
      }
    </ng-template>
    <ng-template #selected>
      <span class="count" role="status">{{ ticked().length | number }} selected</span>
      @for (tool of forTicked(); track tool.label) {
        <ng-container [ngTemplateOutlet]="button" [ngTemplateOutletContext]="{ tool }" />
      }
    </ng-template>
    <ng-template #button let-tool="tool">
      <ion-button
        class="tool"
        [class.main]="tool.main"
        [class.removes]="tool.removes"
        [fill]="tool.main ? 'solid' : 'outline'"
        [disabled]="tool.waits"
        (click)="tool.run()"
      >
        @if (tool.icon) {
          <ion-icon slot="start" [name]="tool.icon" aria-hidden="true" />
        }
        {{ tool.label }}
      </ion-button>
    </ng-template>
  `,
  styleUrl: './list-page.component.css',
})
export class ListPage<T extends object> {
  private readonly dialogs = inject(Dialogs);
  private readonly exporter = inject(GridExporter);
  private readonly questions = inject(Questions);
  protected readonly menus = inject(Menus);

  readonly heading = input.required<string>();
  /** What a request brings, or rows that the page has already. Without any there is no grid yet. */
  readonly rows = input.required<Latest<readonly T[]> | readonly T[] | undefined>();
  readonly columns = input.required<readonly Column<T>[]>();
  readonly actions = input<readonly Action<T>[]>([]);
  /** Puts the many actions of a page in order, by what they work on. Phones have their menu. */
  readonly sets = input<ActionSets>();
  readonly exports = input<readonly ListExport<T>[]>([]);
  /** Phones show the records so, in place of a grid. */
  readonly card = input<CardLook<T>>();
  readonly empty = input<EmptyCells>(dashes);
  /** Said in place of rows, where there are none. */
  readonly none = input('No rows');
  /** What will stand here, and what to choose or type for it. */
  readonly first = input('');
  readonly ticks = input<'none' | 'one' | 'many'>('none');
  readonly refuse = input<(row: T) => string | undefined>();
  /** Those of the rows that a search has found. */
  readonly only = input<readonly T[]>();
  readonly totals = input<T>();
  /** Finds the current row again after a reload. */
  readonly key = input<keyof T>();
  readonly popup = input(false, { transform: booleanAttribute });
  /** Where the back arrow leads, if not to the page before. */
  readonly back = input<string>();

  readonly current = model<T>();
  readonly ticked = model<readonly T[]>([]);

  /** There the tools for ticked rows stand beneath the list, so that no row moves from under the next tap. */
  protected readonly isPhone = phoneLayout.matches;
  protected readonly hasCards = computed(() => this.isPhone && !!this.card());

  protected readonly answer = computed(() => {
    const rows = this.rows();
    if (!rows) return nothingAsked;
    return 'reload' in rows ? rows : given;
  });
  protected readonly shownRows = computed(() => {
    const rows = this.rows() ?? [];
    return 'reload' in rows ? rows.value() : rows;
  });

  /** Until then there is nothing to act on, and no file to write. */
  private readonly isAsked = computed(() => {
    const { known, loading, failed } = this.answer();
    return known() || loading() || failed();
  });
  private readonly shownActions = computed(() =>
    this.actions().filter(action => (!action.when || action.when()) && (this.isAsked() || beginsByItself(action))),
  );
  protected readonly uploads = computed(() =>
    this.shownActions().flatMap(action => ('upload' in action ? [action.upload] : [])),
  );
  /** What acts on ticked rows alone is out of sight before there are any. */
  protected readonly forTicked = computed(() => this.toolsFor(action => 'onTicked' in action && !action.missing));
  private readonly files = computed(() =>
    (this.isAsked() ? this.exports() : []).map((file): Tool => ({
      label: this.exports().length === 1 ? 'Export' : { sheet: 'Excel', pdf: 'PDF' }[file.kind],
      icon: 'download-outline',
      waits: this.isMissing(file),
      run: () => void this.exporter.save(this.shownRows(), this.columns(), file, this.empty()),
    })),
  );
  /** The rest of what can be done. Cards have no current row; a tap on one does what its look says. */
  private readonly standing = computed((): Tool[] => [
    ...this.toolsFor(
      action =>
        'run' in action || ('onRow' in action && !this.hasCards()) || ('onTicked' in action && !!action.missing),
    ),
    ...this.files(),
  ]);
  protected readonly toolSets = computed((): { name: string; chosen?: string; tools: Tool[] }[] => {
    const names = this.sets();
    if (!names || this.isPhone) return [];
    const [ticked, row] = [this.ticked().length, this.current()];
    const waiting = (tools: Tool[], waits: boolean) => tools.map(tool => ({ ...tool, waits }));
    return [
      { name: names.list, tools: [...this.toolsFor(action => 'run' in action), ...this.files()] },
      {
        name: names.ticked,
        chosen: ticked ? `${ticked} ticked` : 'Tick some rows',
        tools: waiting(
          this.toolsFor(action => 'onTicked' in action),
          !ticked,
        ),
      },
      {
        name: names.row,
        chosen: row ? nameOf(row, this.columns(), this.empty()) : 'Click a row',
        tools: waiting(
          this.toolsFor(action => 'onRow' in action),
          !row,
        ),
      },
    ].filter(({ tools }) => tools.length);
  });
  /** Phones show what people come for, and the rest as a menu. */
  private readonly folds = computed(() => this.isPhone && this.standing().filter(({ main }) => !main).length > 1);
  protected readonly tools = computed(() =>
    this.toolSets().length ? [] : this.standing().filter(({ main }) => main || !this.folds()),
  );
  protected readonly folded = computed(() =>
    this.standing().filter(({ main, waits }) => this.folds() && !main && !waits),
  );

  constructor() {
    // After a change the list loads again. Should it not come, nobody asks for the same twice.
    effect(() => this.answer().loading() && this.ticked.set([]));
  }

  /** A list that did not come is not an empty one, and no file may look so. */
  private isMissing({ columns }: ListExport<T>) {
    const { known, loading, failed } = this.answer();
    return failed() || (loading() && !known() && !columns);
  }

  private toolsFor(isMeant: (action: Action<T>) => boolean) {
    return this.shownActions()
      .filter(isMeant)
      .map((action): Tool => {
        const { label, icon, main, removes } = action as ButtonAction<T>;
        return { label, icon, main, removes, run: () => void this.start(action as ButtonAction<T>) };
      });
  }

  private async start(action: ButtonAction<T>) {
    const ready = this.ready(action);
    if (!ready) return;
    const question = action.ask ?? (action.removes ? removal(action.label, ready.what) : undefined);
    if (!question || (await this.questions.ask(question))) ready.go();
  }

  /** What the action will do, and with what; a missing choice is told to the user instead. */
  private ready(action: ButtonAction<T>) {
    if ('run' in action) return { what: '', go: action.run };
    if ('onRow' in action) {
      const row = this.current();
      if (row) return { what: nameOf(row, this.columns(), this.empty()), go: () => action.onRow(row) };
    } else {
      const rows = this.ticked();
      if (rows.length)
        return { what: `${rows.length} ${rows.length === 1 ? 'row' : 'rows'}`, go: () => action.onTicked(rows) };
    }
    // Many actions have names that make no sentence.
    const missing = this.sets() ? 'Please select a row' : `Please select a row to ${action.label.toLowerCase()}`;
    void this.dialogs.presentToast(action.missing ?? missing);
    return undefined;
  }
}
