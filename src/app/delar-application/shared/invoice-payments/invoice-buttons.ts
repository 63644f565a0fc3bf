import { inject, Type } from '@angular/core';
import { ButtonColumn } from '@app/blocks/data-grid/column';
import { InputsOf, Popups } from '@app/blocks/popup/popups';
import { ServerResource } from '@app/services/server-resource';
import { StoredDocuments } from '../supply/stored-documents';
import { DealerInvoiceKind, invoicesOf, SavedInvoice } from './dealer-invoices';
import { ReceivedDetailsComponent } from './received-details.component';
import { ViewDetailsComponent } from './view-details.component';
import { ViewImeiComponent } from './view-imei.component';

/** What can be done with each invoice of a list. What takes one into the list's form, the page says itself. */
export function invoiceButtons<I extends SavedInvoice>(
  kind: DealerInvoiceKind,
  invoices: ServerResource<readonly I[]>,
  edit: ButtonColumn<I>,
): ButtonColumn<I>[] {
  const documents = inject(StoredDocuments);
  const popups = inject(Popups);

  /** The server may have taken what it did not answer. */
  const change = async <C>(popup: Type<C>, inputs: InputsOf<C>) => {
    await popups.open(popup, inputs);
    invoices.reload();
  };
  const devices: ButtonColumn<I> = {
    button: 'IMEI',
    press: value => void change(ViewImeiComponent, { kind, value, among: invoices }),
  };
  return [
    {
      button: 'Payment Amt',
      press: ({ headerid }) => void change(ReceivedDetailsComponent, { kind, value: headerid }),
    },
    edit,
    { button: 'Details', press: ({ invoiceno }) => void popups.open(ViewDetailsComponent, { kind, value: invoiceno }) },
    ...(invoicesOf(kind).devices ? [devices] : []),
    { button: 'Invoice', press: ({ uploadinvoice }) => documents.open(uploadinvoice) },
  ];
}
