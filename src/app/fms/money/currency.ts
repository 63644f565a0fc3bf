import { findChoiceText } from '@app/services/server/choices';
import { isRecordList } from '@app/services/server/server';

export interface Currency {
  /** The name of the currency. */
  currency: string;
  currencycode: string;
}

export const noCurrency: Currency = { currency: '', currencycode: '' };

/**
 * Creates a currency. If either the name or the code is missing, uses the other for both. Returns `undefined` if both
 * are missing.
 */
function toCurrency(name: unknown, code: unknown): Currency | undefined {
  if (!name && !code) return undefined;
  // Some servers send numbers.
  return { currency: String(name || code), currencycode: String(code || name) };
}

/**
 * Parses a list of currencies. Servers send either plain codes, or records in which the code's key ends with "code".
 */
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

/** Finds the key that contains the currency code, such as "currencyCode" or "code". Ignores country codes. */
function findCodeKey(record: object) {
  const codeKeys = Object.keys(record).filter(key => /code$/i.test(key) && !/^country/i.test(key));
  const preferredKey = codeKeys.find(key => /currency/i.test(key)) ?? codeKeys.find(key => /^code$/i.test(key));
  return preferredKey ?? codeKeys[0] ?? 'code';
}

/**
 * Parses the company's currency. Returns `noCurrency` if the company hasn't chosen one yet, in which case servers send
 * the message "Invalid Data" or empty fields. Returns `undefined` if the response has an unknown format.
 */
export function parseCompanyCurrency(response: unknown) {
  if (!(response instanceof Object)) return undefined;
  const { currency, currencycode, message } = response as Partial<Currency & { message: string }>;
  const hasEmptyFields = 'currencycode' in response && !currencycode && !currency;
  if (message === 'Invalid Data' || hasEmptyFields) return noCurrency;
  return toCurrency(currency, currencycode);
}
