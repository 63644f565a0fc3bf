import { booleanAttribute, Component, computed, inject, input, model, output } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { CommonService } from '@app/services/common.service';
import { Latest } from '@app/services/latest';
import { Column, dashes, EmptyCells } from '../data-grid/column';
import { DataGridComponent } from '../data-grid/data-grid.component';
import { GridExport, GridExporter } from '../grid-export';
import { PageComponent } from '../page/page.component';
import { Questions } from '../questions';
import { SheetChooserComponent } from '../sheet/sheet-chooser.component';
import { Action } from './action';

/**
 * A page with a list: heading, what can be done, a search form where the page has one (marked `search`), and the
 * grid. The page says only what is its own.
 */
@Component({
  selector: 'app-list-page',
  imports: [DataGridComponent, IonButton, IonIcon, PageComponent, SheetChooserComponent],
  template: `
    <app-page fills [heading]="heading()" [back]="back()" (left)="left.emit()">
      <ng-content select="[bar]" ngProjectAs="[bar]" />
      <div class="tools">
        <ng-content select="[search]" />
        @for (action of shownActions(); track action) {
          @if ('upload' in action) {
            <app-sheet-chooser [upload]="action.upload" />
          } @else {
            <ion-button class="tool" fill="outline" (click)="start(action)">
              @if (action.icon) {
                <ion-icon slot="start" [name]="action.icon" aria-hidden="true" />
              }
              {{ action.label }}
            </ion-button>
          }
        }
        @if (export(); as file) {
          <ion-button class="tool" fill="outline" (click)="exporter.save(rows().value(), columns(), file)">
            <ion-icon slot="start" name="download-outline" aria-hidden="true" />
            Export
          </ion-button>
        }
      </div>
      <app-data-grid
        [rows]="rows().value()"
        [loading]="rows().loading()"
        [columns]="columns()"
        [empty]="empty()"
        [ticks]="ticks()"
        [refuse]="refuse()"
        [(current)]="current"
        [(ticked)]="ticked"
      />
    </app-page>
  `,
  styleUrl: './list-page.component.css',
})
export class ListPage<T extends object> {
  private readonly common = inject(CommonService);
  protected readonly exporter = inject(GridExporter);
  private readonly questions = inject(Questions);

  readonly heading = input.required<string>();
  readonly rows = input.required<Latest<readonly T[]>>();
  readonly columns = input.required<readonly Column<T>[]>();
  readonly actions = input<readonly Action<T>[]>([]);
  readonly export = input<GridExport>();
  readonly empty = input<EmptyCells>(dashes);
  readonly ticks = input<'none' | 'one' | 'many'>('none');
  readonly refuse = input<(row: T) => string | undefined>(() => undefined);
  readonly back = input(false, { transform: booleanAttribute });
  readonly left = output();

  readonly current = model<T>();
  readonly ticked = model<readonly T[]>([]);

  protected readonly shownActions = computed(() => this.actions().filter(({ when }) => !when || when()));

  protected async start(action: Exclude<Action<T>, { upload: unknown }>) {
    const go = this.ready(action);
    if (go && (!action.ask || (await this.questions.ask(action.ask)))) go();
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
    void this.common.presentToast(action.missing ?? `Please select a row to ${action.label.toLowerCase()}`);
    return undefined;
  }
}
