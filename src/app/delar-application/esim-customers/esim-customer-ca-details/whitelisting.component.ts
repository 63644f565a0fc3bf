import { Component, inject, input } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { Column } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Popups } from '@app/blocks/popup/popups';
import { get } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';
import { EsimDevice } from '../../shared/esim-device';
import {
  DataWhitelist,
  dataWhitelistColumns,
  SimOrder,
  simOrderColumns,
  SmsWhitelist,
  smsWhitelistColumns,
  whitelistingPaths,
} from '../../shared/whitelisting';

/** Other screens write the heading in capitals. */
const named = <T extends { sim: string }>(columns: Column<T>[]) =>
  columns.map(column => ('field' in column && column.field === 'sim' ? { ...column, title: '  Sim  ' } : column));

@Component({
  selector: 'app-sms-whitelisting',
  imports: [ListPage],
  template: `<app-list-page
    popup
    heading="SMS whitelisting"
    [rows]="value()"
    [columns]="columns"
    [empty]="{ text: '--' }"
  />`,
})
export class SmsWhitelistingComponent {
  readonly value = input.required<SmsWhitelist[]>();
  protected readonly columns = named(smsWhitelistColumns);
}

@Component({
  selector: 'app-data-whitelisting',
  imports: [ListPage],
  template: `<app-list-page
    popup
    heading="Data whitelisting"
    [rows]="value()"
    [columns]="columns"
    [empty]="{ text: '--' }"
  />`,
})
export class DataWhitelistingComponent {
  readonly value = input.required<DataWhitelist[]>();
  protected readonly columns = named(dataWhitelistColumns);
}

@Component({
  selector: 'app-active-whitelisting',
  imports: [ListPage],
  template: `<app-list-page
    popup
    heading="Active whitelisting"
    [rows]="value()"
    [columns]="columns"
    [empty]="{ text: '--' }"
  />`,
})
export class ActiveWhitelistingComponent {
  readonly value = input.required<SimOrder[]>();
  protected readonly columns = simOrderColumns;
}

const invalid = 'Invalid ICCID or SIM Number';

/** Asks how a device's second SIM is whitelisted, and shows it. */
export function simWhitelisting() {
  const answers = inject(Answers);
  const popups = inject(Popups);
  const ask = async <T>(path: string, { sim2: simno }: EsimDevice, show: (value: T[]) => Promise<void>) => {
    const { accepted, value } = await answers.send<T[]>(get(path, { simno }), {
      accepted: { when: (answer, refusal) => isRecordList(answer) && !refusal, say: '' },
      refused: { 'Invalid SIM Number.': invalid, 'Invalid ICCID or SIM Number.': invalid },
    });
    if (!accepted) return 'refused';
    return show(value!);
  };
  return {
    sms: (device: EsimDevice) =>
      ask<SmsWhitelist>(whitelistingPaths.sms, device, value => popups.open(SmsWhitelistingComponent, { value })),
    data: (device: EsimDevice) =>
      ask<DataWhitelist>(whitelistingPaths.data, device, value => popups.open(DataWhitelistingComponent, { value })),
    orders: (device: EsimDevice) =>
      ask<SimOrder>(whitelistingPaths.orders, device, value => popups.open(ActiveWhitelistingComponent, { value })),
  };
}
