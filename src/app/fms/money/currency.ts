import { isRecordList } from '@app/services/server/server';

export interface Currency {
  /** As people read it. */
  currency: string;
  currencycode: string;
}

/** Servers list plain texts, or records that name both parts in one of two ways. One part stands in for the other. */
export function readCurrencies(answer: unknown): Currency[] | undefined {
  if (!Array.isArray(answer)) return undefined;
  const records = answer.map((item: unknown) => (item instanceof Object ? item : { code: item }));
  if (!isRecordList<Partial<Record<'code' | 'name' | keyof Currency, string>>>(records)) return undefined;
  return records.flatMap(record => {
    const code = record.currencycode || record.code;
    const name = record.currency || record.name || code;
    return name ? { currency: name, currencycode: code || name } : [];
  });
}

export const noCurrency: Currency = { currency: '', currencycode: '' };

/** A company without a currency has a message in its place. */
export function readCompanyCurrency(answer: unknown) {
  if (!(answer instanceof Object)) return undefined;
  return 'message' in answer && answer.message === 'Invalid Data' ? noCurrency : readCurrencies([answer])?.[0];
}
