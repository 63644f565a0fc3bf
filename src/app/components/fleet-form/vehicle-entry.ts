/** What the form holds. */
export interface VehicleEntry {
  plateNo: string;
  imei: string;
  /** The number of the device's SIM card. */
  serialNo: string;
  manufacture: string;
  model: string;
  provider: string;
  travelledKm: string;
  fleetManager: string[];
  vehicleType: string;
  /** Latitude, a comma, longitude. */
  assertLocation: string;
  assertAddress: string;
  km: string;
  fuelType: string;
  cost: string;
  operator: string;
  /** Hours, minutes and seconds joined by colons; the total begins with days. */
  todayEnginehours: string;
  totalEnginehours: string;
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
  alerts?: string[];
  type?: string;
  iconUrl?: string;
  /** The asset's location, "|", its address. */
  location?: string;
  model?: string;
  /** Kilometres, fuel type and cost joined by "-". */
  mileageInit?: string;
  engineHours?: string;
  totalEngineHours?: string;
  operator?: string;
}

export const noOperator = '0';
export const refrigerator = 'REFRIGERATOR';

const emptyEntry: VehicleEntry = {
  plateNo: '',
  imei: '',
  serialNo: '',
  manufacture: '',
  model: '',
  provider: '',
  travelledKm: '0',
  fleetManager: [],
  vehicleType: '',
  assertLocation: '',
  assertAddress: '',
  km: '',
  fuelType: '',
  cost: '',
  operator: '',
  todayEnginehours: '',
  totalEnginehours: '',
};

export function readRow(row?: FleetRow): VehicleEntry {
  if (!row) return emptyEntry;
  const [assertLocation = '', assertAddress = ''] = row.location?.split('|') ?? [];
  const entry: VehicleEntry = {
    ...emptyEntry,
    plateNo: row.plateNo,
    imei: row.imeiNo,
    model: row.model ?? '',
    travelledKm: String(row.odometer ?? ''),
    fleetManager: row.alerts ?? [],
    vehicleType: row.iconUrl ?? '',
    assertLocation,
    assertAddress,
  };
  if (!isEdited(row)) return entry;
  const [km = '', fuelType = '', cost = ''] = row.mileageInit?.split('-') ?? [];
  return {
    ...entry,
    km,
    fuelType,
    cost,
    operator: row.operator || noOperator,
    todayEnginehours: row.engineHours ?? '',
    totalEnginehours: row.totalEngineHours ?? '',
  };
}

export const isEdited = (row?: FleetRow) => row?.submit === 'available';
