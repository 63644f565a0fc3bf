import { computed } from '@angular/core';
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
  // Invoice a renewal only once, even if the spreadsheet lists it twice. Other services have no number, and a
  // device may have had several of them.
  const records = computed(() => {
    if (!deviceList.hasRenewalNumbers) return upload.records();
    return [...new Map(upload.records().map(row => [`${row.imei} ${row.renewalno}`, row])).values()];
  });
  const validate = async () => {
    if (!upload.file()) return 'IMEI Excel not Upload';
    const errorMessage = await upload.validate();
    if (errorMessage) upload.clear();
    return errorMessage;
  };
  return { ...upload, records, validate };
}
