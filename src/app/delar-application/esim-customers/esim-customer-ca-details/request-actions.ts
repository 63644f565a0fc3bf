import { DestroyRef, inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { Action } from '@app/blocks/list-page/action';
import { Popups } from '@app/blocks/popup/popups';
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
  getHowToCheckMessage,
  buildTopupLine,
} from '../../shared/service-requests/request-lines';

/**
 * Creates the actions that request services for customers' cards. `all` returns the devices on the page, or `undefined`
 * if the page shows only some of the customers' devices. "Bulk renewal" is hidden then, because its invoice needs the
 * number of earlier renewals of each device.
 */
export function requestActions(all: () => readonly EsimDevice[] | undefined, reload: () => void): Action<EsimDevice>[] {
  const serverActions = inject(ServerActions);
  const invoicing = inject(Invoicing);
  const page = inject(DestroyRef);
  const popups = inject(Popups);
  const progress = inject(Progress);
  const { companyId, userId } = inject(DealerSession).dealer;
  const extensionUnsure = getHowToCheckMessage('extension');

  /** Confirms a saved request, offers to create its invoice, and reloads the list if necessary. */
  const follow = async (service: InvoicedService, devices: readonly InvoicedDevice[]) => {
    if (await invoicing.offerInvoice(service, devices)) reload();
  };

  const renew = async (devices: readonly EsimDevice[]) => {
    const { RequestPageComponent } = await progress.track(
      import('../../shared/service-requests/request-page.component'),
    );
    const isSaved = await popups.open(RequestPageComponent, { value: devices.map(buildRenewalLine) });
    if (isSaved) await follow(invoicedServices.renewal, devices);
  };

  /**
   * Renews the devices in a spreadsheet. The user's own company is invoiced, because the spreadsheet contains no
   * dealers.
   */
  const renewListed = async () => {
    const { CustomerRenewalRequestComponent } = await progress.track(import('./customer-renewal-request.component'));
    const renewed = await popups.open(CustomerRenewalRequestComponent);
    if (!renewed) return;
    // Some servers return IMEIs as numbers, but the spreadsheet's IMEIs are strings.
    const renewals = new Map(all()?.map(({ imei, renewalno }) => [String(imei), renewalno]));
    const devices = renewed.map(({ imei }) => ({ imei, dealerid: companyId, renewalno: renewals.get(imei) }));
    await follow(invoicedServices.bulkRenewal, devices);
  };

  const topUp = async (devices: readonly EsimDevice[]) => {
    const check = post(
      '/esim/saveEsimTopupCheck',
      devices.map(({ imei }) => ({ imei })),
    );
    // Load the popup's code while the check is in flight. Otherwise the user could change the ticked devices between
    // the server's response and the popup.
    const [isAllowed, { EsimTopupPopupComponent }] = await Promise.all([
      serverActions.submit(check, { successResponse: { Success: '' }, safeToRepeat: true }),
      progress.track(import('./esim-topup-popup.component')),
    ]);
    if (!isAllowed || page.destroyed) return;
    const isSaved = await popups.open(EsimTopupPopupComponent, {
      value: devices.map(each => buildTopupLine(each, userId)),
    });
    if (isSaved) await follow(invoicedServices.topup, devices);
  };

  const extend = async (devices: readonly EsimDevice[]) => {
    if (!invoicing.ensureSameDealer(devices)) return;
    const lines = devices.map(device => buildExtensionLine(device, userId));
    const request = post('/esim/saveEsimExtendOneYearRequest', lines, {
      companyid: manufacturerCompanyId,
      dealerid: userId,
    });
    const isSaved = await serverActions.submit(request, {
      successResponse: { [extensionSuccessText]: '' },
      howToCheck: extensionUnsure,
    });
    if (isSaved) await follow(invoicedServices.extension, devices);
  };

  return [
    { label: 'Renewal', requiresUnchangedRows: true, onTicked: devices => renew(devices) },
    { label: 'Topup', requiresUnchangedRows: true, onTicked: devices => topUp(devices) },
    {
      label: 'Extend 1 Year',
      requiresUnchangedRows: true,
      confirmation: { header: 'Confirm', message: 'Are you sure you want to Extend 1 Year ?' },
      onTicked: devices => extend(devices),
    },
    { label: 'Bulk renewal', when: () => !!all(), run: () => void renewListed() },
  ];
}
