import type { User } from '@app/services/session/session';
import { noManager } from '../vehicle-fitting/vehicle-fitting';
import { newVehicleRecord } from '../vehicle-fitting/new-vehicle';
import type { VehicleEntry } from './vehicle-entry';

/** The fleet managers who are to see the vehicle, and the others. */
export function splitManagers(chosen: string[], all: string[]) {
  const others = all.filter(manager => manager !== noManager && !chosen.includes(manager));
  return { chosen: chosen.join(','), others: others.join(',') };
}

const mileageText = ({ mileage, fuelType, fuelCost }: VehicleEntry) => `${mileage}-${fuelType}-${fuelCost}`;

const placeText = ({ location, address }: VehicleEntry) => `${location}|${address}`;

export function addedVehicle(vehicle: VehicleEntry, vin: string, { companyId, userId }: User, managers: string[]) {
  const { chosen, others } = splitManagers(vehicle.managers, managers);
  return newVehicleRecord({
    vin,
    companyId,
    userId,
    fleetUser: `${userId},${chosen}`,
    emailId: others,
    // The device belongs to the company already, by its assignment.
    imeiNo: '',
    plateNo: vehicle.plateNo,
    type: 'BikeApp',
    icon: vehicle.vehicleType,
    iconUrl: vehicle.vehicleType,
    mileageInit: mileageText(vehicle),
    odometer: vehicle.odometer,
    operatorID: vehicle.operator,
  });
}

export function vehicleUpdate(vehicle: VehicleEntry, vin: string, managers: string[]) {
  const { chosen, others } = splitManagers(vehicle.managers, managers);
  return {
    vin,
    plateNo: vehicle.plateNo,
    odometer: vehicle.odometer,
    mileageInit: mileageText(vehicle),
    icon: vehicle.vehicleType,
    iconUrl: vehicle.vehicleType,
    operatorID: vehicle.operator,
    checkedUser: chosen,
    uncheckedUser: others,
    location: placeText(vehicle),
    EngineHours: vehicle.engineHours || '00:00:00',
    totalEngineHours: vehicle.totalEngineHours || '00:00:00:00',
  };
}

/** Where a cooled vehicle stands, with the zone around it. */
export const locationRecord = (vehicle: VehicleEntry, vin: string, { companyId, userId }: User, zone?: string) => ({
  location: placeText(vehicle),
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
