import { parseSensors } from '@app/components/vehicle-card/temperature-setup';

/**
 * One of a vehicle's four temperature sensors. We send the server all of these fields, even those that only control the
 * form.
 */
export interface TemperatureSensor {
  /** Fixed sensor ID, such as "TEMPERATURESENSOR1". */
  sensor: string;
  /** Name of the refrigerated zone that the sensor monitors. */
  name: string;
  unit: 'C';
  min: string;
  max: string;
  /** Whether the sensor is enabled. */
  editEnable: boolean;
  /** Whether the form shows the "Sensor device" field, where the user chooses the `imei`. */
  imeiVisible: boolean;
  /** The sensor device's serial number, despite the name. */
  imei: string;
  /** Whether the form shows the sensor. */
  visible: boolean;
  /** Number of the tracking device's input that the sensor is wired to. */
  io: number;
  /** Latitude and longitude, separated by a comma. */
  latLng: string;
  status?: 0 | 1;
}

/** The input numbers of the four sensors. The last one really is 76, not 80. */
const inputNumbers = [77, 78, 79, 76];

/** The position we send for company-wide sensors if the user hasn't chosen one. */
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

/**
 * Returns the sensor's position, or an empty string if it has none. The server may store a missing position as "0,0" or
 * "0.0,0.0".
 */
export function getPosition({ latLng }: TemperatureSensor) {
  const isMissing = !/[1-9]/.test(latLng);
  return isMissing ? '' : latLng;
}

/** Returns a vehicle's four sensors, with default values for any that are missing from the stored set-up. */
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
 * Returns the first enabled sensor that still needs a device before we can save a vehicle's sensors. Company-wide
 * sensors don't need devices.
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
