import { inject, Type } from '@angular/core';
import { ButtonColumn } from '@app/blocks/data-grid/column';
import { InputsOf, Popups } from '@app/blocks/popup/popups';
import { ServerResource } from '@app/services/server-resource';
import { StoredDocuments } from '../supply/stored-documents';
import { DealerInvoiceKind, getInvoiceKindOptions, SavedInvoice } from './dealer-invoices';
import { ReceivedDetailsComponent } from './received-details.component';
import { ViewDetailsComponent } from './view-details.component';
import { ViewImeiComponent } from './view-imei.component';

/**
 * Creates the buttons for each row of an invoice list. `formButton` is the page's own button for editing or copying an
 * invoice. Depending on the page, it fills in the page's form or opens a popup.
 */
export function createInvoiceButtons<I extends SavedInvoice>(
  kind: DealerInvoiceKind,
  invoices: ServerResource<readonly I[]>,
  formButton: ButtonColumn<I>,
): ButtonColumn<I>[] {
  const storedDocuments = inject(StoredDocuments);
  const popups = inject(Popups);

  /** Always reloads the list after the popup closes, because a change can go through even if the response gets lost. */
  const openAndReload = async <C>(popup: Type<C>, inputs: InputsOf<C>) => {
    await popups.open(popup, inputs);
    invoices.reload();
  };
  const devicesButton: ButtonColumn<I> = {
    button: 'IMEI',
    onClick: invoice => void openAndReload(ViewImeiComponent, { kind, value: invoice, invoices }),
  };
  return [
    {
      button: 'Payment Amt',
      onClick: ({ headerid }) => void openAndReload(ReceivedDetailsComponent, { kind, value: headerid }),
    },
    formButton,
    {
      button: 'Details',
      onClick: ({ invoiceno }) => void popups.open(ViewDetailsComponent, { kind, value: invoiceno }),
    },
    ...(getInvoiceKindOptions(kind).deviceList ? [devicesButton] : []),
    { button: 'Invoice', onClick: ({ uploadinvoice }) => storedDocuments.open(uploadinvoice) },
  ];
}
