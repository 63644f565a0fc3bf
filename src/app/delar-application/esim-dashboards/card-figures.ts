import { inject } from '@angular/core';
import { map } from 'rxjs';
import { excelFile } from '@app/blocks/grid-export';
import { Column } from '@app/blocks/data-grid/column';
import { Table } from '@app/blocks/list-page/table';
import { serverResource, listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import type { DealerLogin } from '@app/services/session/login-response';
import { manufacturer } from '@app/services/session/manufacturer';
import { DealerLists } from '../shared/dealers/dealer-lists';

/** The stages of a card, by the servers' keys. */
export const stages = {
  CA: 'Activation',
  RE1: 'Renewal 1',
  RE2: 'Renewal 2',
  RE3: 'Renewal 3',
  RE4: 'Renewal 4',
  RE5: 'Renewal 5',
  Total: 'Total',
};
export type Stage = keyof typeof stages;
export type StageCounts = Record<Stage, number>;

/** Whose cards are asked for, and of which days. */
export interface Asked {
  dealer: string;
  fromdate: string;
  todate: string;
}

export interface CardDevice {
  serviceprovider: string;
  imei: string;
  iccidno1: string;
  sim1: string;
  sim2: string;
  plateno: string;
  companyname: string;
  contactno: string;
  cardactivationdate: string;
  cardenddate: string;
  cardstatus: string;
  dealername: string;
}

const columns: Column<CardDevice>[] = [
  { field: 'serviceprovider', title: 'Service Provider', centred: true },
  { field: 'imei', title: 'IMEI No', centred: true, rowHeader: true },
  { field: 'iccidno1', title: 'ICCID No 1', centred: true },
  { field: 'sim1', title: 'Sim 1', centred: true },
  { field: 'sim2', title: 'Sim 2', centred: true },
  { field: 'plateno', title: 'Plate No', centred: true },
  { field: 'companyname', title: 'Company Name', centred: true },
  { field: 'contactno', title: 'Contact No', centred: true },
  { field: 'cardactivationdate', title: 'Card Activation Date', kind: 'date', centred: true },
  { field: 'cardenddate', title: 'Card End Date', kind: 'date', centred: true },
  { field: 'cardstatus', title: 'Cardstatus', centred: true },
];
const dealerColumn: Column<CardDevice> = { field: 'dealername', title: 'Dealer Name', centred: true };

/** Nobody counts these as figures. */
export const noFigure = { text: '---', alsoEmpty: [0, ','] };

/** Only the maker's company sees the cards of others. */
const isMakers = ({ companyId }: DealerLogin) => companyId === manufacturer.companyId;

/** Whose cards the user sees before he chooses a dealer, if he can. */
export function ownCards() {
  const { dealer } = inject(DealerSession);
  return isMakers(dealer) ? 'All' : dealer.companyId;
}

/** Whose cards there are to choose from. */
export function cardDealers() {
  const lists = inject(DealerLists);
  const canChoose = isMakers(inject(DealerSession).dealer);
  const all = serverResource(
    () => (canChoose ? lists.esimDealers().pipe(map(ids => ids && ['All', ...ids])) : undefined),
    [],
  );
  return { canChoose, all };
}

interface Figures {
  /** The paths of the counts and of the devices behind them. */
  counts: string;
  devices: string;
  /** What the devices are exported as. */
  title: string;
  asked: () => Asked | undefined;
  stage: () => Stage | undefined;
}

/** How many cards there are at each stage, and the devices at one of them. Neither waits for the other. */
export function cardFigures({ asked, stage, ...paths }: Figures) {
  const server = inject(Server);
  const canChoose = isMakers(inject(DealerSession).dealer);

  const counts = serverResource<Partial<StageCounts>>(() => {
    const query = asked();
    return query && server.record<Partial<StageCounts>>(get(paths.counts, { ...query }));
  }, {});
  const devices = listResource<CardDevice>(() => {
    const [query, status] = [asked(), stage()];
    if (!query || !status) return undefined;
    const { dealer, ...days } = query;
    return get(paths.devices, { dealer, status, ...days });
  });
  const table: Table<CardDevice> = {
    rows: devices,
    prompt: `Choose ${canChoose ? 'a dealer and ' : ''}a period to see the cards.`,
    emptyMessage: 'No cards',
    emptyCells: noFigure,
    columns: canChoose ? [...columns, dealerColumn] : columns,
    exports: [excelFile(paths.title)],
  };
  return { counts, table };
}
