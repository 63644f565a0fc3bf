import { get } from '@app/services/server/request';

/** A device installed in a vehicle. Some certificates are created again with each renewal of its card. */
export interface FittedDevice {
  imei: string;
  renewalno?: string;
}

export const buildCertificateRequest = (device: FittedDevice) => get('/global/getCertificateDetails', { ...device });

/** The sections of a certificate. Each section maps the server's keys to the titles of the fields. */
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

type Sections = typeof certificateSections;
export type CertificateKey = { [Heading in keyof Sections]: keyof Sections[Heading] }[keyof Sections];

/** The fields of a certificate, as the server sends them. */
export type FitmentCertificate = Partial<Record<CertificateKey | 'CenterName', string | number>>;

/** Personal data that the server stores but that must not appear on a certificate. */
const hiddenKeys: readonly string[] = ['Emailid', 'AadharNo', 'PanNo'] satisfies CertificateKey[];

/** Returns the fields to show in each section of a certificate. Omits empty fields and sections. */
export function getCertificateSections(certificate: FitmentCertificate) {
  const getText = (key: string) => String(certificate[key as CertificateKey] ?? '');
  const sections = Object.entries(certificateSections).map(([heading, titlesByKey]) => {
    const shownFields = Object.entries(titlesByKey).filter(([key]) => !hiddenKeys.includes(key) && getText(key));
    return { heading, fields: shownFields.map(([key, title]) => ({ title, text: getText(key) })) };
  });
  return sections.filter(({ fields }) => fields.length);
}

/** The response to a request for a certificate: the certificate, or data of the vehicle that needs one. */
export interface CertificateResponse {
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

/**
 * Returns a function that builds the text of a certificate's QR code: the name of the center and the labelled fields.
 */
const createQrCodeTextBuilder =
  (labelsByKey: Partial<Record<CertificateKey, string>>) =>
  (certificate: FitmentCertificate): string => {
    const fields = Object.entries(labelsByKey).map(
      ([key, label]) => `${label}:${certificate[key as CertificateKey] ?? ''}`,
    );
    return [certificate.CenterName ?? '', ...fields].join(',');
  };

const vehicleLabels = { ChassisNo: 'Chassis', EngineNo: 'EngineNo', RegistraionNo: 'Reg.No' };

export const buildQrCodeText = createQrCodeTextBuilder(vehicleLabels);
export const buildQrCodeTextWithDevice = createQrCodeTextBuilder({
  VltdSerialNo: 'SerialNo',
  CertificateActivaton: 'Date',
  ...vehicleLabels,
});
