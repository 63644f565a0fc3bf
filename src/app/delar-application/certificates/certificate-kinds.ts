import { CertificateKey, deviceCodeText } from '../shared/fitment-certificate/certificate';
import { CertificatePrint } from '../shared/fitment-certificate/certificate-paper.component';

/** The pictures that go along with a certificate. The server finds them, or their places, in this order. */
export const pictures = { vehicle: 'Vehicle', capture: 'Captured picture', camera: 'Camera' };
export type Picture = keyof typeof pictures;

/** One kind of form for the certificates of fitted devices. All find the same ones. */
export interface CertificateKind {
  heading: string;
  page: string;
  /** Where the page's arrow leads, if not to the page before. */
  back?: string;
  required: readonly CertificateKey[];
  optional: readonly CertificateKey[];
  pictures: readonly Picture[];
  /** What the question before saving counts to. */
  ends: CertificateKey;
  /** Told in place of the server's own refusals. */
  refused?: { added?: string; updated?: string };
  print?: CertificatePrint;
  /** Whether the paper tells when it was made, and for whom. */
  isDated?: boolean;
  /** Whether the page offers to edit the certificate in sight. */
  edits: boolean;
  /** Whether the page begins with the device whose certificate was just saved. */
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
    print: { code: deviceCodeText, watermarkHeight: 100 },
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
    refused: { added: support, updated: support },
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
    refused: { updated: support },
    print: { watermarkHeight: 100 },
    edits: true,
    goesOn: true,
  },
} satisfies Record<string, CertificateKind>;
