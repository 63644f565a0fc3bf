import { lookUp } from '@app/blocks/list-page/look-up';
import { get } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';

/** A row with the number that its SIM was looked up by. */
export type Found<T> = T & { simno: string };

/** Looks a SIM up. With `simcheck` one that has no whitelisting yet is found too. */
export const findSim = <T extends object>(path: string, query: { simcheck?: 1 } = {}) =>
  lookUp<Found<T>, 'simno'>({
    fields: { simno: { label: 'SIM or ICCID number', kind: 'id', required: true } },
    request: ({ simno }) => get(path, { simno, ...query }),
    read: (answer, { simno = '' }) => (isRecordList<T>(answer) ? answer.map(row => ({ ...row, simno })) : undefined),
    forgets: 'refusals',
  });
