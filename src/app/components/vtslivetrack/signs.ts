import type { LiveRecord } from '@app/services/live/live-record';
import type { IoDefinition } from '@app/services/session/login-response';

/** A picture of something that is on, off or not known. */
interface StatusIcon {
  name: string;
  state: '' | 'Off' | 'On';
  picture: string;
}

/** What every device tells. */
export const getDeviceIcons = (vehicle: LiveRecord) => [
  toStatusIcon('GPS', 'gps', vehicle.gps),
  toStatusIcon('Signal', 'gsm', vehicle.gsmSignalStrength),
  toStatusIcon('Battery', 'battery', vehicle.batteryvoltage),
  toStatusIcon('Power', 'powerSupplyVoltage', vehicle.powerSupplyVoltage),
  toStatusIcon('Ignition', 'ignition', vehicle.engineId),
];

/** What is wired to some devices. */
export const getInputIcons = (vehicle: LiveRecord, inputs?: IoDefinition[] | null) => [
  toStatusIcon('AC', 'acSensor', getIoDigitalinput(vehicle, inputs, 'AirConditioner')),
  toStatusIcon('Door', 'doorSensor', getIoDigitalinput(vehicle, inputs, 'Door Sensor')),
  toStatusIcon('Seat belt', 'seatBelt', getIoDigitalinput(vehicle, inputs, 'Seat Belt')),
];

/** Devices report readings and switches in many ways; a switch that says "1" is off. */
export function toStatusIcon(name: string, picture: string, value: unknown): StatusIcon {
  const isUnknown = value === null || value === undefined;
  const isOff = ['OFF', 'false', '1', false].includes(value as string);
  const state = isUnknown ? '' : isOff ? 'Off' : 'On';
  return { name, state, picture: `assets/vtstrackhisIcon/${picture}${state}.svg` };
}

function getIoDigitalinput(vehicle: LiveRecord, inputs: IoDefinition[] | null | undefined, name: string) {
  const { digitalInput1, digitalInput2, digitalInput3, digitalInput4 } = vehicle;
  const values = [digitalInput1, digitalInput2, digitalInput3, digitalInput4];
  return values[Number(inputs?.findLast(({ ioname }) => ioname === name)?.io) - 1];
}
