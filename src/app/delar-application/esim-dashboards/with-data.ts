import { isRecordList } from '@app/services/server/server';

/** The dashboards' answers hold their rows in `data`, and nothing at all where there are none. */
export function withData<T extends { data?: object[] }>(answer: unknown): T | undefined {
  if (typeof answer !== 'object' || answer === null) return undefined;
  const isEmpty = Object.keys(answer).length === 0;
  return isEmpty || isRecordList((answer as T).data) ? (answer as T) : undefined;
}
