import { searchResource } from '@app/blocks/list-page/search-resource';
import { get } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';

/** A row with the number that its SIM was looked up by. */
export type Found<T> = T & { simno: string };

/** Looks a SIM up. With `simcheck` one that has no whitelisting yet is found too. */
export const findSim = <T extends object>(path: string, query: { simcheck?: 1 } = {}) =>
  searchResource<Found<T>, 'simno'>({
    fields: { simno: { label: 'SIM or ICCID number', kind: 'id', required: true } },
    request: ({ simno }) => get(path, { simno, ...query }),
    parseRows: (answer, { simno = '' }) =>
      isRecordList<T>(answer) ? answer.map(row => ({ ...row, simno })) : undefined,
    clearFieldsAfter: 'refusals',
  });
