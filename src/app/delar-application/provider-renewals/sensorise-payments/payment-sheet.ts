import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { isoDateFromSerial, toSortableDate } from '@app/services/dates';

type Cell = string | number | boolean;

/** A row of the spreadsheet, by the server's names for its columns. */
export interface SheetPayment {
  Customer_ID?: Cell;
  UTR_No?: Cell;
  PI?: Cell;
  Invoice_No?: Cell;
  IccID?: Cell;
  Project_Name?: Cell;
  PRODUCT_NAME?: Cell;
  CS_Primary_TSP?: Cell;
  CS_Fallback_TSP?: Cell;
  BS_Primary_TSP?: Cell;
  BS_Fallback_TSP?: Cell;
  Action?: Cell;
  /** "DDMMYY", or the serial number of the day if the cell is a date. */
  Request_DATE?: Cell;
  Price: string;
}

/**
 * The day of a request, which servers keep as the sheet has it: as the number of the day, or typed as "DDMMYY", where a
 * number has lost its first zero. These never look alike, since no month begins with a 2.
 */
export function requestDay(written: string) {
  if (/^4[2-9]\d{3}(\.\d+)?$/.test(written)) return isoDateFromSerial(written);
  const [, day, month, year] = /^(0?[1-9]|[12]\d|3[01])(0[1-9]|1[0-2])(\d\d)$/.exec(written) ?? [];
  return day ? toSortableDate(`${day}/${month}/20${year}`) : written;
}

/** Reads the provider's spreadsheet, which has an extra line above the column names. */
export const paymentSheet = () =>
  sheetUpload<SheetPayment>({
    sheetName: 'SRXXXXXX',
    headerRow: 2,
    columns: {
      Customer_ID: { column: 'Customer ID', kind: 'asRead' },
      UTR_No: { column: 'UTR No', kind: 'asRead' },
      PI: 'asRead',
      Invoice_No: 'asRead',
      IccID: 'asRead',
      Project_Name: 'asRead',
      PRODUCT_NAME: 'asRead',
      CS_Primary_TSP: 'asRead',
      CS_Fallback_TSP: 'asRead',
      BS_Primary_TSP: 'asRead',
      BS_Fallback_TSP: 'asRead',
      Action: 'asRead',
      Request_DATE: { column: 'Request_DATE\n(DDMMYY)', kind: 'asRead' },
      Price: 'required',
    },
    formats: { Price: 'amount' },
    // Reject rows that contain only a price, such as the total below the payments.
    findRecordError: (payment, row) =>
      Object.entries(payment).every(([key, value]) => key === 'Price' || !String(value).trim()) &&
      `Row ${row} has nothing but a price. Please complete or delete it.`,
    chooseLabel: 'Choose payment sheet',
    texts: { wrongFile: 'please insert only excel file (.xlsx)' },
  });
