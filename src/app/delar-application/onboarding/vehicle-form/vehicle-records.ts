import { noManager } from '@app/components/vehicle-registration/vehicle-registration';
import { buildDeviceAssignment, buildVehicleRecord } from '@app/components/vehicle-registration/new-vehicle';
import type { StockedDevice } from '../../shared/dealers/dealer-lists';
import {
  usesPhoneLogin,
  CompanyRecords,
  getConfiguredPassword,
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
export type CustomerDevice = typeof emptyCustomer;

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

/** The differences between the pages "Vehicle creation" and "Vehicle registration", which share the form. */
export interface VehiclePageOptions {
  heading: string;
  categories: readonly string[];
  /** Whether the address of an existing company is shown too, and not only asked for when the company is new. */
  showsKnownAddresses: boolean;
  asksForOdometer: boolean;
  asksForRegistrationDetails: boolean;
  /** Whether IMEIs must have 15 digits, and the length and characters of company names are limited. */
  hasStrictFormats: boolean;
  /** The value to send if there is no second provider. */
  missingProvider: string;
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

export const emptyDevice = toDeviceFields({});

/**
 * Returns the id of the company that the user has entered by its id or its name. Any other text, including a name that
 * several companies share, counts as the id of a new company and is returned without surrounding blanks.
 */
export function findCompanyId(
  enteredText: string,
  companyIds: readonly string[],
  companyNames: ReadonlyMap<string, string>,
) {
  const text = enteredText.trim();
  if (!text || companyIds.includes(text)) return text;
  const lowerCaseText = text.toLowerCase();
  const matchingIds = companyIds.filter(id => companyNames.get(id)?.toLowerCase() === lowerCaseText);
  return matchingIds.length === 1 ? matchingIds[0] : text;
}

/** Returns why a new company can't be created with these entries, or `undefined` if it can. */
export function findCompanyError({ password, contact, email, address1, city }: CustomerDevice, hasCountry = true) {
  const needsPassword = !usesPhoneLogin();
  const isPasswordMissing = needsPassword && !password;
  const isComplete = contact && email && address1 && city && hasCountry && !isPasswordMissing;
  if (!isComplete)
    return needsPassword ? 'Password should not contain spaces,Avoid empty Fields' : 'Avoid empty Fields';

  const isContactValid = contact.length === 10;
  const isEmailValid = /@./.test(email);
  const isAddressValid = address1.length > 1 && city.length > 1;
  const isPasswordValid = !password.includes(' ');
  if (isContactValid && isEmailValid && isAddressValid && isPasswordValid) return undefined;
  const message = 'Contact Number should be 10 digits, Check Address or City or Mail';
  return needsPassword ? `${message}, Dont enter blank spaces in Password` : message;
}

const companyExists = 'Company Name Already Available';
const imeiExists = 'ImeiNo Already Exist';
const simExists = 'SimNo Already Exist';
const simNotAvailable = 'SimNo Not Available';
const companyNameTaken = 'Company Name is used by Another Person';

/**
 * Translates the server's check of company, IMEI and SIM number into an error message, or `undefined` if the setup can
 * continue. The server returns one message for each problem. `mayCompanyExist` is true for companies of this dealer.
 */
export function findRegistrationError(
  serverMessage: string | readonly string[] = [],
  { mayCompanyExist, isInStock }: { mayCompanyExist: boolean; isInStock: boolean },
) {
  const messages = [serverMessage].flat();
  const messagesStartWith = (...texts: string[]) => texts.every((text, i) => messages[i] === text);

  if (messagesStartWith('Ok') && messages.length === 1) return undefined;
  if (messagesStartWith(companyExists, 'Ok')) return mayCompanyExist ? undefined : companyNameTaken;
  if (messagesStartWith(imeiExists)) return imeiExists;
  if (messagesStartWith(simExists)) return simExists;
  const [, secondMessage, thirdMessage] = messages;
  const isSimTaken = secondMessage === simExists || (secondMessage === imeiExists && thirdMessage === simExists);
  // Names both numbers, even if the server only mentions the SIM number.
  if (isSimTaken) return `${simExists} and ${imeiExists}`;
  if (messagesStartWith(companyExists, imeiExists, 'Ok')) return `${companyExists} and ${imeiExists}`;
  if (messagesStartWith(simNotAvailable, 'Ok')) {
    return isInStock
      ? 'SimNo Not Available/SerialNo Not Available'
      : 'Sim No / Serial No Invalid or SimNo Not Available';
  }
  if (messagesStartWith(companyExists, simNotAvailable)) return simNotAvailable;
  return isInStock || mayCompanyExist ? 'check the given details' : companyNameTaken;
}

/**
 * Builds the records of a company that is new or still lacks users. The form's `companyName` is its id, which is also the
 * user name of its fleet manager.
 */
export function buildCompanyRecords(
  customer: CustomerDevice,
  name: string,
  dealer: { companyId: string; companySuffix: string },
  countryCode?: string,
) {
  const { companyName: id, contact: contactNo, address1, address2, city, country, email } = customer;
  const password = usesPhoneLogin() ? id : customer.password;
  const company = { id, name, firstName: name, contactNo, email, address: address1, city, country };
  const manager = {
    userName: id,
    password,
    firstName: name,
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
    company: toCompanyRecord({ ...company, password: getConfiguredPassword({ fallback: password }) }, countryCode),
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

/** The server expects this id for the new devices of all dealers. */
const dealerIdOfNewDevices = '3';

export const buildInventoryRecord = (device: CustomerDevice, { missingProvider }: VehiclePageOptions) => ({
  imei: device.imeiNo,
  imeiNo: device.imeiNo,
  manufactureName: device.manufacture,
  modelName: device.model,
  providerName: device.provider,
  simNo: device.simNo,
  additionalSimcard1: device.simNo2,
  Provider2: device.provider2 || missingProvider,
  dealerId: dealerIdOfNewDevices,
});

/** Builds the record that assigns the device to the customer's company. */
export function buildCustomerAssignment(customer: CustomerDevice, { missingProvider }: VehiclePageOptions) {
  const device = {
    imei: customer.imeiNo,
    manufacturer: customer.manufacture,
    model: customer.model,
    provider: customer.provider,
    simNumber: customer.simNo,
  };
  // In this form, the name of a company is also its id and the id of its main user.
  const companyId = customer.companyName;
  return {
    ...buildDeviceAssignment(device, { companyId, userId: companyId }),
    additionalSimcard1: customer.simNo2 || null,
    Provider2: customer.provider2 || missingProvider,
  };
}

/** Separates the company's main users, who may see a vehicle, from the listed fleet managers, who may not. */
function groupVehicleUsers(companyName: string, managers: readonly string[]) {
  const mainUsers = `${companyName}-ca,${companyName}`;
  const otherManagers = managers.filter(manager => manager !== noManager && !mainUsers.includes(manager));
  return { mainUsers, otherManagers: otherManagers.join(',') };
}

/**
 * Builds the record of a new vehicle. `managers` are the fleet managers of the dealer's own company, who may not see
 * the vehicle.
 */
export function buildNewVehicle(
  { companyName, imeiNo }: CustomerDevice,
  { plateNo, assetCategory, odometer }: Vehicle,
  vin: string,
  { asksForOdometer }: Pick<VehiclePageOptions, 'asksForOdometer'>,
  managers: readonly string[],
) {
  const { mainUsers, otherManagers } = groupVehicleUsers(companyName, managers);
  // In this form, the name of a company is also its id and the id of its main user.
  const companyId = companyName;
  // In spite of their names, the keys for e-mail addresses contain the managers who may not see the vehicle.
  const misnamedManagerFields = { emailId: otherManagers, emailID: otherManagers };
  return buildVehicleRecord({
    vin,
    companyId,
    userId: companyId,
    fleetUser: mainUsers,
    ...misnamedManagerFields,
    imeiNo,
    plateNo,
    type: 'Type',
    icon: assetCategory,
    mileageInit: 'true',
    odometer: asksForOdometer ? odometer : undefined,
  });
}

const emptyLocationAndHours = { location: '|', EngineHours: '00:00:00', totalEngineHours: '00:00:00:00' };

/** Builds the record that updates a vehicle. Values that the form doesn't have are sent as empty. */
export function buildVehicleChange(
  { companyName }: CustomerDevice,
  { plateNo, assetCategory, odometer }: Vehicle,
  vin: string,
  managers: readonly string[],
) {
  const { mainUsers, otherManagers } = groupVehicleUsers(companyName, managers);
  return {
    vin,
    plateNo,
    odometer: odometer || '0',
    mileageInit: 'true',
    icon: assetCategory,
    iconUrl: assetCategory,
    operatorID: '',
    checkedUser: mainUsers,
    uncheckedUser: otherManagers,
    ...emptyLocationAndHours,
  };
}
