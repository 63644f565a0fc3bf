import { inject } from '@angular/core';
import { searchResource, SearchField } from '@app/blocks/list-page/search-resource';
import { get, Query } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { manufacturer } from '@app/services/session/manufacturer';

/** The search fields. These names are also the parameters of the request. */
type CardEntry = 'dealer' | 'iccid' | 'imei';

interface CardSearch<K extends string> {
  /** The request that lists all cards while the search fields are empty. */
  all: { path: string; query?: Query };
  found: string;
  none: string;
  /** Additional search fields. */
  further?: Record<K, SearchField>;
}

/** Creates a search for cards to renew. It lists all cards at first, and none after a request for some of them. */
export function createCardSearch<T extends object, K extends string = never>({
  all,
  found,
  none: nothingFoundMessage,
  further,
}: CardSearch<K>) {
  const server = inject(Server);
  const distributor = {
    label: 'Distributor',
    choices: () => server.loadChoicesByKey(get('/sensorise/getDealer'), 'dealerid'),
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
