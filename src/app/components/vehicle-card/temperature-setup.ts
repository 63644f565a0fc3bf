/** A temperature sensor's limits in °C. */
export interface TemperatureLimits {
  min: number;
  max: number;
  /**
   * Whether the setup contains the sensor's serial number. It doesn't if the limits were set for the whole company, in
   * which case the vehicle may not have this sensor.
   */
  hasDevice: boolean;
}

/**
 * Returns the stored sensor setup, '' if there is none, or `undefined` for any other response, such as an error. Errors
 * mustn't count as "no setup", or the user would overwrite the stored one.
 */
export const parseSensorSetup = (response: unknown) => {
  if (response === null || response === 'No Data') return '';
  const isSetup = typeof response === 'string' && (!response || response.includes('|'));
  return isSetup ? response : undefined;
};

/** Splits "a,b," into "a" and "b". Text after the last comma is omitted. */
const splitTextsEndingWithComma = (text: string) => text.split(',').slice(0, -1);

/** Parses a sensor setup such as "0|TEMPERATURESENSOR1|0|8|0|1|Milk|S1|12.97_77.59,". */
export function parseSensors(setup: string) {
  return splitTextsEndingWithComma(setup)
    .map(sensorText => sensorText.split('|').map(clearMissingField))
    .filter(fields => fields.length >= requiredFieldCount)
    .map(([, sensor, min, max, , status, name, imei = '', position = '']) => ({
      sensor,
      min,
      max,
      // Whether the sensor is switched on. The settings page copies these fields into its own sensor records, so the
      // key has to match theirs.
      editEnable: status === '1',
      name,
      imei,
      latLng: position.replace('_', ','),
    }));
}

/** Covers all fields up to and including the name. The serial number and the position are optional. */
const requiredFieldCount = 7;

/** The server may write "null" for a missing value, and "null_null" for a missing position. */
const clearMissingField = (field: string) => (field === 'null' || field === 'null_null' ? '' : field);

/** The sensors whose temperatures are included in live messages. */
const liveSensors = ['TEMPERATURESENSOR1', 'TEMPERATURESENSOR2'];

/**
 * Returns the limits for each of the two sensors in live messages. An entry is `undefined` if the sensor is missing or
 * switched off, or if it lacks a limit.
 */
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
