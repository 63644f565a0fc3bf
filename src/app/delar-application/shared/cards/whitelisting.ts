import { inject } from '@angular/core';
import { noMessage, ServerActions, SubmitOptions } from '@app/blocks/server-actions';
import { Column } from '@app/blocks/data-grid/column';
import { get } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';

/** Phone numbers that are allowed to text a SIM. */
export interface SmsWhitelist {
  iccidno: string;
  sim: string;
  /** How many more times the whitelist can be changed this month. */
  availableattempts: string;
  whitelistnumber1: string;
  whitelistnumber2: string;
  whitelistnumber3: string;
  whitelistnumber4: string;
}

/** Servers that a SIM is allowed to send data to. Note the curly apostrophes in the keys. */
export interface DataWhitelist {
  iccidno: string;
  sim: string;
  ordertype: string;
  groupname: string;
  'IP’s/Domain/URL’s1': string;
  'IP’s/Domain/URL’s2': string;
  'IP’s/Domain/URL’s3': string;
  'IP’s/Domain/URL’s4': string;
}

/** An order placed with the provider for a SIM, e.g. to activate it or change its whitelist. */
export interface SimOrder {
  iccidno: string;
  sim: string;
  ordertype: string;
  eventtime: string;
  planname: string;
  status: string;
  description: string;
}

export const smsWhitelistColumns: Column<SmsWhitelist>[] = [
  { field: 'iccidno', title: 'ICCID No' },
  { field: 'sim', title: '  SIM  ' },
  { field: 'availableattempts', title: 'Available Attempts', kind: 'number' },
  { field: 'whitelistnumber1', title: 'Whitelist Number 1' },
  { field: 'whitelistnumber2', title: 'Whitelist Number 2' },
  { field: 'whitelistnumber3', title: 'Whitelist Number 3' },
  { field: 'whitelistnumber4', title: 'Whitelist Number 4' },
];

export const dataWhitelistColumns: Column<DataWhitelist>[] = [
  { field: 'iccidno', title: 'ICCID No' },
  { field: 'sim', title: '  SIM  ' },
  { field: 'ordertype', title: 'Order Type' },
  { field: 'groupname', title: 'Associated Group' },
  { field: 'IP’s/Domain/URL’s1', title: 'IP’s/Domain/URL’s1' },
  { field: 'IP’s/Domain/URL’s2', title: 'IP’s/Domain/URL’s2' },
  { field: 'IP’s/Domain/URL’s3', title: 'IP’s/Domain/URL’s3' },
  { field: 'IP’s/Domain/URL’s4', title: 'IP’s/Domain/URL’s4' },
];

export const simOrderColumns: Column<SimOrder>[] = [
  { field: 'iccidno', title: 'ICCID No' },
  { field: 'sim', title: '  Sim  ' },
  { field: 'ordertype', title: 'Order Type' },
  { field: 'eventtime', title: 'Date and Time', kind: 'date' },
  { field: 'planname', title: 'Plan Name' },
  { field: 'status', title: 'Status' },
  { field: 'description', title: 'Description' },
];

export const whitelistPaths = {
  sms: '/whitelisting/smswhitelisting',
  data: '/whitelisting/datawhitelisting',
  orders: '/whitelisting/activewhitelisting',
};

type LoadOptions<T> = Pick<SubmitOptions<T[]>, 'showMessages' | 'loader' | 'noResponseMessage'>;

/**
 * Returns functions that load a SIM's whitelists and orders. If the server sends a message instead, e.g. because the
 * SIM has no whitelist, the user sees it by default.
 */
export function createWhitelistLoaders() {
  const serverActions = inject(ServerActions);
  const loadList = <T>(path: string, simno: string, options?: LoadOptions<T>) =>
    serverActions.send<T[]>(get(path, { simno }), {
      successResponse: { isSuccess: (rows, refusalText) => isRecordList(rows) && !refusalText, message: noMessage },
      refusalMessages: { 'Invalid SIM Number.': 'Invalid ICCID or SIM Number' },
      ...options,
      isIdempotent: true,
    });
  return {
    loadSmsWhitelist: (simNumber: string, options?: LoadOptions<SmsWhitelist>) =>
      loadList(whitelistPaths.sms, simNumber, options),
    loadDataWhitelist: (simNumber: string) => loadList<DataWhitelist>(whitelistPaths.data, simNumber),
    loadOrders: (simNumber: string, options?: LoadOptions<SimOrder>) =>
      loadList(whitelistPaths.orders, simNumber, options),
  };
}
