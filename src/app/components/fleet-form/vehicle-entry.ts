import { toNumberText } from '@app/blocks/form/numbers';
import { textOrEmpty } from '@app/services/missing-values';
import { kindOf } from '@app/services/live/vehicle-outlines';
import { splitNames } from '@app/services/server/choices';
import { noManager } from '../vehicle-fitting/vehicle-fitting';

/** What the form holds. */
export interface VehicleEntry {
  plateNo: string;
  imei: string;
  /** The number of the device's SIM card. */
  simNumber: string;
  manufacturer: string;
  model: string;
  provider: string;
  odometer: string;
  managers: string[];
  vehicleType: string;
  /** Latitude, a comma, longitude. */
  location: string;
  address: string;
  mileage: string;
  fuelType: string;
  fuelCost: string;
  operator: string;
  /** Hours, minutes and seconds joined by colons; the total begins with days. */
  engineHours: string;
  totalEngineHours: string;
}

/** A vehicle in the lists of the fleet administration. */
export interface FleetRow {
  /** "available" marks a row that is handed over to be edited. */
  submit?: string;
  vin: string;
  plateNo: string;
  imeiNo: string;
  odometer?: number | string;
  /** The fleet managers who see the vehicle. */
  alerts?: string[] | string | null | number;
  type?: string;
  iconUrl?: string;
  /** The asset's location, "|", its address. */
  location?: string;
  model?: string;
  make?: string;
  /** Kilometres, fuel type and fuelCost joined by "-". */
  mileageInit?: string | number;
  engineHours?: string | number;
  totalEngineHours?: string | number;
  operator?: string | number;
}

export const noOperator = '0';
export const isCooled = (vehicleType: string) => kindOf(vehicleType) === 'REFRIGERATOR';

/** What dealers' forms send where nothing was read from the vehicle. */
export const unread = 'true';
export const readingOf = (value: unknown) => (String(value) === unread ? '' : toNumberText(value));

const emptyEntry: VehicleEntry = {
  plateNo: '',
  imei: '',
  simNumber: '',
  manufacturer: '',
  model: '',
  provider: '',
  odometer: '',
  managers: [],
  vehicleType: '',
  location: '',
  address: '',
  mileage: '',
  fuelType: '',
  fuelCost: '',
  operator: '',
  engineHours: '',
  totalEngineHours: '',
};

export function readRow(row?: FleetRow, odometer = ''): VehicleEntry {
  if (!row) return { ...emptyEntry, odometer };
  const [location, address] = row.location?.split('|') ?? [];
  const entry: VehicleEntry = {
    ...emptyEntry,
    plateNo: textOrEmpty(row.plateNo),
    imei: textOrEmpty(row.imeiNo),
    model: textOrEmpty(row.model),
    odometer: readingOf(row.odometer),
    managers: managersOf(row),
    vehicleType: textOrEmpty(row.iconUrl),
    location: textOrEmpty(location),
    address: textOrEmpty(address),
  };
  if (!isEdited(row)) return entry;
  const [mileage, fuelType, fuelCost] = String(row.mileageInit ?? '').split('-');
  return {
    ...entry,
    mileage: readingOf(mileage),
    fuelType: textOrEmpty(fuelType),
    fuelCost: textOrEmpty(fuelCost),
    operator: textOrEmpty(row.operator || noOperator),
    engineHours: textOrEmpty(row.engineHours || ''),
    totalEngineHours: textOrEmpty(row.totalEngineHours || ''),
  };
}

/** Nobody may be an empty text too, and "No Fleet" where a dealer has chosen it. */
export const managersOf = ({ alerts }: Partial<FleetRow>) =>
  splitNames(alerts).map(name => (name === 'No Fleet' ? noManager : name));

export const isEdited = (row?: FleetRow) => row?.submit === 'available';
