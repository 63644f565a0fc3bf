export interface Currency {
  /** As people read it. */
  currency: string;
  currencycode: string;
}
