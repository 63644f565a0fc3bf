import { inject } from '@angular/core';
import { recordForm } from '@app/blocks/record-form/record-form';
import { choicesByKeyResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { EsimDevice } from '../shared/cards/esim-device';
import { createSupplyUpload } from '../shared/supply/supply-sheet';

/** The SIM cards of one device, before there is a device. Those with two profiles lack the keys of the third. */
export type SimSet = Pick<
  EsimDevice,
  | 'iccidno1'
  | 'sim1'
  | 'provider1'
  | 'imsi1'
  | 'iccidno2'
  | 'sim2'
  | 'provider2'
  | 'imsi2'
  | 'createdby'
  | 'createddate'
  | 'updatedby'
  | 'updateddate'
> &
  Partial<Pick<EsimDevice, 'iccidno3' | 'sim3' | 'provider3' | 'imsi3'>>;

const twoProfiles = {
  iccidno1: 'required',
  sim1: 'required',
  provider1: 'required',
  imsi1: 'required',
  iccidno2: 'required',
  sim2: 'required',
  provider2: 'required',
  imsi2: 'required',
} as const;

const thirdProfile = { iccidno3: 'optional', sim3: 'optional', provider3: 'optional', imsi3: 'optional' } as const;

interface SimSetOptions {
  profiles: 2 | 3;
  /** The file to fill in, and the name it is kept under. */
  template: { address: string; name: string };
  loader: boolean;
}

export type SimSetUpload = ReturnType<typeof simSetUpload>;

/** Takes the SIM cards that came with a purchase from a spreadsheet; `app-sim-set-form` shows it. */
export function simSetUpload({ profiles, template, loader }: SimSetOptions) {
  const { companyId } = inject(DealerSession).dealer;

  const sheet = createSupplyUpload<SimSet>({
    columns: { ...twoProfiles, ...(profiles === 3 && thirdProfile) },
    template,
  });

  const purchase = recordForm({
    defaults: () => ({ orderno: '', orderquantity: '' }),
    numberFields: ['orderquantity'],
    sheet,
    request: entries =>
      post('/esim/saveEsimPurchase', sheet.records(), { companyid: companyId, branchid: companyId, ...entries }),
    accepted: { 'Purchase Saved Successfully': 'Sim Detail Saved Successfully' },
    loader,
  });

  /** Asked for again after every answer. */
  const orders = choicesByKeyResource(
    () => (purchase.entries().submitting() ? undefined : get('/esim/getPurchaseNo')),
    'orderno',
  );
  return { sheet, purchase, orders };
}
