/** The limits of a sensor in °C. */
export interface TemperatureLimits {
  min: number;
  max: number;
  /**
   * Whether the set-up contains the sensor's serial number. Without one, the vehicle has no such sensor, only the limits
   * of its company.
   */
  hasDevice: boolean;
}

/**
 * Returns the stored set-up of a vehicle's sensors, '' if there is none, or `undefined` for any other response. Errors
 * must not count as "none", because the user would then overwrite the stored set-up.
 */
export const parseSensorSetup = (response: unknown) => {
  if (response === null || response === 'No Data') return '';
  const isSetup = typeof response === 'string' && (!response || response.includes('|'));
  return isSetup ? response : undefined;
};

/** Splits "a,b," into "a" and "b". Text after the last comma is omitted. */
const splitTextsEndingWithComma = (text: string) => text.split(',').slice(0, -1);

/** Parses a set-up such as "0|TEMPERATURESENSOR1|0|8|0|1|Milk|S1|12.97_77.59,". */
export function parseSensors(setup: string) {
  return splitTextsEndingWithComma(setup)
    .map(sensorText => sensorText.split('|').map(clearMissingField))
    .filter(fields => fields.length >= requiredFieldCount)
    .map(([, sensor, min, max, , status, name, imei = '', position = '']) => ({
      sensor,
      min,
      max,
      // Whether the sensor is switched on. The settings use the same key.
      editEnable: status === '1',
      name,
      imei,
      latLng: position.replace('_', ','),
    }));
}

/** All fields up to the name. The serial number and the position are optional. */
const requiredFieldCount = 7;

/** The server writes "null" for missing values, and "null_null" for a missing position. */
const clearMissingField = (field: string) => (field === 'null' || field === 'null_null' ? '' : field);

/** Names of the sensors whose temperatures are in live messages. */
const liveSensors = ['TEMPERATURESENSOR1', 'TEMPERATURESENSOR2'];

/** Returns the limits of both live sensors: `undefined` if a sensor is switched off or has no limits. */
export function findTemperatureLimits(setup: string): (TemperatureLimits | undefined)[] {
  const sensors = parseSensors(setup);
  return liveSensors.map(sensorName => {
    const sensorSetup = sensors.findLast(({ sensor }) => sensor === sensorName);
    const isSwitchedOn = sensorSetup?.editEnable;
    if (!isSwitchedOn) return undefined;
    const min = parseFloat(sensorSetup.min);
    const max = parseFloat(sensorSetup.max);
    const hasLimits = !isNaN(min) && !isNaN(max);
    return hasLimits ? { min, max, hasDevice: !!sensorSetup.imei } : undefined;
  });
}
