/** °C */
export interface TemperatureLimits {
  min: number;
  max: number;
}

/**
 * Returns the stored set-up of a vehicle's sensors, '' if there is none, or `undefined` for any other response. Errors
 * must not count as "none", because the user would then overwrite the stored set-up.
 */
export const readSetup = (response: unknown) => {
  if (response === null || response === 'No Data') return '';
  const isSetup = typeof response === 'string' && (!response || response.includes('|'));
  return isSetup ? response : undefined;
};

/** Parses a set-up: each sensor ends with a comma, and its fields are separated by "|". */
export const sensorsIn = (setup: string) =>
  setup
    .split(',')
    .slice(0, -1)
    .map(sensor => sensor.split('|').map(field => (/^null(_null)?$/.test(field) ? '' : field)))
    .filter(fields => fields.length > 6)
    .map(([, sensor, min, max, , status, name, imei = '', position = '']) => ({
      sensor,
      min,
      max,
      editEnable: status === '1',
      name,
      imei,
      latLng: position.replace('_', ','),
    }));

/**
 * Returns the limits of a vehicle's first two sensors, the only ones that report live. `undefined` stands for a sensor
 * that is switched off or has no limits.
 */
export function findTemperatureLimits(setup: string): (TemperatureLimits | undefined)[] {
  const sensors = sensorsIn(setup);
  return ['TEMPERATURESENSOR1', 'TEMPERATURESENSOR2'].map(name => {
    const sensor = sensors.findLast(({ sensor }) => sensor === name);
    if (!sensor?.editEnable) return undefined;
    const [min, max] = [parseFloat(sensor.min), parseFloat(sensor.max)];
    return isNaN(min + max) ? undefined : { min, max };
  });
}
