/** A device in a box, fitted with one of the provider's SIM cards. */
export interface PackedDevice {
  imei: string;
  iccidno: string;
  vltdsno: string;
}
