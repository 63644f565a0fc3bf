import type { User } from '@app/services/session/session';
import { noManager } from '../vehicle-registration/vehicle-registration';
import { buildVehicleRecord } from '../vehicle-registration/new-vehicle';
import type { VehicleFormValue } from './vehicle-form-value';

/** Returns the fleet managers who may see the vehicle, and the company's others, each joined by commas. */
export function splitManagers(selectedManagers: string[], allManagers: string[]) {
  const others = allManagers.filter(manager => manager !== noManager && !selectedManagers.includes(manager));
  return { selected: selectedManagers.join(','), others: others.join(',') };
}

const joinMileage = ({ mileage, fuelType, fuelCost }: VehicleFormValue) => `${mileage}-${fuelType}-${fuelCost}`;

const joinLocation = ({ location, address }: VehicleFormValue) => `${location}|${address}`;

export function buildNewVehicle(
  vehicle: VehicleFormValue,
  vin: string,
  { companyId, userId }: User,
  allManagers: string[],
) {
  const { selected, others } = splitManagers(vehicle.managers, allManagers);
  return buildVehicleRecord({
    vin,
    companyId,
    userId,
    fleetUser: `${userId},${selected}`,
    emailId: others,
    // Empty, because the device has already been assigned to the company.
    imeiNo: '',
    plateNo: vehicle.plateNo,
    // The server expects this value for all vehicles that fleet owners add.
    type: 'BikeApp',
    icon: vehicle.vehicleType,
    iconUrl: vehicle.vehicleType,
    mileageInit: joinMileage(vehicle),
    odometer: vehicle.odometer,
    operatorID: vehicle.operator,
  });
}

export function buildVehicleUpdate(vehicle: VehicleFormValue, vin: string, allManagers: string[]) {
  const { selected, others } = splitManagers(vehicle.managers, allManagers);
  return {
    vin,
    plateNo: vehicle.plateNo,
    odometer: vehicle.odometer,
    mileageInit: joinMileage(vehicle),
    icon: vehicle.vehicleType,
    iconUrl: vehicle.vehicleType,
    operatorID: vehicle.operator,
    checkedUser: selected,
    uncheckedUser: others,
    location: joinLocation(vehicle),
    EngineHours: vehicle.engineHours || '00:00:00',
    totalEngineHours: vehicle.totalEngineHours || '00:00:00:00',
  };
}

/** Builds the record that stores the location of a refrigerated vehicle, with the `zone` around it. */
export const buildAssetLocation = (
  vehicle: VehicleFormValue,
  vin: string,
  { companyId, userId }: User,
  zone?: string,
) => ({
  location: joinLocation(vehicle),
  vin,
  area: 'Preferred',
  latlng: zone,
  shape: 'Circle',
  zone: vehicle.plateNo,
  userId,
  companyId,
  branchId: companyId,
  operation: 'association',
});
