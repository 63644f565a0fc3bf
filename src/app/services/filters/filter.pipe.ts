import { Pipe, PipeTransform } from '@angular/core';
import { LiveRecord } from '../live/live-record';

/**
 * Returns the first vehicles with a status, or of all vehicles if the status is "All". If it is "Vin", returns the
 * vehicles with the given VINs, in that order. If the user has filtered the vehicles, returns those.
 */
@Pipe({ name: 'status' })
export class FilterPipe implements PipeTransform {
  transform(
    vehicles: LiveRecord[] | null | undefined,
    statusOrVin: string | null | undefined,
    maxCount: number,
    vins: string[] = [],
    manuallyFilteredVehicles: LiveRecord[] = [],
  ): LiveRecord[] | undefined {
    if (!vehicles) return [];
    if (!statusOrVin) return undefined;
    if (manuallyFilteredVehicles.length) return manuallyFilteredVehicles;
    return filterByStatus(vehicles, statusOrVin, vins).slice(0, maxCount);
  }
}

function filterByStatus(vehicles: LiveRecord[], statusOrVin: string, vins: string[]) {
  if (statusOrVin === 'All') return vehicles;
  if (statusOrVin !== 'Vin') return vehicles.filter(({ status }) => status === statusOrVin);
  const vehiclesByVin = new Map<string, LiveRecord[]>();
  for (const vehicle of vehicles) {
    vehiclesByVin.set(vehicle.vin, [...(vehiclesByVin.get(vehicle.vin) ?? []), vehicle]);
  }
  return vins.flatMap(vin => vehiclesByVin.get(vin) ?? []);
}
