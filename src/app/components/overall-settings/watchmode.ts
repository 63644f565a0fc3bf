import { LiveRecord } from '@app/services/live/live-record';

/** What a vehicle can be watched for, in the order in which the servers write the digits. */
export const watchableEvents = [
  { digit: '1', key: 'powerCut', label: 'Power cut' },
  { digit: '2', key: 'enginStatus', label: 'Engine status' },
  { digit: '3', key: 'sos', label: 'SOS' },
] as const;

export type WatchedEvents = Record<(typeof watchableEvents)[number]['key'], boolean>;

/** A vehicle's watch mode is a text of digits, one for each kind, and 0 when nothing is watched. */
export function readWatchmode(watchmode: LiveRecord['watchmode']) {
  const digits = String(watchmode ?? '');
  const isOn = !/^(0*|OFF)$/.test(digits);
  const [powerCut, enginStatus, sos] = watchableEvents.map(({ digit }) => isOn && digits.includes(digit));
  return { isOn, watched: { powerCut, enginStatus, sos } satisfies WatchedEvents };
}

export const formatWatchmode = (watched: WatchedEvents) =>
  watchableEvents
    .filter(({ key }) => watched[key])
    .map(({ digit }) => digit)
    .join('') || '0';
