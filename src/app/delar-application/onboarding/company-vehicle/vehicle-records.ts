import { unusedInputs } from '@app/components/vehicle-registration/new-vehicle';
import { isRecord, isRefusal } from '@app/services/server/response-meaning';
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

/** The records linked with a vehicle. Missing links are `null` or the text "null". */
type LinkedRecords = Partial<
  Record<'OperatorId' | 'effFrom' | 'freeformid' | 'geozones_id' | 'landmark' | 'routeid', string | null>
>;

/** The server's response to a VIN that it doesn't know. */
export const unknownVehicle = 'no date';

/** Reads the records linked with a vehicle. Returns `undefined` for an error message. */
export function parseLinkedRecords(response: unknown) {
  if (response === unknownVehicle) return response;
  return isRecord(response) && !isRefusal(response) ? (response as LinkedRecords) : undefined;
}

/** Builds the record of a new vehicle. The server requires every key, including those with fixed values. */
export const buildVehicleAsset = (vehicle: NewVehicle, vin: string, { companyId, userId }: Company) => ({
  vin,
  companyID: companyId,
  branchID: companyId,
  username: companyId,
  emailId: companyId,
  userEntry: environment.alertMail,
  imeiNo: vehicle.imeiNo,
  fleetUser: `${userId},${vehicle.fleetManager}`,
  group: 'true',
  plateNo: vehicle.plateNo,
  odometer: 'true',
  type: 'type',
  model: 'model',
  dateofpurchase: 'true',
  insuranceExpiry: 'true',
  expectedvehiclemilage: '0',
  contactNo: 'true',
  fuelTanklit: 'true',
  additionalWarranty: 'true',
  dateofreg: 'true',
  regexpiry: 'true',
  mileageInit: 'true',
  ...unusedInputs,
  onewiredinput: '|||',
  assetCategory: vehicle.assert,
  roadGeo: 'true',
  freeForm: 'true',
  prefRest: 'true',
  landMark: 'true',
  icon: vehicle.assert,
  shift: 'true',
  showHierarchy: false,
  PreventiveMaintenanceType: 'kilometer',
});

const emptyIfNull = (link?: string | null) => (link === null ? '' : link);
/** Returns `undefined` for an empty link, because keys with this value are not sent. */
const omitIfEmpty = (link?: string | null) => link || undefined;

/** Builds the record that deletes a vehicle. The server also needs the ids of all linked records. */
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
    // The server expects an empty text for a missing operator or date, and no key for other missing links.
    operatorId: emptyIfNull(linkedRecords.OperatorId),
    effFrom: emptyIfNull(linkedRecords.effFrom),
    freeformid: omitIfEmpty(linkedRecords.freeformid),
    geozones_id: omitIfEmpty(linkedRecords.geozones_id),
    landmark: omitIfEmpty(linkedRecords.landmark),
    routeid: omitIfEmpty(linkedRecords.routeid),
  };
}
