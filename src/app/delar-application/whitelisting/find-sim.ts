import { searchResource } from '@app/blocks/list-page/search-resource';
import { get } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';

/** A row with the number that the user searched for, which is a SIM number or an ICCID. */
export type Found<T> = T & { simno: string };

/** Creates a search for a SIM. With `simcheck`, the server also finds SIMs that have no whitelist yet. */
export const findSim = <T extends object>(path: string, query: { simcheck?: 1 } = {}) =>
  searchResource<Found<T>, 'simno'>({
    fields: { simno: { label: 'SIM or ICCID number', kind: 'id', required: true } },
    request: ({ simno }) => get(path, { simno, ...query }),
    parseRows: (answer, { simno = '' }) =>
      isRecordList<T>(answer) ? answer.map(row => ({ ...row, simno })) : undefined,
    clearFieldsAfter: 'refusals',
  });
