import { unusedInputs } from '@app/components/vehicle-registration/new-vehicle';
import { isDataRecord } from '@app/services/server/response-meaning';
import type { Stored } from '@app/services/session/stored';
import { environment } from '@env/environment';
import type { CompanyVehicle } from '../../shared/dealers/dealer-lists';

type Company = Stored['selectedCompanyData'];

interface NewVehicle {
  plateNo: string;
  imeiNo: string;
  assert: string;
  fleetManager: string;
}

/**
 * The records linked to a vehicle. An empty link is `null`, or an empty string if the server sent the string "null".
 * The server may also leave out keys.
 */
type LinkedRecords = Partial<
  Record<'OperatorId' | 'effFrom' | 'freeformid' | 'geozones_id' | 'landmark' | 'routeid', string | null>
>;

/** The server's response to an unknown VIN. */
export const unknownVehicle = 'no date';

/**
 * Parses the records linked to a vehicle. Returns `unknownVehicle` if the server doesn't know the VIN, and `undefined`
 * for error messages and other unexpected responses.
 */
export function parseLinkedRecords(response: unknown) {
  if (response === unknownVehicle) return response;
  return isDataRecord(response) ? (response as LinkedRecords) : undefined;
}

/** The server expects this string in many fields that our form doesn't have, even for dates and numbers. */
const valueOfMissingField = 'true';

/** Builds the record of a new vehicle. The server requires every key, including those that the form doesn't have. */
export const buildVehicleAsset = (
  { plateNo, imeiNo, assert: assetCategory, fleetManager }: NewVehicle,
  vin: string,
  { companyId, userId }: Company,
) => ({
  vin,
  companyID: companyId,
  branchID: companyId,
  username: companyId,
  emailId: companyId,
  userEntry: environment.alertMail,
  imeiNo,
  fleetUser: `${userId},${fleetManager}`,
  group: valueOfMissingField,
  plateNo,
  odometer: valueOfMissingField,
  type: 'type',
  model: 'model',
  dateofpurchase: valueOfMissingField,
  insuranceExpiry: valueOfMissingField,
  expectedvehiclemilage: '0',
  contactNo: valueOfMissingField,
  fuelTanklit: valueOfMissingField,
  additionalWarranty: valueOfMissingField,
  dateofreg: valueOfMissingField,
  regexpiry: valueOfMissingField,
  mileageInit: valueOfMissingField,
  ...unusedInputs,
  onewiredinput: '|||',
  assetCategory,
  roadGeo: valueOfMissingField,
  freeForm: valueOfMissingField,
  prefRest: valueOfMissingField,
  landMark: valueOfMissingField,
  icon: assetCategory,
  shift: valueOfMissingField,
  showHierarchy: false,
  PreventiveMaintenanceType: 'kilometer',
});

const emptyIfNull = (link?: string | null) => (link === null ? '' : link);
/** Returns `undefined` for an empty link, so that its key is left out of the request. */
const omitIfEmpty = (link?: string | null) => link || undefined;

/** Builds the request body for deleting a vehicle. The server also needs the IDs of the records linked to it. */
export function buildVehicleDeletion(
  { companyId, userId }: Company,
  { vin, imei }: CompanyVehicle,
  linkedRecords: LinkedRecords,
) {
  return {
    companyID: companyId,
    branchID: companyId,
    emailId: userId,
    vin,
    imeiNo: imei,
    // For an empty operator or date, the server expects an empty string. Other empty links must be left out.
    operatorId: emptyIfNull(linkedRecords.OperatorId),
    effFrom: emptyIfNull(linkedRecords.effFrom),
    freeformid: omitIfEmpty(linkedRecords.freeformid),
    geozones_id: omitIfEmpty(linkedRecords.geozones_id),
    landmark: omitIfEmpty(linkedRecords.landmark),
    routeid: omitIfEmpty(linkedRecords.routeid),
  };
}
