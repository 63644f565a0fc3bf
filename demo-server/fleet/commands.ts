import { setTimeout as sleep } from 'node:timers/promises';
import type { Routes } from '../routes.ts';
import type { World } from '../world.ts';
import { deviceCommands } from './preferences.ts';

interface CommandRequest {
  imeiNo: string;
  model: string;
  command: string;
}

/** How long a device takes to reply, in milliseconds. */
const deviceReplyTime = 800;

/** The vehicle's `lockstatus` after each command: 1 means immobilized, 0 means released. */
const lockStatusByCommand: Record<string, number | undefined> = {
  'SET RELAY:1': 1,
  stop123456: 1,
  'SET RELAY:0': 0,
  resume123456: 0,
};

/** Simulates sending commands to devices, including the wait for a reply. */
export function addCommandRoutes({ admin }: Routes, world: World) {
  admin.post<CommandRequest>('/api/device/command', async ({ body: { imeiNo, model, command } }) => {
    const vehicle = world.vehicle(world.device(imeiNo)?.vin);
    await sleep(deviceReplyTime);
    if (!vehicle || vehicle.record.status === 'No Transmission') return 'noresponse';

    const isDealerCommand = deviceCommands[model]?.some(({ type }) => type === command);
    if (isDealerCommand) return 'pending';

    const lockStatus = lockStatusByCommand[command];
    if (lockStatus === undefined) return 'unknown command';
    vehicle.record.lockstatus = lockStatus;
    world.events.emit('vehicleChanged', vehicle);
    const confirmsCommand = model !== 'TK003';
    return confirmsCommand ? `${imeiNo};RELAY OK` : '';
  });
}
