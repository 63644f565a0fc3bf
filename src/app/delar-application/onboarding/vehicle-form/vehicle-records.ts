import { noManager } from '@app/components/vehicle-registration/vehicle-registration';
import { buildDeviceAssignment, buildVehicleRecord } from '@app/components/vehicle-registration/new-vehicle';
import type { StockedDevice } from '../../shared/dealers/dealer-lists';
import { byPhone, CompanyRecords, initialPassword, providedCompany } from '../../shared/companies/company-records';

/** A customer, new or not, and a device with its SIM cards. */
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

/** Where the two screens that put vehicles into service differ. */
export interface FormKind {
  heading: string;
  categories: readonly string[];
  /** Looks a company's address up, and reads the odometer. */
  isCreation: boolean;
  /** How the servers are told that there is no second SIM card's provider. */
  noProvider: string;
}

/** What the inventory knows of a device, as the form holds it. */
export const toDeviceFields = (device: StockedDevice) => ({
  manufacture: String(device.manufacturerName ?? ''),
  model: String(device.modelName ?? ''),
  provider: String(device.provider ?? ''),
  simNo: String(device.simCardNo ?? ''),
  simNo2: String(device.additionalSimcard1 ?? ''),
  provider2: String(device.additionalProvider1 ?? ''),
});

/** Why a new company can't be created so; nothing where it can. */
export function findCompanyError({ password, contact, email, address1, city }: Customer, hasCountry = true) {
  const hasPassword = !byPhone();
  if (![contact, email, address1, city, hasCountry].every(Boolean) || (hasPassword && !password)) {
    return `${hasPassword ? 'Password should not contain spaces,' : ''}Avoid empty Fields`;
  }
  const isGood =
    contact.length === 10 && address1.length > 1 && city.length > 1 && !password.includes(' ') && /@./.test(email);
  if (isGood) return undefined;
  const rules = 'Contact Number should be 10 digits, Check Address or City or Mail';
  return hasPassword ? `${rules}, Dont enter blank spaces in Password` : rules;
}

const [hasCompany, hasImei, hasSim, noSim] = [
  'Company Name Already Available',
  'ImeiNo Already Exist',
  'SimNo Already Exist',
  'SimNo Not Available',
];
const companyNameTaken = 'Company Name is used by Another Person';

/**
 * What the server's check of company, IMEI and SIM together forbids; nothing where the work can go on. The company may
 * be one of the dealer's, and the device one of the inventory.
 */
export function findCheckError(message: string | readonly string[] = [], isOwn: boolean, isInStock: boolean) {
  const said = [message].flat();
  const [first, second, third] = said;
  if (first === 'Ok' && said.length === 1) return undefined;
  if (first === hasCompany && second === 'Ok') return isOwn ? undefined : companyNameTaken;
  if (first === hasImei || first === hasSim) return first;
  if (second === hasSim || (second === hasImei && third === hasSim))
    return 'SimNo Already Exist and ImeiNo Already Exist';
  if (first === hasCompany && second === hasImei && third === 'Ok') {
    return 'Company Name Already Available and ImeiNo Already Exist';
  }
  if (first === noSim && second === 'Ok') {
    return isInStock
      ? 'SimNo Not Available/SerialNo Not Available'
      : 'Sim No / Serial No Invalid or SimNo Not Available';
  }
  if (first === hasCompany && second === noSim) return noSim;
  return isInStock || isOwn ? 'check the given details' : companyNameTaken;
}

/** The company's name is its id and its manager's too. */
export function buildCompanyRecords(
  customer: Customer,
  dealer: { companyId: string; companySuffix: string },
  countryCode?: string,
) {
  const { companyName: id, contact: contactNo, address1, address2, city, country, email } = customer;
  const password = byPhone() ? id : customer.password;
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
    company: providedCompany({ ...company, password: initialPassword(password) }, countryCode),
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

/** A new vehicle is seen by its company's own users. */
function groupVehicleUsers(companyName: string, managers: readonly string[]) {
  const fleetUser = `${companyName}-ca,${companyName}`;
  const others = managers.filter(manager => manager !== noManager && !fleetUser.includes(manager)).join(',');
  return { fleetUser, others };
}

/** Managers are those of an old company. */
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
