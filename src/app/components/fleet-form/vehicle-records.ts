import type { User } from '@app/services/session/session';
import { noManager } from '../vehicle-registration/vehicle-registration';
import { buildVehicleRecord } from '../vehicle-registration/new-vehicle';
import type { VehicleFormValue } from './vehicle-form-value';

/**
 * Splits the fleet managers into those who can see the vehicle and those who can't. Both are returned as
 * comma-separated lists.
 */
export function splitManagers(selectedManagers: string[], allManagers: string[]) {
  const otherManagers = allManagers.filter(manager => manager !== noManager && !selectedManagers.includes(manager));
  return { withAccess: selectedManagers.join(','), withoutAccess: otherManagers.join(',') };
}

const joinMileage = ({ mileage, fuelType, fuelCost }: VehicleFormValue) => `${mileage}-${fuelType}-${fuelCost}`;

const joinLocation = ({ location, address }: VehicleFormValue) => `${location}|${address}`;

/** The server expects this `type` for every vehicle that a fleet owner adds. */
const fixedType = 'BikeApp';

export function buildNewVehicle(
  vehicle: VehicleFormValue,
  vin: string,
  { companyId, userId }: User,
  allManagers: string[],
) {
  const managers = splitManagers(vehicle.managers, allManagers);
  const usersWithAccess = `${userId},${managers.withAccess}`;
  return buildVehicleRecord({
    vin,
    companyId,
    userId,
    fleetUser: usersWithAccess,
    // Despite its name, this holds the fleet managers who can't see the vehicle.
    emailId: managers.withoutAccess,
    // Left empty because the server uses the device that was last assigned to the company.
    imeiNo: '',
    plateNo: vehicle.plateNo,
    type: fixedType,
    icon: vehicle.vehicleType,
    iconUrl: vehicle.vehicleType,
    mileageInit: joinMileage(vehicle),
    odometer: vehicle.odometer,
    operatorID: vehicle.operator,
  });
}

/** "hours:minutes:seconds" */
const noEngineHours = '00:00:00';
/** "days:hours:minutes:seconds" */
const noTotalEngineHours = '00:00:00:00';

export function buildVehicleUpdate(vehicle: VehicleFormValue, vin: string, allManagers: string[]) {
  const managers = splitManagers(vehicle.managers, allManagers);
  return {
    vin,
    plateNo: vehicle.plateNo,
    odometer: vehicle.odometer,
    mileageInit: joinMileage(vehicle),
    icon: vehicle.vehicleType,
    iconUrl: vehicle.vehicleType,
    operatorID: vehicle.operator,
    checkedUser: managers.withAccess,
    uncheckedUser: managers.withoutAccess,
    location: joinLocation(vehicle),
    EngineHours: vehicle.engineHours || noEngineHours,
    totalEngineHours: vehicle.totalEngineHours || noTotalEngineHours,
  };
}

/**
 * Builds the request body that saves a refrigerated vehicle's location. It also asks the server to create a zone around
 * the location, named after the plate number.
 */
export function buildAssetLocation(
  vehicle: VehicleFormValue,
  vin: string,
  { companyId, userId }: User,
  zoneCircle?: string,
) {
  const zoneName = vehicle.plateNo;
  return {
    location: joinLocation(vehicle),
    vin,
    area: 'Preferred',
    latlng: zoneCircle,
    shape: 'Circle',
    zone: zoneName,
    userId,
    companyId,
    branchId: companyId,
    operation: 'association',
  };
}
