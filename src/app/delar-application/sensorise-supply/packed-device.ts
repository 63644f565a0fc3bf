/** A device with one of the provider's cards, packed in a box. */
export interface PackedDevice {
  imei: string;
  iccidno: string;
  vltdsno: string;
}
