import { LiveRecord } from '@app/services/live/live-record';
import { readChoices, byKey } from '@app/services/server/choices';

/** The options selected in each filter. If none are selected, the filter matches all vehicles. */
export interface SelectedOptions {
  status: string[];
  make: string[];
  model: string[];
  manager: string[];
}

/** The VINs of each fleet manager's vehicles, keyed by the manager's user ID. */
export type VinsByManager = Record<string, string[]>;

export function parseVinsByManager(response: Record<string, unknown>): VinsByManager {
  return Object.fromEntries(Object.entries(response).map(([managerId, vehicles]) => [managerId, parseVins(vehicles)]));
}

/** Depending on the server, `vehicles` is an array of VINs, an array of records, or a single string with all VINs. */
function parseVins(vehicles: unknown) {
  const list = typeof vehicles === 'string' ? splitVins(vehicles) : vehicles;
  return readChoices(list, byKey('vin')) ?? [];
}

/** Splits texts such as "A, B" or `["A","B"]`. The format depends on the server. */
const splitVins = (text: string) => text.match(/[^\s,;"[\]]+/g);

/**
 * Returns the vehicles that match every filter. To match a filter, a vehicle only needs one of the selected options.
 */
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
