import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { getInvoiceKindOptions, DealerInvoiceKind } from '../shared/invoice-payments/dealer-invoices';
import { InvoicedImei } from '../shared/invoice/invoice-kinds';

/**
 * Creates the spreadsheet upload for the invoiced devices. Returns `undefined` for sales, because their invoices only
 * state a number of units.
 */
export function createDeviceUpload(kind: DealerInvoiceKind) {
  const { deviceList } = getInvoiceKindOptions(kind);
  if (!deviceList) return undefined;
  const upload = sheetUpload<InvoicedImei>({
    columns: { imei: 'required', ...(deviceList.hasRenewalNumbers && { renewalno: 'required' }) },
    chooseLabel: 'Choose spreadsheet',
  });
  const validate = async () => {
    if (!upload.file()) return 'IMEI Excel not Upload';
    const errorMessage = await upload.validate();
    if (errorMessage) upload.clear();
    return errorMessage;
  };
  return { ...upload, validate };
}
