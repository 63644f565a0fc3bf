import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { getInvoiceKindOptions, DealerInvoiceKind } from '../shared/invoice-payments/dealer-invoices';
import { InvoicedImei } from '../shared/invoice/invoice-kinds';

/** Creates the upload for the invoiced devices. Returns `undefined` for sales, which only contain a number of units. */
export function invoiceSheet(kind: DealerInvoiceKind) {
  const { devices } = getInvoiceKindOptions(kind);
  if (!devices) return undefined;
  const upload = sheetUpload<InvoicedImei>({
    columns: { imei: 'required', ...(devices.haveRenewals && { renewalno: 'required' }) },
    chooseLabel: 'Choose spreadsheet',
  });
  const validate = async () => {
    if (!upload.file()) return 'IMEI Excel not Upload';
    const problem = await upload.validate();
    if (problem) upload.clear();
    return problem;
  };
  return { ...upload, validate };
}
