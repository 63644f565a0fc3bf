import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { serialToIsoDate, toSortableDate } from '@app/services/dates';

type Cell = string | number | boolean;

/** A row of the payment spreadsheet. The keys are the server's names for the columns. */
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
  /** "DDMMYY", or a serial number if the cell is formatted as a date. */
  Request_DATE?: Cell;
  Price: string;
}

/**
 * Converts a request date from the provider's spreadsheet to "yyyy-MM-dd". The cell contains either a date's serial
 * number or "DDMMYY", where a leading zero may be missing. We can tell them apart because the serial numbers of recent
 * dates would have a month above 12 if read as "DMMYY". Returns any other text unchanged.
 */
export function toRequestDate(cell: string) {
  // The serial numbers from 42000 to 49999 stand for dates from late 2014 to late 2036.
  const isSerialNumber = /^4[2-9]\d{3}(\.\d+)?$/.test(cell);
  if (isSerialNumber) return serialToIsoDate(cell);
  const [, day, month, year] = /^(0?[1-9]|[12]\d|3[01])(0[1-9]|1[0-2])(\d\d)$/.exec(cell) ?? [];
  return day ? toSortableDate(`${day}/${month}/20${year}`) : cell;
}

/** Creates the upload for the provider's spreadsheet, which has an extra row above the column names. */
export const createPaymentUpload = () =>
  sheetUpload<SheetPayment>({
    sheetName: 'SRXXXXXX',
    headerRow: 2,
    columns: {
      Customer_ID: { column: 'Customer ID', kind: 'raw' },
      UTR_No: { column: 'UTR No', kind: 'raw' },
      PI: 'raw',
      Invoice_No: 'raw',
      IccID: 'raw',
      Project_Name: 'raw',
      PRODUCT_NAME: 'raw',
      CS_Primary_TSP: 'raw',
      CS_Fallback_TSP: 'raw',
      BS_Primary_TSP: 'raw',
      BS_Fallback_TSP: 'raw',
      Action: 'raw',
      Request_DATE: { column: 'Request_DATE\n(DDMMYY)', kind: 'raw' },
      Price: 'required',
    },
    formats: { Price: 'amount' },
    // Reject the file if a row contains only a price, such as the total below the payments.
    findRecordError: ({ Price: _, ...otherCells }, rowNumber) => {
      const hasOnlyPrice = Object.values(otherCells).every(cell => !String(cell).trim());
      return hasOnlyPrice && `Row ${rowNumber} has nothing but a price. Please complete or delete it.`;
    },
    chooseLabel: 'Choose payment sheet',
    messages: { wrongFile: 'please insert only excel file (.xlsx)' },
  });
