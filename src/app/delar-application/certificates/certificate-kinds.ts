import { CertificateKey, buildQrCodeTextWithDevice } from '../shared/fitment-certificate/certificate';
import { CertificatePrintOptions } from '../shared/fitment-certificate/certificate-paper.component';

/** Labels of the pictures that can be attached to a certificate. */
export const pictures = { vehicle: 'Vehicle', capture: 'Captured picture', camera: 'Camera' };
export type Picture = keyof typeof pictures;

/** Options of a page for fitment certificates. All these pages find the same certificates, but their forms differ. */
export interface CertificateKind {
  heading: string;
  page: string;
  /** Path that the back arrow of the page opens. By default the previous page. */
  back?: string;
  required: readonly CertificateKey[];
  optional: readonly CertificateKey[];
  pictures: readonly Picture[];
  /** Field with the end date. Before saving, the user confirms this date and the time left until then. */
  ends: CertificateKey;
  /** Messages that replace the server's own text when it refuses to add or update a certificate. */
  refusalMessages?: { added?: string; updated?: string };
  print?: CertificatePrintOptions;
  /** Whether the printed certificate shows when and for whom it was printed. */
  isDated?: boolean;
  /** Whether the page has an "Edit" button. */
  edits: boolean;
  /**
   * Whether the search field starts with the IMEI of the certificate that was just saved. Applies if the form was
   * opened by its own URL instead of as a popup.
   */
  goesOn: boolean;
}

const support = 'Please contact support team';

export const certificateKinds = {
  complete: {
    heading: 'Fitment certificate',
    page: '/tabs-login/certificate',
    required: [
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
    optional: ['Sim2', 'Cameraimei', 'Cameraserial'],
    pictures: ['vehicle', 'capture', 'camera'],
    ends: 'RenewalDate',
    print: { buildQrCodeText: buildQrCodeTextWithDevice, watermarkHeight: 100 },
    edits: false,
    goesOn: true,
  },
  distributor: {
    heading: 'Distributor fitment',
    page: '/tabs-login/certificate-generation',
    back: '/tabs-login/new-dashboard',
    required: [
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
    optional: ['EngineNo', 'paniccount'],
    pictures: ['vehicle', 'camera'],
    ends: 'warrantyupto',
    refusalMessages: { added: support, updated: support },
    isDated: true,
    edits: true,
    goesOn: false,
  },
  transportOffice: {
    heading: 'RTO fitment',
    page: '/tabs-login/custom-certificate',
    required: [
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
    optional: ['EngineNo', 'paniccount'],
    pictures: ['vehicle', 'camera'],
    ends: 'RenewalDate',
    refusalMessages: { updated: support },
    print: { watermarkHeight: 100 },
    edits: true,
    goesOn: true,
  },
} satisfies Record<string, CertificateKind>;
