/** °C */
export interface TemperatureLimits {
  min: number;
  max: number;
}

/** A vehicle without sensors has an empty set-up. Anything that is none may not be taken for it, and overwritten. */
export const readSetup = (answer: unknown) => {
  if (answer === null || answer === 'No Data') return '';
  return typeof answer === 'string' && (!answer || answer.includes('|')) ? answer : undefined;
};

/** The server writes a set-up as records, each with a comma at its end, of fields parted by "|". */
export const sensorsIn = (setup: string) =>
  setup
    .split(',')
    .slice(0, -1)
    .map(record => record.split('|').map(field => (/^null(_null)?$/.test(field) ? '' : field)))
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

/** Between which temperatures people want the vehicle's first two sensors, which are those that report live. */
export function findTemperatureLimits(setup: string): (TemperatureLimits | undefined)[] {
  const sensors = sensorsIn(setup);
  return ['TEMPERATURESENSOR1', 'TEMPERATURESENSOR2'].map(name => {
    const known = sensors.findLast(({ sensor }) => sensor === name);
    if (!known?.editEnable) return undefined;
    const [min, max] = [parseFloat(known.min), parseFloat(known.max)];
    return isNaN(min + max) ? undefined : { min, max };
  });
}
