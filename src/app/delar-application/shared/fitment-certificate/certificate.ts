/** A device that was fitted into a vehicle; some certificates are made anew with each renewal of its card. */
export interface FittedDevice {
  imei: string;
  renewalno?: string;
}

/** The certificate as the server composed it. */
export interface FitmentCertificate {
  CenterName?: string;
  ChassisNo?: string;
  EngineNo?: string;
  RegistraionNo?: string;
  /** How many panic buttons the vehicle has. */
  paniccount?: string | number;
}

/** What is known of a certificate, or of the vehicle that is to have one. */
export interface CertificateAnswer {
  message: string;
  /** JSON text of a `FitmentCertificate`, once there is one. */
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
  /** As a number in certificates of renewals, save for none. */
  panicCount: string | number;
  createdby: string;
}

/** What the certificate's QR code says. */
export const codeText = ({ CenterName, ChassisNo, EngineNo, RegistraionNo }: FitmentCertificate) =>
  [CenterName ?? '', `Chassis:${ChassisNo ?? ''}`, `EngineNo:${EngineNo ?? ''}`, `Reg.No:${RegistraionNo ?? ''}`].join(
    ',',
  );
