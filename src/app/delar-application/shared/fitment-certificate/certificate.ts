import { get } from '@app/services/server/request';

/** A device installed in a vehicle. Some certificates are created again with each renewal of its card. */
export interface FittedDevice {
  imei: string;
  renewalno?: string;
}

export const buildCertificateRequest = (device: FittedDevice) => get('/global/getCertificateDetails', { ...device });

/** The sections of a certificate, with their fields by the server's keys. */
export const certificateSections = {
  Vehicle: {
    RegistraionNo: 'Registration number',
    RegistraionDate: 'Registered on',
    RTO: 'Transport office',
    ChassisNo: 'Chassis number',
    EngineNo: 'Engine number',
    Make: 'Make',
    Model: 'Model',
    Category: 'Category',
    paniccount: 'Panic buttons',
  },
  Owner: {
    OwnerName: 'Name',
    OwnerAddress: 'Address',
    PhoneNo: 'Phone',
    Emailid: 'E-mail',
    AadharNo: 'Aadhaar number',
    PanNo: 'PAN',
  },
  Device: {
    imeiNumber: 'IMEI',
    VltdSerialNo: 'Serial number',
    DeviceManufactureYear: 'Year of manufacture',
    uniqueno: 'Unique number',
    tagno: 'Tag number',
    IccidNo: 'ICCID',
    ccid: 'SIM card ID',
    Sim1: 'SIM 1',
    Sim2: 'SIM 2',
    Cameraimei: 'Camera IMEI',
    Cameraserial: 'Camera serial number',
  },
  Installation: {
    InstallationName: 'Installed by',
    InstallationAddress: 'Address',
    City: 'City',
    Pincode: 'PIN code',
    distributerName: 'Distributor',
    distributerAddress: 'Distributor address',
    distributerNo: 'Distributor number',
  },
  Validity: {
    CertificateActivaton: 'Activated on',
    RenewalDate: 'Renewal date',
    validupto: 'Valid up to',
    warrantyupto: 'Warranty up to',
    renewalCount: 'Renewals',
  },
} as const;

type Parts = typeof certificateSections;
export type CertificateKey = { [Part in keyof Parts]: keyof Parts[Part] }[keyof Parts];

/** The certificate as the server composed it. */
export type FitmentCertificate = Partial<Record<CertificateKey | 'CenterName', string | number>>;

/** Personal data that the server stores but that must not appear on a certificate. */
const hiddenKeys: readonly string[] = ['Emailid', 'AadharNo', 'PanNo'] satisfies CertificateKey[];

/** Returns the fields to show in each section of a certificate. */
export const getCertificateSections = (certificate: FitmentCertificate) =>
  Object.entries(certificateSections)
    .map(([part, titles]) => ({
      part,
      facts: Object.entries(titles)
        .filter(([key]) => !hiddenKeys.includes(key))
        .map(([key, title]) => ({ title, text: String(certificate[key as CertificateKey] ?? '') }))
        .filter(({ text }) => text),
    }))
    .filter(({ facts }) => facts.length);

/** The response to a request for a certificate: the certificate, or data of the vehicle that needs one. */
export interface CertificateAnswer {
  /** Missing or empty if there is no certificate yet. */
  message?: string | null;
  /** JSON text of a `FitmentCertificate`, if there is one. */
  certificatedetails?: string;
  plateno?: string;
  imei?: string;
  engineno?: string;
  chassisno?: string;
  serviceengineername?: string;
  paniccount?: string | number;
}

export interface SavedCertificate extends FittedDevice {
  engineno: string;
  chassisno: string;
  plateno: string;
  serviceengineer: string;
  /** A number in certificates of renewals, otherwise a string. Without panic buttons, always the string "0". */
  panicCount: string | number;
  createdby: string;
}

/** Builds the text of a certificate's QR code. */
const createQrCodeTextBuilder =
  (items: Partial<Record<CertificateKey, string>>) =>
  (certificate: FitmentCertificate): string =>
    [
      certificate.CenterName ?? '',
      ...Object.entries(items).map(([key, title]) => `${title}:${certificate[key as CertificateKey] ?? ''}`),
    ].join(',');

const vehicleLabels = { ChassisNo: 'Chassis', EngineNo: 'EngineNo', RegistraionNo: 'Reg.No' };

export const buildQrCodeText = createQrCodeTextBuilder(vehicleLabels);
export const buildQrCodeTextWithDevice = createQrCodeTextBuilder({
  VltdSerialNo: 'SerialNo',
  CertificateActivaton: 'Date',
  ...vehicleLabels,
});
