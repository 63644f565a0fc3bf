import type { LiveRecord } from '@app/services/live/live-record';
import type { IoDefinition } from '@app/services/session/login-response';

/** Icon of a part of the vehicle that is on, off, or in an unknown state (''). */
interface StatusIcon {
  name: string;
  state: '' | 'Off' | 'On';
  /** Path of the image. */
  picture: string;
}

/** Returns the icons that every device has. */
export const getDeviceIcons = (vehicle: LiveRecord) => [
  toStatusIcon('GPS', 'gps', vehicle.gps),
  toStatusIcon('Signal', 'gsm', vehicle.gsmSignalStrength),
  toStatusIcon('Battery', 'battery', vehicle.batteryvoltage),
  toStatusIcon('Power', 'powerSupplyVoltage', vehicle.powerSupplyVoltage),
  toStatusIcon('Ignition', 'ignition', vehicle.engineId),
];

/** Returns the icons of sensors that may be connected to the device's digital inputs. */
export const getInputIcons = (vehicle: LiveRecord, inputs?: IoDefinition[] | null) => [
  toStatusIcon('AC', 'acSensor', getIoDigitalinput(vehicle, inputs, 'AirConditioner')),
  toStatusIcon('Door', 'doorSensor', getIoDigitalinput(vehicle, inputs, 'Door Sensor')),
  toStatusIcon('Seat belt', 'seatBelt', getIoDigitalinput(vehicle, inputs, 'Seat Belt')),
];

/** Returns the icon for a reading. `imageName` is the beginning of the image's file name. */
export function toStatusIcon(name: string, imageName: string, reading: unknown): StatusIcon {
  const state = getState(reading);
  return { name, state, picture: `assets/vtstrackhisIcon/${imageName}${state}.svg` };
}

/** Digital inputs send "1" for off. Any other known reading counts as on, even 0. */
const readingsForOff: unknown[] = ['OFF', 'false', '1', false];

function getState(reading: unknown) {
  if (reading === null || reading === undefined) return '';
  return readingsForOff.includes(reading) ? 'Off' : 'On';
}

/** Returns the reading of the input that the sensor is connected to; `undefined` if there is none. */
function getIoDigitalinput(vehicle: LiveRecord, inputs: IoDefinition[] | null | undefined, sensorName: string) {
  const { digitalInput1, digitalInput2, digitalInput3, digitalInput4 } = vehicle;
  const readings = [digitalInput1, digitalInput2, digitalInput3, digitalInput4];
  const inputNumber = Number(inputs?.findLast(({ ioname }) => ioname === sensorName)?.io);
  return readings[inputNumber - 1];
}
