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
import { loneComma } from '../shared/lone-comma';

/** Display names of the card stages, keyed by the codes that the server uses. "Total" covers all stages. */
export const stageNames = {
  CA: 'Activation',
  RE1: 'Renewal 1',
  RE2: 'Renewal 2',
  RE3: 'Renewal 3',
  RE4: 'Renewal 4',
  RE5: 'Renewal 5',
  Total: 'Total',
};
export type Stage = keyof typeof stageNames;
export type StageCounts = Record<Stage, number>;

/** Query parameters for a dealer's cards in a date range. Use "All" as the dealer to include everyone's cards. */
export interface CardQuery {
  dealer: string;
  fromdate: string;
  todate: string;
}

export interface SimCard {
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

const cardColumns: Column<SimCard>[] = [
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
const dealerColumn: Column<SimCard> = { field: 'dealername', title: 'Dealer Name', centred: true };

export const emptyFigureCells = { text: '---', alsoEmpty: [0, loneComma] };

/** Whether the user belongs to the manufacturer, which can see all dealers' cards. */
const isManufacturer = ({ companyId }: DealerLogin) => companyId === manufacturer.companyId;

/** Returns the default dealer: "All" for the manufacturer, or the user's own company for everyone else. */
export function getInitialDealer() {
  const { dealer } = inject(DealerSession);
  return isManufacturer(dealer) ? 'All' : dealer.companyId;
}

/**
 * Loads the choices for the dealer filter. Only the manufacturer can choose a dealer, so the list stays empty for other
 * companies.
 */
export function createDealerChoices() {
  const dealerLists = inject(DealerLists);
  const canChooseDealer = isManufacturer(inject(DealerSession).dealer);
  const dealers = serverResource(() => {
    if (!canChooseDealer) return undefined;
    return dealerLists.loadEsimDealers().pipe(map(dealerIds => dealerIds && ['All', ...dealerIds]));
  }, []);
  return { canChooseDealer, dealers };
}

interface CardFiguresOptions {
  /** Endpoint that returns the number of cards at each stage. */
  countsPath: string;
  /** Endpoint that returns the cards at one stage. */
  cardsPath: string;
  exportTitle: string;
  /** Returns which cards to load, or `undefined` until the user has chosen them. */
  query: () => CardQuery | undefined;
  selectedStage: () => Stage | undefined;
}

/**
 * Loads the number of cards at each stage, and a table of the cards at the selected stage. These are separate requests,
 * so one can fail without affecting the other.
 */
export function createSimCardFigures({ countsPath, cardsPath, exportTitle, query, selectedStage }: CardFiguresOptions) {
  const server = inject(Server);
  const canChooseDealer = isManufacturer(inject(DealerSession).dealer);

  const stageCounts = serverResource<Partial<StageCounts>>(() => {
    const simCardQuery = query();
    if (!simCardQuery) return undefined;
    return server.loadRecord<Partial<StageCounts>>(get(countsPath, { ...simCardQuery }));
  }, {});

  const cards = listResource<SimCard>(() => {
    const simCardQuery = query();
    const stage = selectedStage();
    if (!simCardQuery || !stage) return undefined;
    const { dealer, fromdate, todate } = simCardQuery;
    // The server calls the stage "status".
    return get(cardsPath, { dealer, status: stage, fromdate, todate });
  });
  const cardTable: Table<SimCard> = {
    rows: cards,
    prompt: `Choose ${canChooseDealer ? 'a dealer and ' : ''}a period to see the cards.`,
    emptyMessage: 'No cards',
    emptyCells: emptyFigureCells,
    columns: canChooseDealer ? [...cardColumns, dealerColumn] : cardColumns,
    exports: [excelFile(exportTitle)],
  };

  return { stageCounts, cardTable };
}
