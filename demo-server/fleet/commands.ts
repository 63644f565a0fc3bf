import { setTimeout } from 'node:timers/promises';
import type { Routes } from '../routes.ts';
import type { World } from '../world.ts';
import { deviceCommands } from './preferences.ts';

interface Command {
  imeiNo: string;
  model: string;
  command: string;
}

const locks: Record<string, number | undefined> = {
  'SET RELAY:1': 1,
  stop123456: 1,
  'SET RELAY:0': 0,
  resume123456: 0,
};

/** What reaches the devices in the vehicles. A device that is out of reach does not reply. */
export function commands({ admin }: Routes, world: World) {
  admin.post<Command>('/api/device/command', async ({ body }) => {
    const vehicle = world.vehicle(world.device(body.imeiNo)?.vin);
    await setTimeout(800);
    if (!vehicle || vehicle.record.status === 'No Transmission') return 'noresponse';
    if (deviceCommands[body.model]?.some(({ type }) => type === body.command)) return 'pending';
    const lockstatus = locks[body.command];
    if (lockstatus === undefined) return 'unknown command';
    vehicle.record.lockstatus = lockstatus;
    world.events.emit('vehicleReported', vehicle);
    return body.model === 'TK003' ? '' : `${body.imeiNo};RELAY OK`;
  });
}
