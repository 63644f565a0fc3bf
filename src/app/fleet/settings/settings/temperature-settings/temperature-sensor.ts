import { parseSensors } from '@app/components/vehicle-card/temperature-setup';

/** One of a vehicle's four temperature sensors. The server receives this record with all its fields. */
export interface TemperatureSensor {
  /** Fixed id of the sensor, such as "TEMPERATURESENSOR1". */
  sensor: string;
  /** Name of the cooled zone that the sensor measures. */
  name: string;
  unit: 'C';
  min: string;
  max: string;
  editEnable: boolean;
  /** Whether the field for the sensor device is open. */
  imeiVisible: boolean;
  /** Serial number of the sensor device. */
  imei: string;
  visible: boolean;
  /** Number of the tracking device's input. */
  io: number;
  /** Latitude and longitude, separated by a comma. */
  latLng: string;
  status?: 0 | 1;
}

/** Input numbers of the four sensors. The fourth is really 76, not 80. */
const inputs = [77, 78, 79, 76];

export const newSensors = (latLng: string): TemperatureSensor[] =>
  inputs.map((io, i) => ({
    sensor: `TEMPERATURESENSOR${i + 1}`,
    name: `Zone${i + 1}`,
    unit: 'C',
    min: '-20',
    max: '40',
    editEnable: false,
    imeiVisible: false,
    imei: '',
    visible: i === 0,
    io,
    latLng,
  }));

/** Returns a sensor's position, or an empty string if it has none. The server stores that as "0,0" or "0.0,0.0". */
export const placeOf = ({ latLng }: TemperatureSensor) => (/[1-9]/.test(latLng) ? latLng : '');

/** Parses a vehicle's set-up. Sensors that it doesn't contain have their default values. */
export function readSensors(setup: string) {
  const sensors = newSensors('');
  for (const stored of parseSensors(setup)) {
    const known = sensors.find(({ sensor }) => sensor === stored.sensor);
    if (known) Object.assign(known, stored, { visible: true });
  }
  return sensors;
}

/**
 * Returns the sensors to save. For one vehicle, this includes disabled sensors with a device, and `lacking` is the
 * first enabled sensor without one. For the whole company, only enabled sensors are saved, and they need no device.
 */
export function sensorsToSave(sensors: TemperatureSensor[], isCompany: boolean) {
  const lacking = isCompany ? undefined : sensors.find(({ editEnable, imei }) => editEnable && !imei);
  const saved = sensors
    .filter(({ editEnable, imei }) => editEnable || (!isCompany && imei))
    .map(sensor => ({ ...sensor, status: sensor.editEnable ? (1 as const) : (0 as const) }));
  return { lacking, saved };
}
