import { WritableSignal } from '@angular/core';
import { sheetUpload } from '@app/blocks/sheet/sheet-upload';
import { invoicesOf, DealerInvoiceKind } from '../shared/invoice-payments/dealer-invoices';
import { InvoicedImei } from '../shared/invoice/invoice-kinds';

/**
 * The devices that an invoice is for. Sales are for units, and have none. Nobody has to count the devices: their number
 * becomes that of the units, unless another was typed.
 */
export function invoiceSheet(kind: DealerInvoiceKind, units: () => WritableSignal<string>) {
  const { devices } = invoicesOf(kind);
  if (!devices) return undefined;
  const upload = sheetUpload<InvoicedImei>({
    columns: { imei: 'required', ...(devices.haveRenewals && { renewalno: 'required' }) },
    label: 'Choose spreadsheet',
  });
  const missing = async () => {
    if (!upload.file()) return 'IMEI Excel not Upload';
    const problem = await upload.missing();
    if (problem) upload.clear();
    return problem;
  };
  const choose = async (file: File) => {
    const former = upload.records().length;
    await upload.choose(file);
    const count = upload.records().length;
    if (count && [0, former].includes(Number(units()()))) units().set(String(count));
  };
  return { ...upload, choose, missing };
}
