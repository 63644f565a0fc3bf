import { LiveRecord } from '@app/services/live/live-record';
import { readChoices, byKey } from '@app/services/server/choices';

/** The selected values of each filter. An empty list means no restriction. */
export interface Choices {
  status: string[];
  make: string[];
  model: string[];
  manager: string[];
}

/** Fleet manager → the VINs of the manager's vehicles. */
export type Managers = Record<string, string[]>;

/** Parses the vehicles of each fleet manager. Servers send an array of VINs, a string with all VINs, or records. */
export function parseManagers(response: Record<string, unknown>): Managers {
  const vinsIn = (vehicles: unknown) =>
    readChoices(typeof vehicles === 'string' ? vehicles.match(/[^\s,;"[\]]+/g) : vehicles, byKey('vin')) ?? [];
  return Object.fromEntries(Object.entries(response).map(([id, vehicles]) => [id, vinsIn(vehicles)]));
}

/** Returns the vehicles that match at least one selected value of every filter that has any. */
export function filterVehicles(vehicles: LiveRecord[], choices: Choices, managers: Managers) {
  const managed = new Set(choices.manager.flatMap(id => managers[id]));
  const matches = (chosen: string[], value = '') => !chosen.length || chosen.includes(value);
  return vehicles.filter(
    ({ vin, status, make, model }) =>
      matches(choices.status, status) &&
      matches(choices.make, make) &&
      matches(choices.model, model) &&
      (!choices.manager.length || managed.has(vin)),
  );
}
