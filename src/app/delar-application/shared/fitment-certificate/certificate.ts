import { get } from '@app/services/server/request';

/**
 * A device installed in a vehicle. Each renewal of its SIM card can have its own certificate, identified by
 * `renewalno`.
 */
export interface FittedDevice {
  imei: string;
  renewalno?: string;
}

export const buildCertificateRequest = (device: FittedDevice) => get('/global/getCertificateDetails', { ...device });

/** The sections of a certificate. Each one maps the server's keys to field titles. */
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

/** Personal data that the server stores but that must never appear on a certificate. */
const hiddenKeys: readonly string[] = ['Emailid', 'AadharNo', 'PanNo'] satisfies CertificateKey[];

/**
 * Returns the sections of a certificate with the fields to show. Leaves out hidden and empty fields, and any section
 * without fields.
 */
export function getCertificateSections(certificate: FitmentCertificate) {
  const getText = (key: string) => String(certificate[key as CertificateKey] ?? '');
  const sections = Object.entries(certificateSections).map(([heading, titlesByKey]) => {
    const shownFields = Object.entries(titlesByKey).filter(([key]) => !hiddenKeys.includes(key) && getText(key));
    return { heading, fields: shownFields.map(([key, title]) => ({ title, text: getText(key) })) };
  });
  return sections.filter(({ fields }) => fields.length);
}

/**
 * The server's response when we load or save a certificate. Contains the certificate itself, if there is one. When
 * loading, it also contains the values to prefill the form with.
 */
export interface CertificateResponse {
  /** Missing or empty if there is no certificate yet. */
  message?: string | null;
  /** The certificate as JSON (see `FitmentCertificate`), if there is one. */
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
  /** Number of panic buttons: a number for renewals, otherwise a string. Zero is always sent as the string "0". */
  panicCount: string | number;
  createdby: string;
}

/**
 * Creates a function that builds the text for a certificate's QR code: the centre's name and the labelled fields,
 * separated by commas.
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
