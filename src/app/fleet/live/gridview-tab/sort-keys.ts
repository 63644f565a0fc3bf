import { parseWatchmode } from '@app/components/overall-settings/watchmode';
import { getSignalLevel } from '@app/components/vehicle-card/vehicle-readings';
import { toSortableDate } from '@app/services/dates';
import { LiveRecord } from '@app/services/live/live-record';
import { parseNumber } from '@app/services/numbers';

type GetRank = (vehicle: LiveRecord) => number | string;

/** Sorts vehicles without an expiry date last, because letters come after digits. */
const afterAllDates = 'never';

const getPowerRank: GetRank = ({ powerSupplyVoltage }) => {
  if (!powerSupplyVoltage) return 0;
  if (powerSupplyVoltage === 'OFF') return 1;
  return powerSupplyVoltage === 'ON' ? 3 : 2;
};

/** Options of the "Sort" field. Lower ranks come first, which puts the vehicles that need attention at the top. */
export const sortKeys = {
  watchMode: { label: 'Watched', getRank: ({ watchmode }) => (parseWatchmode(watchmode).isOn ? 0 : 1) },
  mainPower: { label: 'Power cut', getRank: getPowerRank },
  gsm: { label: 'Weak signal', getRank: getSignalLevel },
  gps: { label: 'Weak GPS', getRank: ({ gps }) => parseNumber(gps) || 0 },
  /** Vehicles that have never reported come first, because they have no timestamp. */
  transmission: { label: 'Longest without a report', getRank: ({ timeStamp }) => toSortableDate(timeStamp) },
  subscription: {
    label: 'Expiring',
    getRank: ({ warrantyExpiryDate }) => toSortableDate(warrantyExpiryDate || afterAllDates),
  },
} satisfies Record<string, { label: string; getRank: GetRank }>;

export type SortKey = keyof typeof sortKeys;

/** Sorts by rank. Vehicles with the same rank stay in fleet order. */
export function sortVehicles(vehicles: LiveRecord[], sortKey: SortKey) {
  const getRank: GetRank = sortKeys[sortKey].getRank;
  const rankedVehicles = vehicles.map(vehicle => ({ vehicle, rank: getRank(vehicle) }));
  rankedVehicles.sort((a, b) => {
    if (a.rank === b.rank) return 0;
    return a.rank < b.rank ? -1 : 1;
  });
  return rankedVehicles.map(({ vehicle }) => vehicle);
}
