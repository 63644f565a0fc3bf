import { Component, computed, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { BatchEntry } from '../renewal-batch';

/** Lists the cards that were just sent for renewal. */
@Component({
  selector: 'app-sensorise-list',
  imports: [ListPage],
  template: `<app-list-page popup heading="Sent for renewal" [table]="cards()" />`,
})
export class SensoriseListComponent {
  readonly value = input.required<readonly BatchEntry[]>();
  private readonly sentCards = this.value;

  protected readonly cards = computed((): Table<BatchEntry> => ({
    rows: this.sentCards(),
    columns: [{ field: 'iccid', title: 'ICCID NO' }],
  }));
}
