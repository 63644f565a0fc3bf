import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, inject, input, model, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Dialogs } from '@app/services/dialogs';
import { Latest } from '@app/services/latest';
import { Column, dashes, EmptyCells } from '../data-grid/column';
import { DataGridComponent } from '../data-grid/data-grid.component';
import { GridExport, GridExporter } from '../grid-export';
import { PageComponent } from '../page/page.component';
import { PopupComponent } from '../popup/popup.component';
import { Questions } from '../questions';
import { SheetChooserComponent } from '../sheet/sheet-chooser.component';
import { Action } from './action';

/**
 * A page with a list: heading, what can be done, a search form where the page has one (marked `search`), and the
 * grid. The page says only what is its own. With `popup` the same stands in a popup.
 */
@Component({
  selector: 'app-list-page',
  imports: [
    DataGridComponent,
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
      <app-page fills [heading]="heading()" [back]="back()" (left)="left.emit()">
        <ng-content select="[bar]" ngProjectAs="[bar]" />
        <ng-container [ngTemplateOutlet]="list" />
      </app-page>
    }
    <ng-template #list>
      <div class="tools">
        <ng-content select="[search]" />
        @for (action of shownActions(); track action) {
          @if ('upload' in action) {
            <app-sheet-chooser [upload]="action.upload" />
          } @else {
            <ion-button class="tool" fill="outline" [disabled]="waits(action)" (click)="start(action)">
              @if (action.icon) {
                <ion-icon slot="start" [name]="action.icon" aria-hidden="true" />
              }
              {{ action.label }}
            </ion-button>
          }
        }
        @if (export(); as file) {
          <ion-button class="tool" fill="outline" (click)="exporter.save(shownRows() ?? [], columns(), file)">
            <ion-icon slot="start" name="download-outline" aria-hidden="true" />
            Export
          </ion-button>
        }
        @if (ticked().length) {
          <span class="count">{{ ticked().length }} selected</span>
        }
      </div>
      @if (request()?.failed()) {
        <p role="alert">
          The list was not loaded.
          <button type="button" (click)="request()!.reload()">
            <ion-icon name="refresh-outline" aria-hidden="true" /> Try again
          </button>
        </p>
      }
      @if (shownRows(); as rows) {
        <app-data-grid
          [rows]="rows"
          [only]="only()"
          [totals]="totals()"
          [key]="key()"
          [loading]="request()?.loading() ?? false"
          [columns]="columns()"
          [empty]="empty()"
          [ticks]="ticks()"
          [refuse]="refuse()"
          [(current)]="current"
          [(ticked)]="ticked"
        />
      }
    </ng-template>
  `,
  styleUrl: './list-page.component.css',
})
export class ListPage<T extends object> {
  private readonly dialogs = inject(Dialogs);
  protected readonly exporter = inject(GridExporter);
  private readonly questions = inject(Questions);

  readonly heading = input.required<string>();
  /** What a request brings, or rows that the page has already. Without any there is no grid yet. */
  readonly rows = input.required<Latest<readonly T[]> | readonly T[] | undefined>();
  readonly columns = input.required<readonly Column<T>[]>();
  readonly actions = input<readonly Action<T>[]>([]);
  readonly export = input<GridExport>();
  readonly empty = input<EmptyCells>(dashes);
  readonly ticks = input<'none' | 'one' | 'many'>('none');
  readonly refuse = input<(row: T) => string | undefined>(() => undefined);
  /** Those of the rows that a search has found. */
  readonly only = input<readonly T[]>();
  readonly totals = input<T>();
  /** Finds the current row again after a reload. */
  readonly key = input<keyof T>();
  readonly popup = input(false, { transform: booleanAttribute });
  readonly back = input(false, { transform: booleanAttribute });
  readonly left = output();

  readonly current = model<T>();
  readonly ticked = model<readonly T[]>([]);

  protected readonly shownActions = computed(() => this.actions().filter(({ when }) => !when || when()));
  protected readonly request = computed(() => {
    const rows = this.rows();
    return rows && 'reload' in rows ? rows : undefined;
  });
  protected readonly shownRows = computed(() => {
    const rows = this.rows();
    return rows && 'reload' in rows ? rows.value() : rows;
  });

  protected async start(action: Exclude<Action<T>, { upload: unknown }>) {
    const go = this.ready(action);
    if (go && (!action.ask || (await this.questions.ask(action.ask)))) go();
  }

  /** An action on ticked rows that has nothing to say about missing ones can't be pressed before there are any. */
  protected waits(action: Exclude<Action<T>, { upload: unknown }>) {
    return 'onTicked' in action && !action.missing && this.ticked().length === 0;
  }

  /** What the action will do; a missing choice is told to the user instead. */
  private ready(action: Exclude<Action<T>, { upload: unknown }>) {
    if ('run' in action) return action.run;
    if ('onRow' in action) {
      const row = this.current();
      if (row) return () => action.onRow(row);
    } else {
      const rows = this.ticked();
      if (rows.length > 0) return () => action.onTicked(rows);
    }
    void this.dialogs.presentToast(action.missing ?? `Please select a row to ${action.label.toLowerCase()}`);
    return undefined;
  }
}
