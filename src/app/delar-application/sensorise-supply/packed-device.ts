/** A device in a box of the provider's chain. */
export interface PackedDevice {
  imei: string;
  iccidno: string;
  vltdsno: string;
}
