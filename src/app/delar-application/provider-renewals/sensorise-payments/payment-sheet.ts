import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { dayOfSheet } from '@app/services/dates';

type Cell = string | number | boolean;

/** A row of the sheet, by the names that the server has for its columns. */
export interface SheetPayment {
  Customer_ID?: Cell;
  UTR_No?: Cell;
  PI?: Cell;
  Invoice_No?: Cell;
  IccID: string;
  Project_Name?: Cell;
  PRODUCT_NAME?: Cell;
  CS_Primary_TSP?: Cell;
  CS_Fallback_TSP?: Cell;
  BS_Primary_TSP?: Cell;
  BS_Fallback_TSP?: Cell;
  Action?: Cell;
  /** The number of the day, where the cell is a date. */
  Request_DATE?: Cell;
  Price: string;
}

/**
 * The day of a request, of which a server may have kept the number that the sheet has for it. A day that was typed as
 * "DDMMYY" never looks so, since no month begins with a 2.
 */
export const requestDay = (written: string) => (/^4[2-9]\d{3}(\.\d+)?$/.test(written) ? dayOfSheet(written) : written);

/** The provider writes a line above the columns' names. */
export const paymentSheet = () =>
  sheetUpload<SheetPayment>({
    sheet: 'SRXXXXXX',
    headerRow: 2,
    columns: {
      Customer_ID: { column: 'Customer ID', kind: 'asRead' },
      UTR_No: { column: 'UTR No', kind: 'asRead' },
      PI: 'asRead',
      Invoice_No: 'asRead',
      IccID: 'required',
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
    label: 'Choose payment sheet',
    texts: { wrongFile: 'please insert only excel file (.xlsx)' },
  });
