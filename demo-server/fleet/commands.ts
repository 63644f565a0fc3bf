import { setTimeout as sleep } from 'node:timers/promises';
import type { Routes } from '../routes.ts';
import type { World } from '../world.ts';
import { deviceCommands } from './preferences.ts';

interface CommandRequest {
  imeiNo: string;
  model: string;
  command: string;
}

/** The commands that immobilize a vehicle (1) or release it (0), with the resulting `lockstatus`. */
const lockStatusAfter: Record<string, number | undefined> = {
  'SET RELAY:1': 1,
  stop123456: 1,
  'SET RELAY:0': 0,
  resume123456: 0,
};

/** Sends commands to devices and returns their replies. */
export function commands({ admin }: Routes, world: World) {
  admin.post<CommandRequest>('/api/device/command', async ({ body: { imeiNo, model, command } }) => {
    const vehicle = world.vehicle(world.device(imeiNo)?.vin);
    // Devices take a moment to reply.
    await sleep(800);
    if (!vehicle || vehicle.record.status === 'No Transmission') return 'noresponse';

    const isInCommandList = deviceCommands[model]?.some(({ type }) => type === command);
    if (isInCommandList) return 'pending';

    const lockStatus = lockStatusAfter[command];
    if (lockStatus === undefined) return 'unknown command';
    vehicle.record.lockstatus = lockStatus;
    world.events.emit('vehicleChanged', vehicle);
    // A TK003 doesn't confirm the command.
    return model === 'TK003' ? '' : `${imeiNo};RELAY OK`;
  });
}
