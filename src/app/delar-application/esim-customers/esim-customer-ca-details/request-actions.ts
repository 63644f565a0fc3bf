import { inject } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { Action } from '@app/blocks/list-page/action';
import { Popups } from '@app/blocks/popup/popups';
import { Dialogs } from '@app/services/dialogs';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { EsimDevice } from '../../shared/esim-device';
import {
  companyid,
  extensionLine,
  extensionSaved,
  renewalLine,
  renewalSaved,
  topupLine,
  topupSaved,
} from '../../shared/request-lines';

/** What can be asked for the cards of customers. Many devices are renewed together from a spreadsheet too. */
export function requestActions(reload: () => void): Action<EsimDevice>[] {
  const answers = inject(Answers);
  const dialogs = inject(Dialogs);
  const popups = inject(Popups);
  const dealerid = inject(DealerSession).dealer.userId;

  const confirm = (saved: string) => {
    void dialogs.showConfirm(saved, 'success');
    reload();
  };

  const renew = async (devices: readonly EsimDevice[]) => {
    const { RequestPageComponent } = await import('./request-page.component');
    if (await popups.open(RequestPageComponent, { value: devices.map(renewalLine) })) confirm(renewalSaved);
  };

  const renewListed = async () => {
    const { CustomerRenewalRequestComponent } = await import('./customer-renewal-request.component');
    if (await popups.open(CustomerRenewalRequestComponent)) confirm(renewalSaved);
  };

  const topUp = async (devices: readonly EsimDevice[]) => {
    const check = post(
      '/esim/saveEsimTopupCheck',
      devices.map(({ imei }) => ({ imei })),
    );
    if (!(await answers.tell(check, { accepted: { Success: '' }, loader: false }))) return;
    const { EsimTopupPopupComponent } = await import('./esim-topup-popup.component');
    const value = devices.map(device => topupLine(device, dealerid));
    if (await popups.open(EsimTopupPopupComponent, { value })) confirm(topupSaved);
  };

  const extend = async (devices: readonly EsimDevice[]) => {
    if (devices.some(device => device.dealerid !== devices[0].dealerid))
      return void dialogs.showConfirm(
        'The Selected Imei has been different Dealer ID, Kindly Select the Same Dealer ID',
        'refusal',
      );
    const lines = devices.map(device => extensionLine(device, dealerid));
    const request = post('/esim/saveEsimExtendOneYearRequest', lines, { companyid, dealerid });
    if (await answers.tell(request, { accepted: { [extensionSaved]: '' }, loader: false })) confirm(extensionSaved);
  };

  return [
    { label: 'Renewal', onTicked: devices => void renew(devices) },
    { label: 'Topup', onTicked: devices => void topUp(devices) },
    {
      label: 'Extend 1 Year',
      ask: { header: 'Confirm', message: 'Are you sure you want to Extend 1 Year ?' },
      onTicked: devices => void extend(devices),
    },
    { label: 'Bulk renewal', run: () => void renewListed() },
  ];
}
