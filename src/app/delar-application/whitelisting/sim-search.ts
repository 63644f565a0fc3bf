import { searchResource } from '@app/blocks/list-page/search-resource';
import { get } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';

/** A search result. `simno` is the number that the user searched for, which may be a SIM number or an ICCID. */
export type FoundSim<T> = T & { simno: string };

/** Creates a SIM search. Pass `simcheck` to include SIMs that don't have a whitelist yet. */
export const createSimSearch = <T extends object>(path: string, query: { simcheck?: 1 } = {}) =>
  searchResource<FoundSim<T>, 'simno'>({
    fields: { simno: { label: 'SIM or ICCID number', kind: 'id', required: true } },
    request: ({ simno }) => get(path, { simno, ...query }),
    parseRows: (response, { simno = '' }) =>
      isRecordList<T>(response) ? response.map(sim => ({ ...sim, simno })) : undefined,
    clearFieldsAfter: 'refusal',
  });
