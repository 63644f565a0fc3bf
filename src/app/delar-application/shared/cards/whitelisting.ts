import { inject } from '@angular/core';
import { Answers, Expected } from '@app/blocks/answers';
import { Column } from '@app/blocks/data-grid/column';
import { get } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';

/** The numbers that may send a SIM text messages. */
export interface SmsWhitelist {
  iccidno: string;
  sim: string;
  /** How many changes are left this month. */
  availableattempts: string;
  whitelistnumber1: string;
  whitelistnumber2: string;
  whitelistnumber3: string;
  whitelistnumber4: string;
}

/** Where a SIM may send data. The keys hold a typographic apostrophe. */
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

/** What the provider did with a SIM. */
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
  { field: 'iccidno', title: 'ICCID No', width: 180 },
  { field: 'sim', title: '  SIM  ', width: 140 },
  { field: 'availableattempts', title: 'Available Attempts', width: 150, kind: 'number' },
  { field: 'whitelistnumber1', title: 'Whitelist Number 1', width: 160 },
  { field: 'whitelistnumber2', title: 'Whitelist Number 2', width: 160 },
  { field: 'whitelistnumber3', title: 'Whitelist Number 3', width: 160 },
  { field: 'whitelistnumber4', title: 'Whitelist Number 4', width: 160 },
];

export const dataWhitelistColumns: Column<DataWhitelist>[] = [
  { field: 'iccidno', title: 'ICCID No', width: 180 },
  { field: 'sim', title: '  SIM  ', width: 140 },
  { field: 'ordertype', title: 'Order Type', width: 140 },
  { field: 'groupname', title: 'Associated Group', width: 160 },
  { field: 'IP’s/Domain/URL’s1', title: 'IP’s/Domain/URL’s1', width: 180 },
  { field: 'IP’s/Domain/URL’s2', title: 'IP’s/Domain/URL’s2', width: 180 },
  { field: 'IP’s/Domain/URL’s3', title: 'IP’s/Domain/URL’s3', width: 180 },
  { field: 'IP’s/Domain/URL’s4', title: 'IP’s/Domain/URL’s4', width: 180 },
];

export const simOrderColumns: Column<SimOrder>[] = [
  { field: 'iccidno', title: 'ICCID No', width: 180 },
  { field: 'sim', title: '  Sim  ', width: 140 },
  { field: 'ordertype', title: 'Order Type', width: 140 },
  { field: 'eventtime', title: 'Date and Time', width: 160, kind: 'date' },
  { field: 'planname', title: 'Plan Name', width: 140 },
  { field: 'status', title: 'Status', width: 110 },
  { field: 'description', title: 'Description', width: 220 },
];

export const whitelistPaths = {
  sms: '/whitelisting/smswhitelisting',
  data: '/whitelisting/datawhitelisting',
  orders: '/whitelisting/activewhitelisting',
};

/** Asks how a SIM is whitelisted with its provider. The user reads why there are no rows. */
export function whitelisting() {
  const answers = inject(Answers);
  const ask =
    <T>(path: string) =>
    (simno: string, shown?: Pick<Expected<T[]>, 'isWanted' | 'loader' | 'silence'>) =>
      answers.send<T[]>(get(path, { simno }), {
        accepted: { when: (rows, refusal) => isRecordList(rows) && !refusal, say: '' },
        refused: { 'Invalid SIM Number.': 'Invalid ICCID or SIM Number' },
        ...shown,
        harmless: true,
      });
  return {
    sms: ask<SmsWhitelist>(whitelistPaths.sms),
    data: ask<DataWhitelist>(whitelistPaths.data),
    orders: ask<SimOrder>(whitelistPaths.orders),
  };
}
