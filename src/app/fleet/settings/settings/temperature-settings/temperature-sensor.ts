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
  /** Whether the sensor is enabled. */
  editEnable: boolean;
  /** Whether the form shows the field for the serial number of the sensor device. */
  imeiVisible: boolean;
  /** Serial number of the sensor device. */
  imei: string;
  /** Whether the form shows the sensor. */
  visible: boolean;
  /** Number of the tracking device's input. */
  io: number;
  /** Latitude and longitude, separated by a comma. */
  latLng: string;
  status?: 0 | 1;
}

/** Input numbers of the four sensors. The fourth is 76, not 80. */
const inputNumbers = [77, 78, 79, 76];

/** Sent as the position of sensors for the whole company, unless the user chooses one. */
export const missingPosition = '0,0';

export const createDefaultSensors = (latLng = ''): TemperatureSensor[] =>
  inputNumbers.map((inputNumber, i) => ({
    sensor: `TEMPERATURESENSOR${i + 1}`,
    name: `Zone${i + 1}`,
    unit: 'C',
    min: '-20',
    max: '40',
    editEnable: false,
    imeiVisible: false,
    imei: '',
    visible: i === 0,
    io: inputNumber,
    latLng,
  }));

/** Returns a sensor's position, or an empty string if it has none. The server stores that as "0,0" or "0.0,0.0". */
export function getPosition({ latLng }: TemperatureSensor) {
  const isMissing = !/[1-9]/.test(latLng);
  return isMissing ? '' : latLng;
}

/** Returns a vehicle's four sensors. Sensors that are missing in the stored set-up have default values. */
export function toTemperatureSensors(setup: string): TemperatureSensor[] {
  const storedSensors = parseSensors(setup);
  return createDefaultSensors().map(defaultSensor => {
    const storedSensor = storedSensors.findLast(({ sensor }) => sensor === defaultSensor.sensor);
    return storedSensor ? { ...defaultSensor, ...storedSensor, visible: true } : defaultSensor;
  });
}

interface SavingOptions {
  isForAllVehicles: boolean;
}

/**
 * Returns the first enabled sensor without a device. A vehicle's sensors can't be saved then. For the whole company, no
 * devices are needed.
 */
export const findSensorWithoutDevice = (sensors: TemperatureSensor[], { isForAllVehicles }: SavingOptions) =>
  isForAllVehicles ? undefined : sensors.find(({ editEnable, imei }) => editEnable && !imei);

/** Returns the sensors to save: all enabled ones, and for a vehicle also disabled ones that have a device. */
export function getSensorsToSave(
  sensors: TemperatureSensor[],
  { isForAllVehicles }: SavingOptions,
): TemperatureSensor[] {
  const mustBeSaved = ({ editEnable, imei }: TemperatureSensor) => editEnable || (!isForAllVehicles && !!imei);
  return sensors.filter(mustBeSaved).map(sensor => ({ ...sensor, status: sensor.editEnable ? 1 : 0 }));
}
