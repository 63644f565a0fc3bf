import type { LiveRecord } from '@app/services/live/live-record';
import type { IoDefinition } from '@app/services/session/login-response';

/** A picture of something that is on, off or not known. */
interface Sign {
  name: string;
  state: '' | 'Off' | 'On';
  picture: string;
}

/** What every device tells. */
export const deviceSigns = (vehicle: LiveRecord) => [
  sign('GPS', 'gps', vehicle.gps),
  sign('Signal', 'gsm', vehicle.gsmSignalStrength),
  sign('Battery', 'battery', vehicle.batteryvoltage),
  sign('Power', 'powerSupplyVoltage', vehicle.powerSupplyVoltage),
  sign('Ignition', 'ignition', vehicle.engineId),
];

/** What is wired to some devices. */
export const inputSigns = (vehicle: LiveRecord, inputs?: IoDefinition[] | null) => [
  sign('AC', 'acSensor', getIoDigitalinput(vehicle, inputs, 'AirConditioner')),
  sign('Door', 'doorSensor', getIoDigitalinput(vehicle, inputs, 'Door Sensor')),
  sign('Seat belt', 'seatBelt', getIoDigitalinput(vehicle, inputs, 'Seat Belt')),
];

/** Devices report readings and switches in many ways; a switch that says "1" is off. */
export function sign(name: string, picture: string, value: unknown): Sign {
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
