import { inject } from '@angular/core';
import { EmptyCells } from '@app/blocks/data-grid/column';
import { recordForm } from '@app/blocks/record-form/record-form';
import { choicesByKeyResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { EsimDevice } from '../shared/cards/esim-device';
import { createSupplyUpload } from '../shared/supply/supply-sheet';
import { loneComma } from '../shared/lone-comma';

/**
 * A SIM card that isn't in a device yet. The form for cards with two profiles leaves out the keys for the third one.
 */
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

export const emptyCardCells: EmptyCells = { text: '---', alsoEmpty: [0, loneComma] };

const columnsOfTwoProfiles = {
  iccidno1: 'required',
  sim1: 'required',
  provider1: 'required',
  imsi1: 'required',
  iccidno2: 'required',
  sim2: 'required',
  provider2: 'required',
  imsi2: 'required',
} as const;

const columnsOfThirdProfile = {
  iccidno3: 'optional',
  sim3: 'optional',
  provider3: 'optional',
  imsi3: 'optional',
} as const;

interface SimSetOptions {
  profileCount: 2 | 3;
  /** URL of the spreadsheet template, and the file name for downloading it. */
  template: { url: string; name: string };
  loader: boolean;
}

export type SimSetForm = ReturnType<typeof createSimSetForm>;

/** Creates the form for importing a purchase order's SIM cards from a spreadsheet. `app-sim-set-form` displays it. */
export function createSimSetForm({ profileCount, template, loader }: SimSetOptions) {
  const { companyId } = inject(DealerSession).dealer;

  const sheet = createSupplyUpload<SimSet>({
    columns: profileCount === 3 ? { ...columnsOfTwoProfiles, ...columnsOfThirdProfile } : columnsOfTwoProfiles,
    template,
  });

  const purchaseForm = recordForm({
    defaults: () => ({ orderno: '', orderquantity: '' }),
    numberFields: ['orderquantity'],
    sheet,
    request: entries =>
      post('/esim/saveEsimPurchase', sheet.records(), { companyid: companyId, branchid: companyId, ...entries }),
    successResponse: { 'Purchase Saved Successfully': 'Sim Detail Saved Successfully' },
    loader,
  });

  // Reading `submitting` reloads the orders after each attempt to save.
  const purchaseOrders = choicesByKeyResource(() => {
    const isSaving = purchaseForm.entries().submitting();
    return isSaving ? undefined : get('/esim/getPurchaseNo');
  }, 'orderno');
  return { sheet, purchaseForm, purchaseOrders };
}
