import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { CardListComponent, CardLook } from '@app/blocks/card/card-list.component';
import { Column, namingColumn } from '@app/blocks/data-grid/column';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { Popups } from '@app/blocks/popup/popups';
import { phoneLayout } from '@app/services/phone/device';
import { Answer, Report } from '../report';
import { RowMapComponent } from './row-map.component';
import { RowTrackPage } from './row-track.page';

/** The rows of a report: as cards on phones, else as a grid. */
@Component({
  selector: 'app-result-list',
  imports: [CardListComponent, DataGridComponent, IonIcon, RowMapComponent],
  template: `
    @if (isPhone) {
      <app-card-list [rows]="answer().rows" [columns]="answer().columns" [look]="card()" [empty]="{ text: '' }" />
    } @else {
      <app-data-grid [rows]="answer().rows" [columns]="columns()" [empty]="{ text: '' }" [(current)]="current" />
    }
    @if (place(); as place) {
      <section>
        <app-row-map [place]="place" [icon]="report().place!.icon" />
        <button type="button" class="icon-button" aria-label="Close the map" (click)="current.set(undefined)">
          <ion-icon name="close-outline" aria-hidden="true" />
        </button>
      </section>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }

    section {
      position: relative;
      flex: none;
      height: 45%;
      border-top: 1px solid var(--line);
    }

    section button {
      position: absolute;
      top: 52px;
      right: 8px;
      border: 1px solid var(--line);
      background: var(--surface);
    }
  `,
})
export class ResultListComponent {
  private readonly popups = inject(Popups);

  readonly report = input.required<Report>();
  readonly answer = input.required<Answer>();

  protected readonly isPhone = phoneLayout.matches;
  protected readonly current = linkedSignal<object | undefined>(() => (this.answer(), undefined));

  protected readonly place = computed(() => {
    const row = this.current();
    return row && this.report().place?.of(row);
  });

  private readonly track = computed(() => {
    const { track } = this.report();
    return track && ((row: object) => void this.popups.open(RowTrackPage, { report: track(row) }));
  });
  protected readonly columns = computed((): readonly Column<object>[] => {
    const press = this.track();
    return [...this.answer().columns, ...(press ? [{ button: 'Track', width: 100, press }] : [])];
  });
  protected readonly card = computed((): CardLook<object> => ({
    heading: namingColumn(this.answer().columns)!.field,
    press: this.report().place ? row => this.current.set(row) : this.track(),
  }));
}
