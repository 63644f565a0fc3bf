import { CellColours, Column } from '@app/blocks/data-grid/column';
import { parseWatchmode } from '@app/components/overall-settings/watchmode';
import { isOn, getSignalLevel, formatStatus, getTemperatures } from '@app/components/vehicle-card/vehicle-readings';
import { formatTimeOrDate, toSortableDate } from '@app/services/dates';
import { hasPosition, LiveRecord, noPositionText } from '@app/services/live/live-record';
import { statusColor, getVehicleImagePath } from '@app/services/live/vehicle-outlines';
import { today } from '@app/services/today';
import type { SortKey } from '../sort-keys';

/** Darkens a status colour so that text in this colour has enough contrast. */
const darken = (colour: string) => `color-mix(in srgb, ${colour} 52%, black)`;

/** Changes a cell's text colour but not its background. */
const withTextColour = (ink: string): CellColours => ({ background: '', ink });

const plateColumn: Column<LiveRecord> = {
  field: 'plateNo',
  title: 'Vehicle',
  width: 200,
  picture: ({ icon, status }) => getVehicleImagePath(icon, status),
};

const statusColumn: Column<LiveRecord> = {
  field: 'status',
  title: 'Status',
  width: 128,
  text: formatStatus,
  cellColours: ({ status }) => withTextColour(darken(statusColor[status])),
};

const speedColumn: Column<LiveRecord> = {
  field: 'speed',
  title: 'km/h',
  kind: 'number',
  width: 59,
  cellColours: ({ speed }) => (speed ? undefined : withTextColour('var(--ink-faint)')),
};

const formatTemperatures = (vehicle: LiveRecord) =>
  getTemperatures(vehicle)
    .map(({ value }) => value)
    .join(', ');

const temperatureColumn: Column<LiveRecord> = {
  field: 'temprature1Val',
  title: 'Temperature',
  width: 132,
  text: formatTemperatures,
  // The second sensor may report a temperature even if the first one doesn't.
  emptyText: formatTemperatures,
  sortValue: vehicle => getTemperatures(vehicle)[0]?.degrees ?? -Infinity,
};

const timeColumns: Column<LiveRecord>[] = [
  { field: 'timeDifference', title: 'Duration', width: 84 },
  {
    field: 'lastUpdDate',
    title: 'Updated',
    width: 82,
    text: ({ lastUpdDate }) => formatTimeOrDate(lastUpdDate, today()),
    sortValue: ({ lastUpdDate }) => toSortableDate(lastUpdDate),
  },
];

const buildLocationColumn = (loadAddress: (vehicle: LiveRecord) => void): Column<LiveRecord> => ({
  field: 'location',
  title: 'Location',
  emptyText: vehicle => (hasPosition(vehicle) ? 'Show address' : noPositionText),
  cellColours: ({ location }) => (location ? undefined : withTextColour('var(--hint)')),
  onClick: vehicle => {
    if (!vehicle.location && hasPosition(vehicle)) loadAddress(vehicle);
  },
});

/**
 * Columns that only appear while the list is sorted by them. `transmission` isn't listed because the "Updated" column
 * is always there.
 */
const extraColumnsBySortKey: Partial<Record<SortKey, Column<LiveRecord>>> = {
  watchMode: {
    field: 'watchmode',
    title: 'Watch mode',
    text: ({ watchmode }) => (parseWatchmode(watchmode).isOn ? 'On' : 'Off'),
    emptyText: 'Off',
  },
  mainPower: {
    field: 'powerSupplyVoltage',
    title: 'Main power',
    text: ({ powerSupplyVoltage }) => (isOn(powerSupplyVoltage) ? 'On' : 'Off'),
    emptyText: 'Unknown',
  },
  gsm: { field: 'gsmSignalStrength', title: 'Signal', text: vehicle => `${getSignalLevel(vehicle)} of 5` },
  gps: { field: 'gps', title: 'GPS' },
  subscription: { field: 'warrantyExpiryDate', title: 'Expires' },
};

interface ColumnOptions {
  showsTemperatures: boolean;
  sortKey?: SortKey;
  /** Looks up a missing address. Called when the user clicks on its cell. */
  loadAddress: (vehicle: LiveRecord) => void;
}

/**
 * Returns the grid's columns, with either speeds or temperatures. The last column shows the value that the list is
 * sorted by. If the list isn't sorted, or another column already shows that value, the last column shows the location.
 * If you widen a column, also increase the 679px in `vtsgrid.component.css`.
 */
export function buildVehicleColumns({ showsTemperatures, sortKey, loadAddress }: ColumnOptions): Column<LiveRecord>[] {
  const sortedColumn = sortKey && extraColumnsBySortKey[sortKey];
  const lastColumn = sortedColumn ?? buildLocationColumn(loadAddress);
  return [
    plateColumn,
    statusColumn,
    showsTemperatures ? temperatureColumn : speedColumn,
    ...timeColumns,
    { ...lastColumn, width: 109, fillsSpace: true },
  ];
}
