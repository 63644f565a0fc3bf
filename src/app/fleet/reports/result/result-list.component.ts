import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { CardListComponent, CardLook } from '@app/blocks/card/card-list.component';
import { Column, namingColumn } from '@app/blocks/data-grid/column';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { Popups } from '@app/blocks/popup/popups';
import { phoneLayout } from '@app/services/phone/device';
import { Answer, Report } from '../report';
import { RowTrackPage } from './row-track.page';

/** The rows of a report: as cards on phones, else as a grid. */
@Component({
  selector: 'app-result-list',
  imports: [CardListComponent, DataGridComponent],
  template: `
    @if (isPhone) {
      <app-card-list [rows]="answer().rows" [columns]="answer().columns" [look]="card()" [empty]="{ text: '' }" />
    } @else {
      <app-data-grid [rows]="answer().rows" [columns]="columns()" [empty]="{ text: '' }" [(current)]="current" />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
  `,
})
export class ResultListComponent {
  private readonly popups = inject(Popups);

  readonly report = input.required<Report>();
  readonly answer = input.required<Answer>();

  protected readonly isPhone = phoneLayout.matches;
  protected readonly current = linkedSignal<object | undefined>(() => (this.answer(), undefined));

  private readonly press = computed(() => {
    const { track } = this.report();
    return track && ((row: object) => void this.popups.open(RowTrackPage, { report: track(row) }));
  });
  protected readonly columns = computed((): readonly Column<object>[] => {
    const press = this.press();
    return [...this.answer().columns, ...(press ? [{ button: 'Track', width: 100, press }] : [])];
  });
  protected readonly card = computed((): CardLook<object> => ({
    heading: namingColumn(this.answer().columns)!.field,
    press: this.press(),
  }));
}
