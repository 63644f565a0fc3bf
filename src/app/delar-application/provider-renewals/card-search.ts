import { inject } from '@angular/core';
import { searchResource, SearchField } from '@app/blocks/list-page/search-resource';
import { get, Query } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { manufacturer } from '@app/services/session/manufacturer';

/** Common search fields, named after the request parameters. */
type CardEntry = 'dealer' | 'iccid' | 'imei';

interface CardSearchOptions<K extends string> {
  /** Request for the full list of cards, which we send if all search fields are empty. */
  fullList: { path: string; query?: Query };
  searchPath: string;
  nothingFoundMessage: string;
  extraFields?: Record<K, SearchField>;
}

/** Creates a card search for the renewal pages. It shows the full list when the page opens. */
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
    // The manufacturer handles the cards of several dealers, so it can filter by dealer.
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
      // Only the manufacturer has a `dealer` field. For other dealers, we send the parameter without a value.
      const { dealer = '', ...otherEntries } = entries;
      return get(searchPath, { companyid: companyId, dealer, ...otherEntries });
    },
    nothingFoundMessage,
  });
  // The fields are still empty, so this loads the full list.
  cards.search();
  return cards;
}
