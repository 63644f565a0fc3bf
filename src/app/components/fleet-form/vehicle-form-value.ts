import { toNumberText } from '@app/blocks/form/numbers';
import { textOrEmpty } from '@app/services/missing-values';
import { getVehicleKind } from '@app/services/live/vehicle-outlines';
import { splitList } from '@app/services/server/choices';
import { noManager } from '../vehicle-registration/vehicle-registration';

export interface VehicleFormValue {
  plateNo: string;
  imei: string;
  /** SIM number of the device's card. */
  simNumber: string;
  manufacturer: string;
  model: string;
  provider: string;
  odometer: string;
  managers: string[];
  vehicleType: string;
  /** "latitude,longitude" */
  location: string;
  address: string;
  mileage: string;
  fuelType: string;
  fuelCost: string;
  operator: string;
  /** "hours:minutes:seconds" */
  engineHours: string;
  /** "days:hours:minutes:seconds" */
  totalEngineHours: string;
}

/** A vehicle in the lists of the fleet administration. */
export interface VehicleRow {
  /** "available" if the row was passed to a form to be edited. */
  submit?: string;
  vin: string;
  plateNo: string;
  imeiNo: string;
  odometer?: number | string;
  /** User names of the fleet managers who see the vehicle, in spite of the name. */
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
  /** Id of the operator. */
  operator?: string | number;
}

export const noOperator = '0';
export const isRefrigerated = (vehicleType: string) => getVehicleKind(vehicleType) === 'REFRIGERATOR';

/** Dealers' forms send this value for readings that the user left empty. */
export const emptyReading = 'true';
/** Returns a reading for a number field; '' if the user left it empty. */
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

/** Returns the form's value for a new vehicle. A row that is not marked for editing prefills some of the fields. */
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

/** Returns the form's value for an existing vehicle. */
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

/** Returns '' for a missing duration, and for 0. */
const toDurationText = (duration?: string | number) => (duration ? textOrEmpty(duration) : '');

/** Returns the fleet managers of a vehicle. Dealers' forms write "No Fleet" for a vehicle without one. */
export const getManagers = ({ alerts }: Partial<VehicleRow>) =>
  splitList(alerts).map(name => (name === 'No Fleet' ? noManager : name));

export const isMarkedForEditing = (row?: VehicleRow) => row?.submit === 'available';
