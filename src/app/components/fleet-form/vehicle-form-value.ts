import { toNumberText } from '@app/blocks/form/numbers';
import { textOrEmpty } from '@app/services/missing-values';
import { getVehicleKind } from '@app/services/live/vehicle-outlines';
import { splitList } from '@app/services/server/choices';
import { noManager } from '../vehicle-registration/vehicle-registration';

export interface VehicleFormValue {
  plateNo: string;
  imei: string;
  simNumber: string;
  manufacturer: string;
  model: string;
  provider: string;
  odometer: string;
  managers: string[];
  vehicleType: string;
  /** "latitude,longitude", although we only enforce this for refrigerated vehicles. */
  location: string;
  address: string;
  mileage: string;
  fuelType: string;
  fuelCost: string;
  operator: string;
  /** Usually "hours:minutes:seconds", but editions without fleet managers accept any text. */
  engineHours: string;
  /** Usually "days:hours:minutes:seconds", with the same exception. */
  totalEngineHours: string;
}

/** A vehicle as the server lists it for fleet administration. */
export interface VehicleRow {
  /** Set to "available" when the row is passed to a form for editing. */
  submit?: string;
  vin: string;
  plateNo: string;
  imeiNo: string;
  odometer?: number | string;
  /** Despite its name, this holds the user names of the fleet managers who can see the vehicle. */
  alerts?: string[] | string | null | number;
  type?: string;
  iconUrl?: string;
  /** "latitude,longitude|address" */
  location?: string;
  model?: string;
  make?: string;
  /** "mileage-fuel type-fuel cost" */
  mileageInit?: string | number;
  engineHours?: string | number;
  totalEngineHours?: string | number;
  /** Operator ID. */
  operator?: string | number;
}

export const noOperator = '0';
export const isRefrigerated = (vehicleType: string) => getVehicleKind(vehicleType) === 'REFRIGERATOR';

/** Placeholder that the dealers' forms may send for a reading that they don't ask for. */
export const emptyReading = 'true';
/** Converts a stored reading to text for a number field. Returns an empty string if there is no reading. */
export const toReadingText = (value: unknown) => (String(value) === emptyReading ? '' : toNumberText(value));

const emptyFormValue: VehicleFormValue = {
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

/**
 * Returns the initial form value for a new vehicle. If the form was opened with a row that isn't marked for editing,
 * some fields are prefilled from it.
 */
export const toNewFormValue = (row: VehicleRow | undefined, defaultOdometer: string): VehicleFormValue =>
  row ? prefillFrom(row) : { ...emptyFormValue, odometer: defaultOdometer };

function prefillFrom(row: VehicleRow): VehicleFormValue {
  const [location, address] = row.location?.split('|') ?? [];
  return {
    ...emptyFormValue,
    plateNo: textOrEmpty(row.plateNo),
    imei: textOrEmpty(row.imeiNo),
    model: textOrEmpty(row.model),
    odometer: toReadingText(row.odometer),
    managers: getManagers(row),
    vehicleType: textOrEmpty(row.iconUrl),
    location: textOrEmpty(location),
    address: textOrEmpty(address),
  };
}

export function toFormValue(row: VehicleRow): VehicleFormValue {
  const [mileage, fuelType, fuelCost] = String(row.mileageInit ?? '').split('-');
  return {
    ...prefillFrom(row),
    mileage: toReadingText(mileage),
    fuelType: textOrEmpty(fuelType),
    fuelCost: textOrEmpty(fuelCost),
    operator: textOrEmpty(row.operator || noOperator),
    engineHours: toDurationText(row.engineHours),
    totalEngineHours: toDurationText(row.totalEngineHours),
  };
}

/** Returns an empty string if the duration is missing or the number 0. */
const toDurationText = (duration?: string | number) => (duration ? textOrEmpty(duration) : '');

/**
 * Returns a vehicle's fleet managers. Vehicles added by a dealer may list "No Fleet" instead, which we convert to
 * `noManager`.
 */
export const getManagers = ({ alerts }: Partial<VehicleRow>) =>
  splitList(alerts).map(name => (name === 'No Fleet' ? noManager : name));

export const isMarkedForEditing = (row?: VehicleRow) => row?.submit === 'available';
