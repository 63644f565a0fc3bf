import type { LiveRecord } from '@app/services/live/live-record';
import type { IoDefinition } from '@app/services/session/login-response';

/** Icon for a reading that counts as either on or off. The state is '' if the reading is missing. */
interface StatusIcon {
  name: string;
  state: '' | 'Off' | 'On';
  /** Path of the image. */
  picture: string;
}

/** Returns the icons that we show for every device. */
export const getDeviceIcons = (vehicle: LiveRecord) => [
  toStatusIcon('GPS', 'gps', vehicle.gps),
  toStatusIcon('Signal', 'gsm', vehicle.gsmSignalStrength),
  toStatusIcon('Battery', 'battery', vehicle.batteryvoltage),
  toStatusIcon('Power', 'powerSupplyVoltage', vehicle.powerSupplyVoltage),
  toStatusIcon('Ignition', 'ignition', vehicle.engineId),
];

/** Returns the icons for sensors that may be wired to the device's digital inputs. */
export const getInputIcons = (vehicle: LiveRecord, inputs?: IoDefinition[] | null) => [
  toStatusIcon('AC', 'acSensor', getIoDigitalinput(vehicle, inputs, 'AirConditioner')),
  toStatusIcon('Door', 'doorSensor', getIoDigitalinput(vehicle, inputs, 'Door Sensor')),
  toStatusIcon('Seat belt', 'seatBelt', getIoDigitalinput(vehicle, inputs, 'Seat Belt')),
];

/** Returns the icon for a reading. `imageName` is the image's file name without "On", "Off" or the extension. */
export function toStatusIcon(name: string, imageName: string, reading: unknown): StatusIcon {
  const state = getState(reading);
  return { name, state, picture: `assets/vtstrackhisIcon/${imageName}${state}.svg` };
}

/** Readings that mean "off", such as "1" from a digital input. Any other reading counts as on, even 0. */
const readingsForOff: unknown[] = ['OFF', 'false', '1', false];

function getState(reading: unknown) {
  if (reading === null || reading === undefined) return '';
  return readingsForOff.includes(reading) ? 'Off' : 'On';
}

/** Returns the reading from the input that a sensor is wired to, or `undefined` if there isn't one. */
function getIoDigitalinput(vehicle: LiveRecord, inputs: IoDefinition[] | null | undefined, sensorName: string) {
  const { digitalInput1, digitalInput2, digitalInput3, digitalInput4 } = vehicle;
  const readings = [digitalInput1, digitalInput2, digitalInput3, digitalInput4];
  const inputNumber = Number(inputs?.findLast(({ ioname }) => ioname === sensorName)?.io);
  return readings[inputNumber - 1];
}
