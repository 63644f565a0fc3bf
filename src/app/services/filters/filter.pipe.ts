import { Pipe, PipeTransform } from '@angular/core';
import { LiveRecord } from '../live/live-record';

/**
 * Returns the first `count` vehicles with a status, or of "All". For "Vin", returns those in `statusGrid`, in its
 * order.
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
    return manualFilter.length ? manualFilter : select(items, terms, statusGrid).slice(0, count);
  }
}

function select(items: LiveRecord[], terms: string, vins: string[]) {
  if (terms === 'All') return items;
  if (terms !== 'Vin') return items.filter(({ status }) => status === terms);
  const byVin = new Map<string, LiveRecord[]>();
  for (const item of items) byVin.set(item.vin, [...(byVin.get(item.vin) ?? []), item]);
  return vins.flatMap(vin => byVin.get(vin) ?? []);
}
