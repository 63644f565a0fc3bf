import { inject } from '@angular/core';
import { searchResource, SearchField } from '@app/blocks/list-page/search-resource';
import { get, Query } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { manufacturer } from '@app/services/session/manufacturer';

/** The search fields. These names are also the parameters of the request. */
type CardEntry = 'dealer' | 'iccid' | 'imei';

interface CardSearchOptions<K extends string> {
  /** The request that lists all cards while the search fields are empty. */
  fullList: { path: string; query?: Query };
  searchPath: string;
  nothingFoundMessage: string;
  extraFields?: Record<K, SearchField>;
}

/** Creates a search for cards to renew, which lists all cards when the page opens. */
export function createCardSearch<T extends object, K extends string = never>({
  fullList,
  searchPath,
  nothingFoundMessage,
  extraFields,
}: CardSearchOptions<K>) {
  const server = inject(Server);
  const { companyId } = manufacturer;
  const isManufacturer = inject(DealerSession).dealer.companyId === companyId;
  const dealerField: SearchField = {
    label: 'Distributor',
    choices: () => server.loadChoicesByKey(get('/sensorise/getDealer'), 'dealerid'),
  };
  const fields = {
    // Only the manufacturer sees the cards of several dealers.
    ...(isManufacturer && { dealer: dealerField }),
    iccid: { label: 'ICCID', kind: 'number' },
    imei: { label: 'IMEI', kind: 'number' },
    ...extraFields,
  } as Record<CardEntry | K, SearchField<CardEntry | K>>;

  const cards = searchResource<T, CardEntry | K>({
    fields,
    request: entries => {
      const isSearching = Object.values(entries).some(Boolean);
      if (!isSearching) return get(fullList.path, { companyid: companyId, ...fullList.query });
      // Dealers have no field for the dealer, but the server needs the key.
      const { dealer = '', ...otherEntries } = entries;
      return get(searchPath, { companyid: companyId, dealer, ...otherEntries });
    },
    nothingFoundMessage,
  });
  // The fields are still empty, so this loads the full list.
  cards.search();
  return cards;
}
