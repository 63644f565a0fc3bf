import { Pipe, PipeTransform } from '@angular/core';
import { LiveRecord } from '../live/live-record';

/**
 * Returns the first `maxCount` vehicles that match the filter. The filter can be a status, "All" for all vehicles, or
 * "Vin" for the vehicles with the given VINs, in that order.
 *
 * If the user has filtered the vehicles manually, returns all of those instead. Returns `undefined` if no filter has
 * been chosen yet.
 */
@Pipe({ name: 'status' })
export class FilterPipe implements PipeTransform {
  transform(
    vehicles: LiveRecord[] | null | undefined,
    filter: string | null | undefined,
    maxCount: number,
    vins: string[] = [],
    manuallyFilteredVehicles: LiveRecord[] = [],
  ): LiveRecord[] | undefined {
    if (!vehicles) return [];
    if (!filter) return undefined;
    if (manuallyFilteredVehicles.length) return manuallyFilteredVehicles;
    const matchingVehicles = filter === 'Vin' ? selectByVin(vehicles, vins) : selectByStatus(vehicles, filter);
    return matchingVehicles.slice(0, maxCount);
  }
}

const selectByStatus = (vehicles: LiveRecord[], chosenStatus: string) =>
  chosenStatus === 'All' ? vehicles : vehicles.filter(({ status }) => status === chosenStatus);

function selectByVin(vehicles: LiveRecord[], vins: string[]) {
  const vehiclesByVin = new Map<string, LiveRecord[]>();
  for (const vehicle of vehicles) {
    vehiclesByVin.set(vehicle.vin, [...(vehiclesByVin.get(vehicle.vin) ?? []), vehicle]);
  }
  return vins.flatMap(vin => vehiclesByVin.get(vin) ?? []);
}
