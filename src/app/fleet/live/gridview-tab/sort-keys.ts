import { parseWatchmode } from '@app/components/overall-settings/watchmode';
import { getSignalLevel } from '@app/components/vehicle-card/vehicle-readings';
import { toSortableDate } from '@app/services/dates';
import { LiveRecord } from '@app/services/live/live-record';
import { parseNumber } from '@app/services/numbers';

type Rank = (vehicle: LiveRecord) => number | string;

const powerRank: Record<string, number> = { OFF: 1, ON: 3 };

/** The options of the "Sort" field. A lower rank comes first, so that vehicles that need attention are at the top. */
export const sortKeys = {
  watchMode: { label: 'Watched', rank: ({ watchmode }) => (parseWatchmode(watchmode).isOn ? 0 : 1) },
  battery: { label: 'Power cut', rank: ({ powerSupplyVoltage: on }) => (on ? (powerRank[on] ?? 2) : 0) },
  gsm: { label: 'Weak signal', rank: getSignalLevel },
  gps: { label: 'Weak GPS', rank: ({ gps }) => parseNumber(gps) || 0 },
  /** Vehicles that have never reported have no time and come first. */
  transmission: { label: 'Longest without a report', rank: ({ timeStamp }) => toSortableDate(timeStamp) },
  subscription: { label: 'Expiring', rank: ({ warrantyExpiryDate }) => toSortableDate(warrantyExpiryDate || 'never') },
} satisfies Record<string, { label: string; rank: Rank }>;

export type SortKey = keyof typeof sortKeys;

/** Sorts by rank. Vehicles of the same rank keep the order of the fleet. */
export function sortVehicles(vehicles: LiveRecord[], key: SortKey) {
  const rank: Rank = sortKeys[key].rank;
  return vehicles
    .map(vehicle => ({ vehicle, rank: rank(vehicle) }))
    .sort((a, b) => (a.rank < b.rank ? -1 : a.rank > b.rank ? 1 : 0))
    .map(({ vehicle }) => vehicle);
}
