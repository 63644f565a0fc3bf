import { CertificateKey, buildQrCodeTextWithDevice } from '../shared/fitment-certificate/certificate';
import { CertificatePrintOptions } from '../shared/fitment-certificate/certificate-paper.component';

export const pictureLabels = { vehicle: 'Vehicle', capture: 'Captured picture', camera: 'Camera' };
export type Picture = keyof typeof pictureLabels;

/** Settings for a fitment certificate page. All of these pages find the same certificates, but their forms differ. */
export interface CertificateKind {
  heading: string;
  path: string;
  /** Path for the back arrow. Defaults to the previous page. */
  back?: string;
  requiredFields: readonly CertificateKey[];
  optionalFields: readonly CertificateKey[];
  pictures: readonly Picture[];
  /**
   * Field for the date when the validity or warranty ends. Before saving, a confirmation prompt shows how much time is
   * left until then.
   */
  endDateField: CertificateKey;
  /** Messages that replace the server's own text when it refuses to add or update a certificate. */
  refusalMessages?: { added?: string; updated?: string };
  print?: CertificatePrintOptions;
  /**
   * Whether to add a "Printed on …" note below the printed certificate. The note contains the user's ID and the time of
   * printing.
   */
  hasPrintNote?: boolean;
  hasEditButton: boolean;
  /**
   * Whether to prefill the search field with the IMEI of the certificate that was just saved. Only matters if the form
   * was opened by its own URL, not as a popup.
   */
  prefillsSavedImei: boolean;
}

const contactSupport = 'Please contact support team';

export const certificateKinds = {
  complete: {
    heading: 'Fitment certificate',
    path: '/tabs-login/certificate',
    requiredFields: [
      'RegistraionNo',
      'RegistraionDate',
      'ChassisNo',
      'EngineNo',
      'Make',
      'Model',
      'Category',
      'OwnerName',
      'OwnerAddress',
      'PhoneNo',
      'Emailid',
      'AadharNo',
      'PanNo',
      'VltdSerialNo',
      'DeviceManufactureYear',
      'IccidNo',
      'imeiNumber',
      'Sim1',
      'RenewalDate',
      'InstallationName',
      'InstallationAddress',
      'City',
      'Pincode',
    ],
    optionalFields: ['Sim2', 'Cameraimei', 'Cameraserial'],
    pictures: ['vehicle', 'capture', 'camera'],
    endDateField: 'RenewalDate',
    print: { buildQrCodeText: buildQrCodeTextWithDevice, watermarkHeight: 100 },
    hasEditButton: false,
    prefillsSavedImei: true,
  },
  distributor: {
    heading: 'Distributor fitment',
    path: '/tabs-login/certificate-generation',
    back: '/tabs-login/new-dashboard',
    requiredFields: [
      'RegistraionNo',
      'ChassisNo',
      'OwnerName',
      'OwnerAddress',
      'PhoneNo',
      'distributerName',
      'distributerAddress',
      'distributerNo',
      'uniqueno',
      'ccid',
      'tagno',
      'validupto',
      'warrantyupto',
      'imeiNumber',
      'InstallationName',
    ],
    optionalFields: ['EngineNo', 'paniccount'],
    pictures: ['vehicle', 'camera'],
    endDateField: 'warrantyupto',
    refusalMessages: { added: contactSupport, updated: contactSupport },
    hasPrintNote: true,
    hasEditButton: true,
    prefillsSavedImei: false,
  },
  transportOffice: {
    heading: 'RTO fitment',
    path: '/tabs-login/custom-certificate',
    requiredFields: [
      'RegistraionNo',
      'RTO',
      'ChassisNo',
      'OwnerName',
      'OwnerAddress',
      'PhoneNo',
      'imeiNumber',
      'RenewalDate',
      'InstallationName',
    ],
    optionalFields: ['EngineNo', 'paniccount'],
    pictures: ['vehicle', 'camera'],
    endDateField: 'RenewalDate',
    refusalMessages: { updated: contactSupport },
    print: { watermarkHeight: 100 },
    hasEditButton: true,
    prefillsSavedImei: true,
  },
} satisfies Record<string, CertificateKind>;
