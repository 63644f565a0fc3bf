import { findChoiceText } from '@app/services/server/choices';
import { isRecordList } from '@app/services/server/server';

export interface Currency {
  /** The name of the currency. */
  currency: string;
  currencycode: string;
}

export const noCurrency: Currency = { currency: '', currencycode: '' };

/**
 * Returns a currency, or `undefined` if both its name and its code are missing. If only one of them is missing, the
 * other replaces it.
 */
function toCurrency(name: unknown, code: unknown): Currency | undefined {
  if (!name && !code) return undefined;
  // Some servers send numbers.
  return { currency: String(name || code), currencycode: String(code || name) };
}

/** Parses a list of currencies. Servers send the codes, or records in which the key of the code ends with "code". */
export function parseCurrencies(response: unknown): Currency[] | undefined {
  if (!Array.isArray(response)) return undefined;
  const records = response.map((item: unknown) => (item instanceof Object ? item : { code: item }));
  if (!isRecordList<Record<string, unknown>>(records)) return undefined;
  return records.map(parseCurrency).filter(currency => currency !== undefined);
}

function parseCurrency(record: Record<string, unknown>) {
  const codeKey = findCodeKey(record);
  const { [codeKey]: code, ...otherFields } = record;
  const name = otherFields['currency'] || findChoiceText({ ...otherFields, code });
  return toCurrency(name, code);
}

/** Finds the key of the currency's code, such as "currencyCode" or "code". */
function findCodeKey(record: object) {
  const codeKeys = Object.keys(record).filter(key => /code$/i.test(key) && !/^country/i.test(key));
  const preferredKey = codeKeys.find(key => /currency/i.test(key)) ?? codeKeys.find(key => /^code$/i.test(key));
  return preferredKey ?? codeKeys[0] ?? 'code';
}

/**
 * Parses the company's currency. Returns `noCurrency` if the company has none: servers then send the message "Invalid
 * Data" or empty fields. Returns `undefined` if the response has an unknown format.
 */
export function parseCompanyCurrency(response: unknown) {
  if (!(response instanceof Object)) return undefined;
  const { currency, currencycode, message } = response as Partial<Currency & { message: string }>;
  const hasEmptyFields = 'currencycode' in response && !currencycode && !currency;
  if (message === 'Invalid Data' || hasEmptyFields) return noCurrency;
  return toCurrency(currency, currencycode);
}
