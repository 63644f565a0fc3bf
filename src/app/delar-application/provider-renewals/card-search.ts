import { inject } from '@angular/core';
import { searchResource, SearchField } from '@app/blocks/list-page/search-resource';
import { get, Query } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { manufacturer } from '@app/services/session/manufacturer';

/** They are sent by these names. */
type CardEntry = 'dealer' | 'iccid' | 'imei';

interface CardSearch<K extends string> {
  /** What is asked while nothing is entered. */
  all: { path: string; query?: Query };
  found: string;
  none: string;
  /** What else the cards are searched for by. */
  further?: Record<K, SearchField>;
}

/** Finds cards that are to be renewed. All are listed at first, and none after a request that took some of them. */
export function cardSearch<T extends object, K extends string = never>({
  all,
  found,
  none: nothingFoundMessage,
  further,
}: CardSearch<K>) {
  const server = inject(Server);
  const distributor = {
    label: 'Distributor',
    choices: () => server.choicesByKey(get('/sensorise/getDealer'), 'dealerid'),
  };
  const isMaker = inject(DealerSession).dealer.companyId === manufacturer.companyId;
  const companyid = manufacturer.companyId;

  const cards = searchResource<T, CardEntry | K>({
    fields: {
      ...(isMaker && { dealer: distributor }),
      iccid: { label: 'ICCID', kind: 'number' },
      imei: { label: 'IMEI', kind: 'number' },
      ...further,
    } as Record<CardEntry | K, SearchField<CardEntry | K>>,
    request: entries =>
      Object.values(entries).some(Boolean)
        ? get(found, Object.assign({ companyid, dealer: '' }, entries))
        : get(all.path, { companyid, ...all.query }),
    nothingFoundMessage,
  });
  cards.search();
  return cards;
}
