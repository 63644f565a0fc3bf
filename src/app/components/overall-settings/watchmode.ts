import { LiveRecord } from '@app/services/live/live-record';

/** Events we can watch a vehicle for, in the order in which the servers write their digits. */
export const watchableEvents = [
  { digit: '1', key: 'powerCut', label: 'Power cut' },
  { digit: '2', key: 'enginStatus', label: 'Engine status' },
  { digit: '3', key: 'sos', label: 'SOS' },
] as const;

export type WatchedEvents = Record<(typeof watchableEvents)[number]['key'], boolean>;

/** Parses a watch mode such as "13", which has one digit per watched event. "0", "OFF" and missing values mean off. */
export function parseWatchmode(watchmode: LiveRecord['watchmode']) {
  const digits = String(watchmode ?? '');
  const isOn = !/^(0*|OFF)$/.test(digits);
  const watchedEvents = watchableEvents.map(({ key, digit }) => [key, isOn && digits.includes(digit)]);
  return { isOn, watched: Object.fromEntries(watchedEvents) as WatchedEvents };
}

/** Returns the digits of the watched events, or "0" if there are none. */
export const formatWatchmode = (watched: WatchedEvents) =>
  watchableEvents
    .filter(({ key }) => watched[key])
    .map(({ digit }) => digit)
    .join('') || '0';
