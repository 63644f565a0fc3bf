import { toIsoDate, getLastDayOfTerm } from '@app/services/dates';
import type { User } from '@app/services/session/session';
import { environment } from '@env/environment';

interface Device {
  imei: string;
  manufacturer: string;
  model: string;
  provider: string;
  simNumber: string;
}

/**
 * What we need to know about a new vehicle. Some of the optional fields are only set by the fleet owners' form, others
 * only by the dealers' form.
 */
interface NewVehicle {
  vin: string;
  companyId: string;
  userId: string;
  /** Comma-separated IDs of the users who may see the vehicle. */
  fleetUser: string;
  /**
   * Not an email address, but a comma-separated list of fleet managers who may not see the vehicle. The dealers' form
   * sends the same list as `emailID`, too.
   */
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

/** A device's warranty starts on the day it is assigned to a customer, and lasts one year. */
export const buildWarrantyDates = (today = new Date()) => ({
  DefaultWarnty: toIsoDate(getLastDayOfTerm(today)),
  convertedDate: toIsoDate(today),
});

/** Builds the record that assigns a device to a company. `today` is the start of the warranty. */
export const buildDeviceAssignment = (device: Device, { companyId, userId }: User, today?: Date) => ({
  manufacture: device.manufacturer,
  provider: device.provider,
  imei: device.imei,
  checked: 'false',
  simno: device.simNumber,
  modal: device.model,
  companyId,
  userId,
  ...buildWarrantyDates(today),
});

/** Input and output settings for a device that has nothing connected to it. */
export const unusedInputs = {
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

/**
 * Builds the record that adds a vehicle. Don't remove or reorder keys, or change the fixed values: the server expects
 * them exactly like this.
 */
export const buildVehicleRecord = (vehicle: NewVehicle) => ({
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
  ...unusedInputs,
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
