import { isNumberText, toNumberText } from '@app/blocks/form/numbers';

/**
 * The form values for one type of alert. The limit and interval start out as whole numbers, or empty if the server
 * didn't send any, but users can type any text.
 */
export interface AlertSetting {
  on: boolean;
  limit: string;
  interval: string;
}

/** The settings of one type of alert, as the server sends them. */
export interface AlertConfig {
  /** The alert's key, such as "OVERSPEED", in upper or lower case. */
  alertType: string;
  status: number | string;
  alertRange?: number | string | null;
  refInterval?: number | string | null;
}

export interface AlertSwitch {
  key: string;
  label: string;
  /** Missing if the alert has no limit. */
  limitUnit?: string;
  /** Missing if the alert has no interval. */
  intervalUnit?: string;
  /** The value that must be set before the alert can be turned on. */
  requiredValue?: 'limit' | 'interval';
}

export const alertGroups: { heading: string; note?: string; switches: AlertSwitch[] }[] = [
  {
    heading: 'Driving and stopping',
    note: 'A new limit or time is saved the next time you turn its alert on or off.',
    switches: [
      {
        key: 'OVERSPEED',
        label: 'Overspeed',
        limitUnit: 'km/h',
        intervalUnit: 'minutes',
        requiredValue: 'limit',
      },
      { key: 'STOP', label: 'Long stop', intervalUnit: 'minutes', requiredValue: 'interval' },
      { key: 'IDLE', label: 'Long idling', intervalUnit: 'minutes', requiredValue: 'interval' },
      { key: 'NOOPTIME', label: 'Not in operation', intervalUnit: 'minutes', requiredValue: 'interval' },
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
    switches: [1, 2, 3, 4].map(sensorNumber => ({
      key: `TEMPERATURESENSOR${sensorNumber}`,
      label: `Temperature sensor ${sensorNumber}`,
    })),
  },
];

/**
 * Returns which value the user has to enter or correct before we can save the setting, or `undefined` if both are
 * valid. To turn an alert on, its `requiredValue` must be a positive number. Otherwise, values can be empty, but
 * anything entered must be a number.
 */
export function findInvalidValue({ requiredValue }: Pick<AlertSwitch, 'requiredValue'>, setting: AlertSetting) {
  const isValid = (valueName: 'limit' | 'interval') => {
    const value = setting[valueName];
    const isRequired = setting.on && valueName === requiredValue;
    if (!value) return !isRequired;
    return isNumberText(value) && (Number(value) > 0 || !isRequired);
  };
  return (['limit', 'interval'] as const).find(valueName => !isValid(valueName));
}

/**
 * Returns the settings for every type of alert, keyed by `AlertSwitch.key`. Types that the server didn't send are off.
 */
export function toAlertSettings(configs: AlertConfig[]): Record<string, AlertSetting> {
  const keys = alertGroups.flatMap(({ switches }) => switches.map(({ key }) => key));
  const findConfig = (key: string) => configs.findLast(({ alertType }) => alertType?.toUpperCase() === key);
  return Object.fromEntries(keys.map(key => [key, toAlertSetting(findConfig(key))]));
}

const toAlertSetting = (config?: AlertConfig): AlertSetting => ({
  on: Number(config?.status) === 1,
  limit: extractWholeNumber(config?.alertRange),
  interval: extractWholeNumber(config?.refInterval),
});

/** Returns the whole number at the start of a value, e.g. "5" for "5#Minutes", or an empty string if there is none. */
function extractWholeNumber(value: number | string | null | undefined) {
  const wholeNumber = parseInt(toNumberText(value));
  return Number.isNaN(wholeNumber) ? '' : String(wholeNumber);
}
