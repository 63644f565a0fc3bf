/** A spare part that a job has used, as the server keeps it. */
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

/** A job on one vehicle. Its moments are "yyyy-MM-dd HH:mm", and some have seconds. */
export interface JobCard {
  companyid: string;
  jobno: number;
  /** What people call the vehicle: its plate. */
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
  /** Of the spare parts, without the labour. */
  totalcost: number;
}

type Amount = Pick<SparePartLine, 'rate' | 'quantity'>;

/** Decimals of rates and quantities do not count, and what is missing is nothing. */
const whole = (amount: string) => Math.trunc(Number(amount)) || 0;
export const lineTotal = ({ rate, quantity }: Amount) => whole(rate) * whole(quantity);

export const totalOf = (lines: readonly Amount[]) => lines.reduce((total, line) => total + lineTotal(line), 0);
