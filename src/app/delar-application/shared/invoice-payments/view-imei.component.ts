import { Component, computed, inject, input } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { Column } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popup } from '@app/blocks/popup/popup';
import { ServerResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { DealerInvoiceKind, parseDeviceList, getInvoiceKindOptions, SavedInvoice } from './dealer-invoices';
import { loneComma } from '../lone-comma';

interface InvoicedDevice {
  imei: string;
  renewalno?: string;
}

/**
 * Lists an invoice's devices and lets the user remove them. The popup closes after a removal, because the invoice has
 * changed. It also closes if there's no clear response, because a retry could remove another renewal of the same
 * device.
 */
@Component({
  selector: 'app-view-imei',
  imports: [ListPage],
  template: `<app-list-page popup heading="View IMEI" [table]="table" />`,
})
export class ViewImeiComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly popup = inject<Popup<string>>(Popup);

  readonly kind = input.required<DealerInvoiceKind>();
  readonly value = input.required<SavedInvoice>();
  private readonly openedInvoice = this.value;
  /** The list that the invoice comes from. When it reloads, the popup shows the invoice's latest data. */
  readonly invoices = input.required<ServerResource<readonly SavedInvoice[]>>();

  private readonly deviceListOptions = computed(() => getInvoiceKindOptions(this.kind()).deviceList!);
  private readonly devices = computed((): InvoicedDevice[] => {
    const invoices = this.invoices().value();
    const currentInvoice = invoices.find(({ headerid }) => headerid === this.openedInvoice().headerid);
    return parseDeviceList(currentInvoice?.imeinos || currentInvoice?.imei) ?? [];
  });

  protected readonly table: Table<InvoicedDevice> = {
    rows: this.devices,
    emptyCells: { text: '--', alsoEmpty: [0, loneComma] },
    columns: () => this.columns(),
  };

  private readonly columns = computed((): Column<InvoicedDevice>[] => [
    { field: 'imei', title: 'IMEI' },
    ...(this.deviceListOptions().hasRenewalNumbers ? [{ field: 'renewalno', title: 'Renewal No' } as const] : []),
    {
      button: 'Remove',
      isDestructive: true,
      confirmation: ({ imei }) => ({
        header: 'Remove',
        message: `Are you sure you want to remove?${this.buildDuplicateWarning(imei)}`,
      }),
      onClick: device => void this.removeDevice(device),
    },
  ]);

  /**
   * Returns a warning if the device is listed more than once. The removal request identifies devices only by IMEI, so
   * we can't say which entry to remove.
   */
  private buildDuplicateWarning(imei: string) {
    const hasDuplicate = this.devices().filter(device => device.imei === imei).length > 1;
    if (!hasDuplicate) return '';
    return `\n${imei} is in this list more than once. The server decides which of its renewals is removed.`;
  }

  private async removeDevice({ imei: imeino }: InvoicedDevice) {
    const request = get(this.deviceListOptions().removalPath, { invoiceno: this.openedInvoice().invoiceno, imeino });
    const { accepted, text, notSent } = await this.serverActions.send(request, {
      successResponse: 'IMEI Removed Successfully',
      noResponseHint: 'Please open the list again to see whether the IMEI is still there.',
      reloadIfRefused: true,
    });
    const hasNoResponse = text === undefined && !notSent;
    if (accepted || hasNoResponse) await this.popup.close(text);
  }
}
