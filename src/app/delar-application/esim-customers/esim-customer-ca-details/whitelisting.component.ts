/*
 * Loads the whitelists or orders for an eSIM device and shows each result in a popup table of its
 * own. `createWhitelistPopups` pairs each loader with the component that displays its rows, and a
 * shared helper waits for the outcome before opening the popup. The rows reach the component as
 * its `value` input, so the components load nothing themselves.
 */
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

/** Titles the `sim` column "Sim". Other pages with these whitelists spell it "SIM". */
const withSimTitle = <T extends { sim: string }>(columns: Column<T>[]) =>
  columns.map(column => ('field' in column && column.field === 'sim' ? { ...column, title: '  Sim  ' } : column));

const emptyCells: EmptyCells = { text: '--' };

@Component({
  selector: 'app-sms-whitelisting',
  imports: [ListPage],
  template: `<app-list-page popup heading="SMS whitelisting" [table]="table" />`,
})
export class SmsWhitelistingComponent {
  readonly value = input.required<SmsWhitelist[]>();
  /**
   * `rows` gets the input signal itself, not its value. A required input can't be read while the
   * class is still being constructed: Angular throws until the input is set.
   */
  protected readonly table: Table<SmsWhitelist> = {
    rows: this.value,
    emptyCells,
    columns: withSimTitle(smsWhitelistColumns),
  };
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
    columns: withSimTitle(dataWhitelistColumns),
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
 * Creates functions that load the whitelists or orders for a device's second SIM and show them in a popup. On this
 * page, the orders are called "Active whitelisting".
 */
export function createWhitelistPopups() {
  // `inject` only works in an injection context, so call this function from a field initializer or
  // constructor. The returned functions can run later, because they use the services captured
  // here.
  const popups = inject(Popups);
  const { loadSmsWhitelist, loadDataWhitelist, loadOrders } = createWhitelistLoaders();
  // `T` ties the type of the loaded rows to the type of the popup's `value` input.
  const showInPopup = async <T>(
    pendingRows: Promise<Outcome<T[]>>,
    popup: Type<{ value: InputSignal<T[]> }>,
  ): Promise<'refused' | 'shown'> => {
    const { accepted, value: rows } = await pendingRows;
    // A refused load opens no popup, and the caller can tell from the result. An accepted but
    // empty list still opens one, with an empty table.
    if (!accepted) return 'refused';
    // Awaited, so the caller doesn't get 'shown' until `open` has resolved, and a rejection
    // reaches the caller too.
    await popups.open(popup, { value: rows });
    return 'shown';
  };
  return {
    showSmsWhitelist: ({ sim2 }: EsimDevice) => showInPopup(loadSmsWhitelist(sim2), SmsWhitelistingComponent),
    showDataWhitelist: ({ sim2 }: EsimDevice) => showInPopup(loadDataWhitelist(sim2), DataWhitelistingComponent),
    showActiveWhitelisting: ({ sim2 }: EsimDevice) => showInPopup(loadOrders(sim2), ActiveWhitelistingComponent),
  };
}
