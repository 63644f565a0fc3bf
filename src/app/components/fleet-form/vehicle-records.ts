import { neverLinked, notLinked, untoldPapers, unwiredInputs, usualServices } from './fixed-values';
import { dayText, yearLessADay } from '@app/services/dates';
import type { User } from '@app/services/session/session';
import { environment } from '@env/environment';
import { noManager, type VehicleEntry } from './vehicle-entry';

/** The fleet managers who are to see the vehicle, and the others. */
export function splitManagers(chosen: string[], all: string[]) {
  const others = all.filter(manager => manager !== noManager && !chosen.includes(manager));
  return { chosen: chosen.join(','), others: others.join(',') };
}

const mileageText = ({ mileage, fuelType, fuelCost }: VehicleEntry) => `${mileage}-${fuelType}-${fuelCost}`;

const placeText = ({ location, address }: VehicleEntry) => `${location}|${address}`;

/** The server gives the fixed values their meaning, and relies on every key. */
export function newVehicleRecord(vehicle: VehicleEntry, vin: string, { companyId, userId }: User, managers: string[]) {
  const { chosen, others } = splitManagers(vehicle.managers, managers);
  return {
    companyID: companyId,
    branchID: companyId,
    username: userId,
    emailId: others,
    // The device belongs to the company already, by its assignment.
    imeiNo: '',
    userEntry: environment.alertMail,
    groupColor: '',
    fleetUser: `${userId},${chosen}`,
    plateNo: vehicle.plateNo,
    ...neverLinked,
    type: 'BikeApp',
    icon: vehicle.vehicleType,
    iconUrl: vehicle.vehicleType,
    model: 'Model',
    ...untoldPapers,
    mileageInit: mileageText(vehicle),
    odometer: vehicle.odometer,
    ...usualServices,
    operatorID: vehicle.operator,
    reverseSetting: '0|0|0',
    ...unwiredInputs,
    ...notLinked,
    vin,
  };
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

export function assignment(vehicle: VehicleEntry, { companyId, userId }: User, today = new Date()) {
  return {
    manufacture: vehicle.manufacturer,
    provider: vehicle.provider,
    imei: vehicle.imei,
    checked: 'false',
    simno: vehicle.simNumber,
    modal: vehicle.model,
    companyId,
    userId,
    DefaultWarnty: dayText(yearLessADay(today)),
    convertedDate: dayText(today),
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
