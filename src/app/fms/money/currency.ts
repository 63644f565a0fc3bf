import { findChoiceText } from '@app/services/server/choices';
import { isRecordList } from '@app/services/server/server';

export interface Currency {
  /** The name of the currency. */
  currency: string;
  currencycode: string;
}

/** Builds a currency. If the name or the code is missing, the other one replaces it. Some servers send numbers. */
const currencyOf = (name?: unknown, code?: unknown) =>
  name || code ? { currency: String(name || code), currencycode: String(code || name) } : undefined;

/** Parses a list of currencies. Servers send strings, or records in which the key of the code ends with "code". */
export function readCurrencies(answer: unknown): Currency[] | undefined {
  if (!Array.isArray(answer)) return undefined;
  const records = answer.map((item: unknown) => (item instanceof Object ? item : { code: item }));
  if (!isRecordList<Record<string, unknown>>(records)) return undefined;
  return records.flatMap(record => {
    // Skip the country's code, which may be in the same record.
    const keys = Object.keys(record).filter(key => /^(?!country).*code$/i.test(key));
    const key = keys.find(key => /currency/i.test(key)) ?? keys.find(key => /^code$/i.test(key)) ?? keys[0] ?? 'code';
    const { [key]: code, ...others } = record;
    return currencyOf(others['currency'] || findChoiceText({ ...others, code }), code) ?? [];
  });
}

export const noCurrency: Currency = { currency: '', currencycode: '' };

/**
 * Parses the company's currency. If it has none, servers send the message "Invalid Data" or empty fields. Any other
 * response returns `undefined`.
 */
export function readCompanyCurrency(answer: unknown) {
  if (!(answer instanceof Object)) return undefined;
  const { currency, currencycode, message } = answer as Partial<Currency & { message: string }>;
  if (message === 'Invalid Data') return noCurrency;
  return currencyOf(currency, currencycode) ?? ('currencycode' in answer ? noCurrency : undefined);
}
