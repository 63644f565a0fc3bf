import { Pipe, PipeTransform } from '@angular/core';
import { LiveRecord } from '../live/live-record';

/**
 * Returns the first `count` vehicles with the status `terms`, or of all vehicles if `terms` is "All". If it is "Vin",
 * returns the vehicles whose VINs are in `statusGrid`, in that order. A `manualFilter` is returned unchanged.
 */
@Pipe({ name: 'status' })
export class FilterPipe implements PipeTransform {
  transform(
    items: LiveRecord[] | null | undefined,
    terms: string | null | undefined,
    count: number,
    statusGrid: string[] = [],
    manualFilter: LiveRecord[] = [],
  ): LiveRecord[] | undefined {
    if (!items) return [];
    if (!terms) return undefined;
    if (manualFilter.length) return manualFilter;
    return filterByStatus(items, terms, statusGrid).slice(0, count);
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
