/** A spare part listed on a job card, as returned by the server. */
export interface SparePartLine {
  companyid: string;
  id: number;
  jobno: number;
  vin: string;
  branchid: string;
  userid: string;
  spareparts: string;
  rate: string;
  quantity: string;
  totalamount: string;
  createdby: string | null;
}

/** A workshop job on one vehicle. Dates are formatted as "yyyy-MM-dd HH:mm", sometimes with seconds. */
export interface JobCard {
  companyid: string;
  jobno: number;
  /** The vehicle's plate number, despite the name. */
  vin: string;
  fmsJobInventory: SparePartLine[];
  clientname: string;
  clientphoneno: string;
  clientemail: string;
  jobreceivedby: string;
  worklocation: string;
  jobdatetime: string;
  expectedstartdatetime: string;
  expectedenddatetime: string;
  termsofservice: string;
  workdescription: string;
  remarks: string;
  servicepersonname: string;
  servicepersonphoneno: string;
  jobcompletedby: string;
  jobcompleteddatetime: string;
  labourcost: string;
  /** Cost of the spare parts, without labour. */
  totalcost: number;
}

type RateAndQuantity = Pick<SparePartLine, 'rate' | 'quantity'>;

/**
 * Drops the decimals of a rate or quantity, because totals are calculated from whole numbers. A missing value counts as
 * 0.
 */
const toWholeNumber = (text: string) => Math.trunc(Number(text)) || 0;

export const calculateLineTotal = ({ rate, quantity }: RateAndQuantity) =>
  toWholeNumber(rate) * toWholeNumber(quantity);

/** Adds up the cost of a job's spare parts. */
export const calculateTotal = (lines: readonly RateAndQuantity[]) =>
  lines.reduce((total, line) => total + calculateLineTotal(line), 0);
