import { DestroyRef, inject } from '@angular/core';
import { noMessage, ServerActions } from '@app/blocks/server-actions';
import { Action } from '@app/blocks/list-page/action';
import { Popups } from '@app/blocks/popup/popups';
import { ServerResource } from '@app/services/server-resource';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { Progress } from '@app/services/progress';
import { EsimDevice } from '../../shared/cards/esim-device';
import { InvoicedDevice, InvoicedService, invoicedServices } from '../../shared/invoice/invoiced-services';
import { Invoicing } from '../../shared/invoice/invoicing';
import {
  manufacturerCompanyId,
  buildExtensionLine,
  extensionSuccessText,
  buildRenewalLine,
  getNoResponseHint,
  buildTopupLine,
} from '../../shared/service-requests/request-lines';

interface ListAccess {
  listedDevices: ServerResource<readonly EsimDevice[]>;
  /**
   * Whether the list shows all devices. If not, we hide "Bulk renewal", because its invoice depends on how often each
   * device has been renewed, and we look that up in the list.
   */
  showsAllDevices: () => boolean;
  reload: () => void;
}

/** Creates the actions for requesting services for customers' SIM cards, such as renewals and top-ups. */
export function createServiceRequestActions({
  listedDevices,
  showsAllDevices,
  reload,
}: ListAccess): Action<EsimDevice>[] {
  const serverActions = inject(ServerActions);
  const invoicing = inject(Invoicing);
  const destroyRef = inject(DestroyRef);
  const popups = inject(Popups);
  const progress = inject(Progress);
  const { dealer, isBackOffice } = inject(DealerSession);
  const { companyId: ownCompanyId, userId } = dealer;
  const checkExtensionHint = getNoResponseHint('extension');

  /**
   * Tells the user that the request was saved, lets back-office users create its invoice, and reloads the list if
   * necessary.
   */
  const offerInvoiceAndReload = async (service: InvoicedService, devices: readonly InvoicedDevice[]) => {
    const nextStep = await invoicing.offerInvoice(service, devices);
    if (nextStep === 'reloadList') reload();
  };

  const requestRenewal = async (devices: readonly EsimDevice[]) => {
    const { RequestPageComponent } = await progress.track(
      import('../../shared/service-requests/request-page.component'),
    );
    const isSaved = await popups.open(RequestPageComponent, { value: devices.map(buildRenewalLine) });
    if (isSaved) await offerInvoiceAndReload(invoicedServices.renewal, devices);
  };

  const requestRenewalFromSheet = async () => {
    // Only the back office creates invoices. If the list was missing or stale, their renewal numbers would be wrong.
    if (isBackOffice && !(await serverActions.ensureFresh(listedDevices))) return;
    const { CustomerRenewalRequestComponent } = await progress.track(import('./customer-renewal-request.component'));
    const requestedRenewals = await popups.open(CustomerRenewalRequestComponent);
    if (!requestedRenewals) return;
    // Some servers return IMEIs as numbers, but the spreadsheet's IMEIs are strings.
    const renewalNumbers = new Map(listedDevices.value().map(({ imei, renewalno }) => [String(imei), renewalno]));
    const devices = requestedRenewals.map(({ imei }) => ({
      imei,
      // The spreadsheet doesn't say which dealers the devices belong to, so invoice the user's own company.
      dealerid: ownCompanyId,
      renewalno: renewalNumbers.get(imei),
    }));
    await offerInvoiceAndReload(invoicedServices.bulkRenewal, devices);
  };

  const requestTopup = async (devices: readonly EsimDevice[]) => {
    const checkRequest = post(
      '/esim/saveEsimTopupCheck',
      devices.map(({ imei }) => ({ imei })),
    );
    // Load the popup's code while the check is in flight, so that the user has less time to change the ticked devices
    // before the popup opens.
    const [isAllowed, { EsimTopupPopupComponent }] = await Promise.all([
      serverActions.submit(checkRequest, { successResponse: { Success: noMessage }, isIdempotent: true }),
      progress.track(import('./esim-topup-popup.component')),
    ]);
    if (!isAllowed || destroyRef.destroyed) return;
    const isSaved = await popups.open(EsimTopupPopupComponent, {
      value: devices.map(device => buildTopupLine(device, userId)),
    });
    if (isSaved) await offerInvoiceAndReload(invoicedServices.topup, devices);
  };

  const requestExtension = async (devices: readonly EsimDevice[]) => {
    if (!invoicing.ensureSameDealer(devices)) return;
    const lines = devices.map(device => buildExtensionLine(device, userId));
    const request = post('/esim/saveEsimExtendOneYearRequest', lines, {
      companyid: manufacturerCompanyId,
      dealerid: userId,
    });
    const isSaved = await serverActions.submit(request, {
      successResponse: { [extensionSuccessText]: noMessage },
      noResponseHint: checkExtensionHint,
    });
    if (isSaved) await offerInvoiceAndReload(invoicedServices.extension, devices);
  };

  return [
    { label: 'Renewal', cancelIfRowsChanged: true, onTicked: devices => requestRenewal(devices) },
    { label: 'Topup', cancelIfRowsChanged: true, onTicked: devices => requestTopup(devices) },
    {
      label: 'Extend 1 Year',
      cancelIfRowsChanged: true,
      confirmation: { header: 'Confirm', message: 'Are you sure you want to Extend 1 Year ?' },
      onTicked: devices => requestExtension(devices),
    },
    { label: 'Bulk renewal', when: showsAllDevices, run: () => void requestRenewalFromSheet() },
  ];
}
