import { parseSensors } from '@app/components/vehicle-card/temperature-setup';

/** One of a vehicle's four temperature sensors, as it is sent to the server with the whole set-up. */
export interface TemperatureSensor {
  /** Its name on the wire. */
  sensor: string;
  /** The cooled zone that it measures. */
  name: string;
  unit: 'C';
  min: string;
  max: string;
  editEnable: boolean;
  /** Whether the choice of the sensor device is open. */
  imeiVisible: boolean;
  /** Serial number of the sensor device. */
  imei: string;
  visible: boolean;
  /** The device's input. */
  io: number;
  /** Latitude, a comma, longitude. */
  latLng: string;
  status?: 0 | 1;
}

/** The fourth is 76, not 80. */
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

/** A sensor without a place of its own is kept at 0,0, which some servers write as 0.0,0.0. */
export const placeOf = ({ latLng }: TemperatureSensor) => (/[1-9]/.test(latLng) ? latLng : '');

/** The sensors in a vehicle's set-up, and the others as they begin. */
export function readSensors(setup: string) {
  const sensors = newSensors('');
  for (const stored of parseSensors(setup)) {
    const known = sensors.find(({ sensor }) => sensor === stored.sensor);
    if (known) Object.assign(known, stored, { visible: true });
  }
  return sensors;
}

/**
 * The sensors to save. One vehicle's need a device each, and those switched off are told to the server too; for the
 * whole company only the enabled ones count.
 */
export function sensorsToSave(sensors: TemperatureSensor[], isCompany: boolean) {
  const lacking = isCompany ? undefined : sensors.find(({ editEnable, imei }) => editEnable && !imei);
  const saved = sensors
    .filter(({ editEnable, imei }) => editEnable || (!isCompany && imei))
    .map(sensor => ({ ...sensor, status: sensor.editEnable ? (1 as const) : (0 as const) }));
  return { lacking, saved };
}
