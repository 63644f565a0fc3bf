import { noManager } from '@app/components/vehicle-registration/vehicle-registration';
import { buildDeviceAssignment, buildVehicleRecord } from '@app/components/vehicle-registration/new-vehicle';
import type { StockedDevice } from '../../shared/dealers/dealer-lists';
import {
  usesPhoneLogin,
  CompanyRecords,
  getInitialPassword,
  toCompanyRecord,
} from '../../shared/companies/company-records';

/** The form's entries for a new or existing customer and a device with its SIM cards. */
export const emptyCustomer = {
  companyName: '',
  contact: '',
  password: '',
  email: '',
  address1: '',
  address2: '',
  city: '',
  country: '',
  imeiNo: '',
  manufacture: '',
  model: '',
  simNo: '',
  provider: '',
  simNo2: '',
  provider2: '',
};
export type Customer = typeof emptyCustomer;

export const emptyVehicle = {
  plateNo: '',
  assetCategory: '',
  odometer: '',
  pancard: '',
  EngineNumber: '',
  ChassisNumber: '',
  VehicleCapacity: '',
  DriverName: '',
};
export type Vehicle = typeof emptyVehicle;

/** The differences between the two screens that use the form. */
export interface FormKind {
  heading: string;
  categories: readonly string[];
  /** Whether the form looks up the company's address and requires the odometer reading. */
  isCreation: boolean;
  /** The value to send if there is no second provider. */
  noProvider: string;
}

/** Converts the inventory's data of a device to fields of the form. */
export const toDeviceFields = (device: StockedDevice) => ({
  manufacture: String(device.manufacturerName ?? ''),
  model: String(device.modelName ?? ''),
  provider: String(device.provider ?? ''),
  simNo: String(device.simCardNo ?? ''),
  simNo2: String(device.additionalSimcard1 ?? ''),
  provider2: String(device.additionalProvider1 ?? ''),
});

/** Returns why a new company can't be created with these entries, or `undefined` if it can. */
export function findCompanyError({ password, contact, email, address1, city }: Customer, hasCountry = true) {
  const hasPassword = !usesPhoneLogin();
  if (![contact, email, address1, city, hasCountry].every(Boolean) || (hasPassword && !password)) {
    return `${hasPassword ? 'Password should not contain spaces,' : ''}Avoid empty Fields`;
  }
  const isValid =
    contact.length === 10 && address1.length > 1 && city.length > 1 && !password.includes(' ') && /@./.test(email);
  if (isValid) return undefined;
  const rules = 'Contact Number should be 10 digits, Check Address or City or Mail';
  return hasPassword ? `${rules}, Dont enter blank spaces in Password` : rules;
}

const [companyExists, imeiExists, simExists, simNotAvailable] = [
  'Company Name Already Available',
  'ImeiNo Already Exist',
  'SimNo Already Exist',
  'SimNo Not Available',
];
const companyNameTaken = 'Company Name is used by Another Person';

/**
 * Translates the server's check of company, IMEI and SIM number into an error message, or `undefined` if the setup can
 * continue. The server returns one message for each problem. An existing company is no problem if it is the dealer's own.
 */
export function findCheckError(message: string | readonly string[] = [], isOwn: boolean, isInStock: boolean) {
  const messages = [message].flat();
  const [first, second, third] = messages;
  if (first === 'Ok' && messages.length === 1) return undefined;
  if (first === companyExists && second === 'Ok') return isOwn ? undefined : companyNameTaken;
  if (first === imeiExists || first === simExists) return first;
  if (second === simExists || (second === imeiExists && third === simExists))
    return 'SimNo Already Exist and ImeiNo Already Exist';
  if (first === companyExists && second === imeiExists && third === 'Ok') {
    return 'Company Name Already Available and ImeiNo Already Exist';
  }
  if (first === simNotAvailable && second === 'Ok') {
    return isInStock
      ? 'SimNo Not Available/SerialNo Not Available'
      : 'Sim No / Serial No Invalid or SimNo Not Available';
  }
  if (first === companyExists && second === simNotAvailable) return simNotAvailable;
  return isInStock || isOwn ? 'check the given details' : companyNameTaken;
}

/** Builds the records of a new company. Its name is also its id and the user name of its fleet manager. */
export function buildCompanyRecords(
  customer: Customer,
  dealer: { companyId: string; companySuffix: string },
  countryCode?: string,
) {
  const { companyName: id, contact: contactNo, address1, address2, city, country, email } = customer;
  const password = usesPhoneLogin() ? id : customer.password;
  const company = { id, name: id, firstName: id, contactNo, email, address: address1, city, country };
  const manager = {
    userName: id,
    password,
    firstName: id,
    categoryrole: 'fleetmanager',
    userCity: city,
    contactNo,
    useraddress1: address1,
    useraddress2: address2,
    userCountry: countryCode,
    emailId: email,
    companyId: id,
    branchId: id,
    applicationType: 'false',
  };
  return {
    query: { providerName: dealer.companyId, companyid: id },
    company: toCompanyRecord({ ...company, password: getInitialPassword(password) }, countryCode),
    manager,
    administrator: {
      companyId: id,
      userId: `${id}-ca`,
      fmid: id,
      emailId: email,
      contactNo,
      password,
      Suffix: dealer.companySuffix,
    },
    idTakenMessage: 'Company Id Already Exist',
  } satisfies CompanyRecords;
}

export const buildInventoryRecord = (device: Customer, { noProvider }: FormKind) => ({
  imei: device.imeiNo,
  imeiNo: device.imeiNo,
  manufactureName: device.manufacture,
  modelName: device.model,
  providerName: device.provider,
  simNo: device.simNo,
  additionalSimcard1: device.simNo2,
  Provider2: device.provider2 || noProvider,
  dealerId: '3',
});

export function buildDealerAssignment(customer: Customer, { noProvider }: FormKind) {
  const { companyName: id, imeiNo: imei, manufacture: manufacturer, model, provider, simNo: simNumber } = customer;
  return {
    ...buildDeviceAssignment({ imei, manufacturer, model, provider, simNumber }, { companyId: id, userId: id }),
    additionalSimcard1: customer.simNo2 || null,
    Provider2: customer.provider2 || noProvider,
  };
}

/** Separates the company's own users, who may see a new vehicle, from its `others`, who may not. */
function groupVehicleUsers(companyName: string, managers: readonly string[]) {
  const fleetUser = `${companyName}-ca,${companyName}`;
  const others = managers.filter(manager => manager !== noManager && !fleetUser.includes(manager)).join(',');
  return { fleetUser, others };
}

/** Builds the record of a new vehicle. `managers` are the fleet managers that the company already has. */
export function buildNewVehicle(
  { companyName, imeiNo }: Customer,
  { plateNo, assetCategory, odometer }: Vehicle,
  vin: string,
  { isCreation }: FormKind,
  managers: readonly string[],
) {
  const { fleetUser, others } = groupVehicleUsers(companyName, managers);
  return buildVehicleRecord({
    vin,
    companyId: companyName,
    userId: companyName,
    fleetUser,
    emailId: others,
    emailID: others,
    imeiNo,
    plateNo,
    type: 'Type',
    icon: assetCategory,
    mileageInit: 'true',
    odometer: isCreation ? odometer : undefined,
  });
}

export function buildVehicleChange(
  { companyName }: Customer,
  { plateNo, assetCategory, odometer }: Vehicle,
  vin: string,
  managers: readonly string[],
) {
  const { fleetUser, others } = groupVehicleUsers(companyName, managers);
  return {
    vin,
    plateNo,
    odometer: odometer || '0',
    mileageInit: 'true',
    icon: assetCategory,
    iconUrl: assetCategory,
    operatorID: '',
    checkedUser: fleetUser,
    uncheckedUser: others,
    location: '|',
    EngineHours: '00:00:00',
    totalEngineHours: '00:00:00:00',
  };
}
