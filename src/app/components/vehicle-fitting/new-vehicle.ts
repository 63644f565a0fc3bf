import { isoDate, lastDayOfTerm } from '@app/services/dates';
import type { User } from '@app/services/session/session';
import { environment } from '@env/environment';

interface Device {
  imei: string;
  manufacturer: string;
  model: string;
  provider: string;
  simNumber: string;
}

/** What a company adds to its fleet. The servers want some of it from owners only, and some from dealers. */
interface NewVehicle {
  vin: string;
  companyId: string;
  userId: string;
  /** Who is to see the vehicle, and the other fleet managers; dealers name these twice. */
  fleetUser: string;
  emailId: string;
  emailID?: string;
  imeiNo: string;
  plateNo: string;
  type: string;
  icon: string;
  iconUrl?: string;
  mileageInit: string;
  odometer?: string;
  operatorID?: string;
}

/** A device's warranty begins when it goes to a customer, and lasts a year. */
export const warrantyFrom = (today = new Date()) => ({
  DefaultWarnty: isoDate(lastDayOfTerm(today)),
  convertedDate: isoDate(today),
});

export const assignment = (device: Device, { companyId, userId }: User, today?: Date) => ({
  manufacture: device.manufacturer,
  provider: device.provider,
  imei: device.imei,
  checked: 'false',
  simno: device.simNumber,
  modal: device.model,
  companyId,
  userId,
  ...warrantyFrom(today),
});

export const unwiredInputs = {
  digitalInput1: '|',
  digitalInput2: '|',
  digitalInput3: '|',
  digitalInput4: '|',
  DigitalOutput: '|||',
  analoginput1: '|||',
  analoginput2: '|||',
  analoginput3: '|||',
  analoginput4: '|||',
  onewiredinput: '',
  actual1: '',
  mv1: '',
  actual2: '',
  mv2: '',
  actual3: '',
  mv3: '',
  actual4: '',
  mv4: '',
};

/** The server gives the fixed values their meaning, and relies on every key and on their order. */
export const newVehicleRecord = (vehicle: NewVehicle) => ({
  companyID: vehicle.companyId,
  branchID: vehicle.companyId,
  username: vehicle.userId,
  emailId: vehicle.emailId,
  emailID: vehicle.emailID,
  imeiNo: vehicle.imeiNo,
  userEntry: environment.alertMail,
  groupColor: '',
  fleetUser: vehicle.fleetUser,
  plateNo: vehicle.plateNo,
  oldCheckRoad: 0,
  oldcheckFreeForm: 0,
  oldcheckGeoZone: 0,
  oldchecklandMark: 0,
  oldcheckshift: 0,
  type: vehicle.type,
  icon: vehicle.icon,
  iconUrl: vehicle.iconUrl,
  model: 'Model',
  group: 'true',
  dateofpurchase: 'true',
  insuranceExpiry: 'true',
  landMark: 'true',
  prefRest: 'true',
  expectedvehiclemilage: '0',
  contactNo: 'true',
  fuelTanklit: 'true',
  roadGeo: 'true',
  freeForm: 'true',
  additionalWarranty: 'true',
  dateofreg: 'true',
  regexpiry: 'true',
  mileageInit: vehicle.mileageInit,
  odometer: vehicle.odometer,
  preventiveselect: 3000,
  preventivelimitselect: 30,
  scheduleselect: 3000,
  schedulelimitselect: 30,
  PreventiveMaintenanceType: 'hours',
  operatorID: vehicle.operatorID,
  reverseSetting: '0|0|0',
  ...unwiredInputs,
  checkDevice: 0,
  checkOperator: 0,
  checkshift: -1,
  checkRoadGeo: -1,
  checkFreeForm: -1,
  checkGeoZone: -1,
  checklandMark: -1,
  showHierarchy: false,
  vin: vehicle.vin,
});
