import { findChoiceText } from '@app/services/server/choices';
import { isRecordList } from '@app/services/server/server';

export interface Currency {
  /** As people read it. */
  currency: string;
  currencycode: string;
}

/** One part stands in for the other. Some servers write them as numbers. */
const currencyOf = (name?: unknown, code?: unknown) =>
  name || code ? { currency: String(name || code), currencycode: String(code || name) } : undefined;

/** Servers list plain texts, or records whose key for the code ends in "code". */
export function readCurrencies(answer: unknown): Currency[] | undefined {
  if (!Array.isArray(answer)) return undefined;
  const records = answer.map((item: unknown) => (item instanceof Object ? item : { code: item }));
  if (!isRecordList<Record<string, unknown>>(records)) return undefined;
  return records.flatMap(record => {
    // A currency may come with its country's code and name.
    const keys = Object.keys(record).filter(key => /^(?!country).*code$/i.test(key));
    const key = keys.find(key => /currency/i.test(key)) ?? keys.find(key => /^code$/i.test(key)) ?? keys[0] ?? 'code';
    const { [key]: code, ...others } = record;
    return currencyOf(others['currency'] || findChoiceText({ ...others, code }), code) ?? [];
  });
}

export const noCurrency: Currency = { currency: '', currencycode: '' };

/** A company without a currency has a message in its place, or nothing under the two keys. */
export function readCompanyCurrency(answer: unknown) {
  if (!(answer instanceof Object)) return undefined;
  const { currency, currencycode, message } = answer as Partial<Currency & { message: string }>;
  if (message === 'Invalid Data') return noCurrency;
  return currencyOf(currency, currencycode) ?? ('currencycode' in answer ? noCurrency : undefined);
}
