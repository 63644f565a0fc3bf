import { unusedInputs } from '@app/components/vehicle-registration/new-vehicle';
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

/** What a vehicle is linked with; `null`, or that word as a text, where it is not. */
export type Associations = Partial<
  Record<'OperatorId' | 'effFrom' | 'freeformid' | 'geozones_id' | 'landmark' | 'routeid', string | null>
>;

/** The server gives the fixed values their meaning, and relies on every key. */
export const assetRecord = (vehicle: NewVehicle, vin: string, { companyId, userId }: Company) => ({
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

/** What the server needs to delete a vehicle: also all that it is linked with. */
export function linkedVehicle({ companyId, userId }: Company, { vin, imei }: CompanyVehicle, links: Associations) {
  return {
    companyID: companyId,
    branchID: companyId,
    emailId: userId,
    vin,
    imeiNo: imei,
    // What the server leaves out stays out, and what is empty stays empty.
    operatorId: links.OperatorId === null ? '' : links.OperatorId,
    effFrom: links.effFrom === null ? '' : links.effFrom,
    freeformid: links.freeformid || undefined,
    geozones_id: links.geozones_id || undefined,
    landmark: links.landmark || undefined,
    routeid: links.routeid || undefined,
  };
}
