import { noManager } from '@app/components/vehicle-registration/vehicle-registration';
import { buildDeviceAssignment, buildVehicleRecord } from '@app/components/vehicle-registration/new-vehicle';
import type { StockedDevice } from '../../shared/dealers/dealer-lists';
import {
  usesPhoneLogin,
  CompanyRecords,
  getConfiguredPassword,
  toCompanyRecord,
} from '../../shared/companies/company-records';

/** Initial form values for a new or existing customer and a device with its SIM cards. */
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

/** Options that differ between the "Vehicle creation" and "Vehicle registration" pages, which share a form. */
export interface VehiclePageOptions {
  heading: string;
  categories: readonly string[];
  /** Whether to show the address of an existing company. For a new company, the form always asks for it. */
  showsKnownAddresses: boolean;
  asksForOdometer: boolean;
  asksForRegistrationDetails: boolean;
  /** Whether IMEIs must have exactly 15 digits, and the names of new companies are limited in length and characters. */
  hasStrictFormats: boolean;
  /** Sent as the second provider if the device doesn't have one. */
  missingProvider: string;
}

/** Maps a device from the inventory to the form's fields. */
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
 * Returns the ID of the company that the user entered, either by ID or by name. We treat any other text as the ID of a
 * new company and return it trimmed. That includes names shared by several companies.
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

/** Validates the entries for a new company. Returns an error message, or `undefined` if they're valid. */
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
 * Turns the server's validation result for the company, IMEI and SIM number into an error message. Returns `undefined`
 * if the setup can continue. The server lists any problems and then "Ok", but only sends the first three of these
 * texts. `mayCompanyExist` says whether it's fine if the server already has the company. That's the case for the
 * dealer's own companies, and for one that an earlier attempt left unfinished.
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
  // Mention both numbers, even if the server only complained about the SIM number.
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
 * Builds the records for creating a company, or for completing one that still lacks users. The form's `companyName` is
 * the company's ID and also its fleet manager's user name.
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

/** Sent as the dealer ID of every device added with this form, no matter which dealer is logged in. */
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
  // The form's `companyName` is the company's ID. When we create a company, its fleet manager gets the same ID.
  const companyId = customer.companyName;
  return {
    ...buildDeviceAssignment(device, { companyId, userId: companyId }),
    additionalSimcard1: customer.simNo2 || null,
    Provider2: customer.provider2 || missingProvider,
  };
}

/**
 * Splits the users by whether they can see the vehicle: the company's main users can, the other fleet managers in the
 * list can't.
 */
function groupVehicleUsers(companyName: string, managers: readonly string[]) {
  const mainUsers = `${companyName}-ca,${companyName}`;
  const otherManagers = managers.filter(manager => manager !== noManager && !mainUsers.includes(manager));
  return { mainUsers, otherManagers: otherManagers.join(',') };
}

/**
 * Builds the record for a new vehicle. `managers` are the fleet managers of the dealer's own company, who must not get
 * access to the vehicle.
 */
export function buildNewVehicle(
  { companyName, imeiNo }: CustomerDevice,
  { plateNo, assetCategory, odometer }: Vehicle,
  vin: string,
  { asksForOdometer }: Pick<VehiclePageOptions, 'asksForOdometer'>,
  managers: readonly string[],
) {
  const { mainUsers, otherManagers } = groupVehicleUsers(companyName, managers);
  // The form's `companyName` is the company's ID. When we create a company, its fleet manager gets the same ID.
  const companyId = companyName;
  // Despite their names, these fields contain the managers who don't get access to the vehicle, not email addresses.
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

/**
 * Builds the record for updating a vehicle. The form has no fields for the operator, location and engine hours, so we
 * send empty values for them.
 */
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
