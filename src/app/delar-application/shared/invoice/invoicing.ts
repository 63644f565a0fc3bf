import { inject, Injectable } from '@angular/core';
import { noMessage, ServerActions } from '@app/blocks/server-actions';
import { Popups } from '@app/blocks/popup/popups';
import { Questions } from '@app/blocks/questions';
import { toIsoDate } from '@app/services/dates';
import { Dialogs } from '@app/services/dialogs';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { Session } from '@app/services/session/session';
import { Progress } from '@app/services/progress';
import { createApprovalDraft, InvoiceDraft } from './invoice-draft';
import { isPricedLineList, InvoiceHeader, InvoiceLine } from './invoice-kinds';
import { InvoicedDevice, InvoicedService } from './invoiced-services';

export const differentDealersMessage =
  'The Selected Imei has been different Dealer ID, Kindly Select the Same Dealer ID';

/** Lets back-office users create the invoice for a service request right after saving the request. */
@Injectable({ providedIn: 'root' })
export class Invoicing {
  private readonly serverActions = inject(ServerActions);
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly questions = inject(Questions);
  private readonly session = inject(Session);
  private readonly progress = inject(Progress);
  private readonly dealerSession = inject(DealerSession);

  /**
   * Tells the user that the service request has been saved and, if they're allowed to invoice, offers to create the
   * invoice. Returns whether the page should reload its list.
   */
  async offerInvoice(service: InvoicedService, devices: readonly InvoicedDevice[]): Promise<'reloadList' | 'keepList'> {
    const canInvoice = this.dealerSession.isBackOffice && this.isInvoicingEnabled();
    if (!canInvoice) {
      void this.dialogs.showAlert(service.successText, 'success');
      return 'reloadList';
    }
    const message = `${service.successText}\nCreate the invoice now? Later you will need a spreadsheet of the devices.`;
    const isWanted = await this.questions.ask({ header: 'Message', message });
    if (!isWanted || !this.ensureSameDealer(devices)) return 'reloadList';

    const header = this.buildHeader(service, devices);
    const lines = await this.loadPricedLines(service, header);
    if (!lines) {
      // Ticked devices stay ticked. Make sure that the list is refreshed before the next request, or the user could
      // accidentally request the same service again.
      this.serverActions.listUpdate.set({ action: 'markStale' });
      return 'keepList';
    }

    const draft = createApprovalDraft(service.lineOptions, header, lines, service.emptyCells);
    const isCancelled = !(await this.reviewDraft(draft));
    return isCancelled && service.keepsListIfCancelled ? 'keepList' : 'reloadList';
  }

  /** Opens the draft for the user to review and save. Returns whether the server confirmed that it was saved. */
  private async reviewDraft(draft: InvoiceDraft) {
    const { GenerateInvoiceComponent, invoiceSuccessText } = await this.progress.track(
      import('./generate-invoice.component'),
    );
    const isSaved = !!(await this.popups.open(GenerateInvoiceComponent, { draft }));
    if (isSaved) void this.dialogs.showAlert(invoiceSuccessText, 'success');
    return isSaved;
  }

  /**
   * Checks that all devices belong to the same dealer, since an invoice can only have one. Shows an error if they
   * don't.
   */
  ensureSameDealer(devices: readonly Pick<InvoicedDevice, 'dealerid'>[]) {
    const haveSameDealer = devices.every(({ dealerid }) => dealerid === devices[0].dealerid);
    if (!haveSameDealer) void this.dialogs.showAlert(differentDealersMessage, 'error');
    return haveSameDealer;
  }

  /** Invoicing is enabled unless the login response turns it off. */
  private isInvoicingEnabled() {
    const setting = this.session.getText('zohoInvoice');
    return setting === undefined || Number(setting) !== 0;
  }

  private buildHeader(service: InvoicedService, devices: readonly InvoicedDevice[]): InvoiceHeader {
    return {
      headerid: '',
      dealerid: devices[0].dealerid,
      invoiceno: '',
      invoicedate: toIsoDate(),
      invoiceamount: '',
      noofunits: service.sendsCountAsString ? String(devices.length) : devices.length,
      imeinos: devices.map(device => ({ imei: device.imei, renewalno: service.getRenewalNumber?.(device) })),
      createdby: this.dealerSession.dealer.userId,
    };
  }

  /**
   * Loads the priced lines, and offers to try again if that fails. The service request has already been saved, so
   * retrying doesn't send it again. Returns `undefined` if the user gives up.
   */
  private async loadPricedLines(service: InvoicedService, header: InvoiceHeader): Promise<InvoiceLine[] | undefined> {
    const request = post(service.lineOptions.pricingPath, header);
    const { accepted, value: lines } = await this.serverActions.send<InvoiceLine[]>(request, {
      successResponse: { isSuccess: isPricedLineList, message: noMessage },
      isIdempotent: true,
    });
    if (accepted) return lines;

    const wantsRetry = await this.questions.ask({
      header: 'No invoice was created',
      message: 'Your request itself has been saved.',
      okLabel: 'Try again',
    });
    return wantsRetry ? this.loadPricedLines(service, header) : undefined;
  }
}
