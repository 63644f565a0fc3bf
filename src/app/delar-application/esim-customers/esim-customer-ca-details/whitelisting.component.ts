import { Component, inject, input, InputSignal, Type } from '@angular/core';
import { Outcome } from '@app/blocks/server-actions';
import { Column, EmptyCells } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { EsimDevice } from '../../shared/cards/esim-device';
import {
  DataWhitelist,
  dataWhitelistColumns,
  SimOrder,
  simOrderColumns,
  SmsWhitelist,
  smsWhitelistColumns,
  createWhitelistLoaders,
} from '../../shared/cards/whitelisting';

/** Changes the title of the `sim` column, which is in capitals on other pages. */
const named = <T extends { sim: string }>(columns: Column<T>[]) =>
  columns.map(column => ('field' in column && column.field === 'sim' ? { ...column, title: '  Sim  ' } : column));

const emptyCells: EmptyCells = { text: '--' };

@Component({
  selector: 'app-sms-whitelisting',
  imports: [ListPage],
  template: `<app-list-page popup heading="SMS whitelisting" [table]="table" />`,
})
export class SmsWhitelistingComponent {
  readonly value = input.required<SmsWhitelist[]>();
  protected readonly table: Table<SmsWhitelist> = { rows: this.value, emptyCells, columns: named(smsWhitelistColumns) };
}

@Component({
  selector: 'app-data-whitelisting',
  imports: [ListPage],
  template: `<app-list-page popup heading="Data whitelisting" [table]="table" />`,
})
export class DataWhitelistingComponent {
  readonly value = input.required<DataWhitelist[]>();
  protected readonly table: Table<DataWhitelist> = {
    rows: this.value,
    emptyCells,
    columns: named(dataWhitelistColumns),
  };
}

@Component({
  selector: 'app-active-whitelisting',
  imports: [ListPage],
  template: `<app-list-page popup heading="Active whitelisting" [table]="table" />`,
})
export class ActiveWhitelistingComponent {
  readonly value = input.required<SimOrder[]>();
  protected readonly table: Table<SimOrder> = { rows: this.value, emptyCells, columns: simOrderColumns };
}

/**
 * Creates functions that load the whitelisting of a device's second SIM number and show it in a popup. They return
 * 'refused' if it could not be loaded.
 */
export function simWhitelisting() {
  const popups = inject(Popups);
  const { sms, data, orders } = createWhitelistLoaders();
  const show =
    <T>(ask: (simno: string) => Promise<Outcome<T[]>>, popup: Type<{ value: InputSignal<T[]> }>) =>
    async ({ sim2 }: EsimDevice) => {
      const { accepted, value } = await ask(sim2);
      return accepted ? popups.open(popup, { value }) : 'refused';
    };
  return {
    sms: show(sms, SmsWhitelistingComponent),
    data: show(data, DataWhitelistingComponent),
    orders: show(orders, ActiveWhitelistingComponent),
  };
}
