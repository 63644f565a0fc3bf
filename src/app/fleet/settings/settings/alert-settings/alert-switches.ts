import { isNumberText, toNumberText } from '@app/blocks/form/numbers';

/** The settings of one type of alert. Limit and interval are whole numbers as text, or empty if unknown. */
export interface AlertSetting {
  on: boolean;
  limit: string;
  interval: string;
}

/** The settings of one type of alert, as the server sends them. */
export interface AlertConfig {
  /** Key of the type, in upper or lower case. */
  alertType: string;
  status: number | string;
  alertRange?: number | string | null;
  refInterval?: number | string | null;
}

export interface AlertSwitch {
  key: string;
  label: string;
  /** Units of the limit and the interval. Missing if the type has no such value. */
  limit?: string;
  interval?: string;
  /** The value that must be set before the alert can be turned on. */
  needs?: 'limit' | 'interval';
}

export const alertGroups: { heading: string; note?: string; switches: AlertSwitch[] }[] = [
  {
    heading: 'Driving and stopping',
    note: 'A new limit or time is saved the next time you turn its alert on or off.',
    switches: [
      { key: 'OVERSPEED', label: 'Overspeed', limit: 'km/h', interval: 'minutes', needs: 'limit' },
      { key: 'STOP', label: 'Long stop', interval: 'minutes', needs: 'interval' },
      { key: 'IDLE', label: 'Long idling', interval: 'minutes', needs: 'interval' },
      { key: 'NOOPTIME', label: 'Not in operation', interval: 'minutes', needs: 'interval' },
    ],
  },
  {
    heading: 'Safety',
    switches: [
      { key: 'SOS', label: 'SOS' },
      { key: 'POWERCUT', label: 'Power cut' },
      { key: 'TOWED', label: 'Towed' },
      { key: 'MOVEMENT', label: 'Movement' },
      { key: 'DOOROPEN', label: 'Door open' },
    ],
  },
  {
    heading: 'Engine and device',
    switches: [
      { key: 'ENGINESTATUS', label: 'Engine on or off' },
      { key: 'ACSTATUS', label: 'Air conditioner on or off' },
      { key: 'WOKEUP', label: 'Woke up' },
      { key: 'NOTRANSMISSION', label: 'No transmission' },
      { key: 'EVENTALERT', label: 'Event alert' },
      { key: 'EVENTALERT1', label: 'Event alert 1' },
    ],
  },
  {
    heading: 'Temperature',
    switches: [1, 2, 3, 4].map(n => ({ key: `TEMPERATURESENSOR${n}`, label: `Temperature sensor ${n}` })),
  },
];

/** Extracts the whole number at the start of a value: 5 from "5#Minutes". */
const wholePart = (value: number | string | null | undefined) => {
  const number = parseInt(toNumberText(value));
  return Number.isNaN(number) ? '' : String(number);
};

/**
 * Returns which value the user still has to enter or correct, or `undefined`. Entered values must always be numbers.
 */
export const missingValue = ({ needs }: Pick<AlertSwitch, 'needs'>, setting: AlertSetting) =>
  (['limit', 'interval'] as const).find(name => {
    const isNeeded = setting.on && name === needs;
    if (!setting[name]) return isNeeded;
    return !isNumberText(setting[name]) || (isNeeded && Number(setting[name]) <= 0);
  });

/** Converts the server's rows to settings for all types. A type without a row is off. */
export const readAlertConfig = (rows: AlertConfig[]): Record<string, AlertSetting> =>
  Object.fromEntries(
    alertGroups
      .flatMap(({ switches }) => switches)
      .map(({ key }) => {
        const row = rows.findLast(({ alertType }) => alertType?.toUpperCase() === key);
        const [limit, interval] = [wholePart(row?.alertRange), wholePart(row?.refInterval)];
        return [key, { on: Number(row?.status) === 1, limit, interval }];
      }),
  );
