import { LiveRecord } from '@app/services/live/live-record';
import { readChoices, byKey } from '@app/services/server/choices';

/** The selected options of each filter. A filter without selected options lets all vehicles pass. */
export interface SelectedOptions {
  status: string[];
  make: string[];
  model: string[];
  manager: string[];
}

/** The VINs of each fleet manager's vehicles, by the manager's user id. */
export type VinsByManager = Record<string, string[]>;

export function parseVinsByManager(response: Record<string, unknown>): VinsByManager {
  return Object.fromEntries(Object.entries(response).map(([managerId, vehicles]) => [managerId, parseVins(vehicles)]));
}

/** Servers send an array of VINs, a string with all VINs, or an array of records. */
function parseVins(vehicles: unknown) {
  const list = typeof vehicles === 'string' ? splitVins(vehicles) : vehicles;
  return readChoices(list, byKey('vin')) ?? [];
}

/** Splits texts such as "A, B" or `["A","B"]`. The format depends on the server. */
const splitVins = (text: string) => text.match(/[^\s,;"[\]]+/g);

/** Returns the vehicles that pass all filters. A vehicle passes if it matches any selected option of the filter. */
export function filterVehicles(vehicles: LiveRecord[], selectedOptions: SelectedOptions, vinsByManager: VinsByManager) {
  const managedVins = new Set(selectedOptions.manager.flatMap(managerId => vinsByManager[managerId]));
  const passes = (options: string[], value = '') => !options.length || options.includes(value);
  return vehicles.filter(
    ({ vin, status, make, model }) =>
      passes(selectedOptions.status, status) &&
      passes(selectedOptions.make, make) &&
      passes(selectedOptions.model, model) &&
      (!selectedOptions.manager.length || managedVins.has(vin)),
  );
}
