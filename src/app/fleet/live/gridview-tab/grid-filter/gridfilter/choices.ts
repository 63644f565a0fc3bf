import { LiveRecord } from '@app/services/live/live-record';
import { readChoices, byKey } from '@app/services/server/choices';

/** What the user has chosen, by kind. */
export interface Choices {
  status: string[];
  make: string[];
  model: string[];
  manager: string[];
}

/** Fleet manager → the VINs of the manager's vehicles. */
export type Managers = Record<string, string[]>;

/** Servers write the vehicles as a list of VINs, as one text of them, or as records. */
export function readManagers(answer: Record<string, unknown>): Managers {
  const vinsIn = (vehicles: unknown) =>
    readChoices(typeof vehicles === 'string' ? vehicles.match(/[^\s,;"[\]]+/g) : vehicles, byKey('vin')) ?? [];
  return Object.fromEntries(Object.entries(answer).map(([id, vehicles]) => [id, vinsIn(vehicles)]));
}

/** What is chosen within one kind adds up; every kind with a choice must be met. */
export function chosenVehicles(vehicles: LiveRecord[], choices: Choices, managers: Managers) {
  const managed = new Set(choices.manager.flatMap(id => managers[id]));
  const meets = (chosen: string[], value = '') => !chosen.length || chosen.includes(value);
  return vehicles.filter(
    ({ vin, status, make, model }) =>
      meets(choices.status, status) &&
      meets(choices.make, make) &&
      meets(choices.model, model) &&
      (!choices.manager.length || managed.has(vin)),
  );
}
