/*
 * Feeds one table from a single list request, and offers a form for adding cards and a popup for
 * downloading card data. The rows pass through two stages: `cards` holds on to the last list that
 * wasn't empty, and `cardsWithImei` filters that list while the checkbox is ticked. Signals link
 * the stages, so a reload or a tick carries through to the table without any further call.
 */
import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { EsimDevice } from '../../shared/cards/esim-device';
import { profileColumns } from '../../shared/cards/profile-columns';
import { SimSetFormComponent } from '../sim-set-form.component';
import { createSimSetForm, emptyCardCells } from '../sim-sets';
import { DownloadMsisdnComponent } from './download-msisdn.component';

/**
 * Lists the purchased SIM cards and the IMEIs of their devices. Cards with up to three profiles can be added from a
 * spreadsheet.
 */
@Component({
  selector: 'app-esim-details',
  imports: [ListPage, SimSetFormComponent],
  template: `
    <app-list-page heading="eSIM cards" [table]="table">
      <app-sim-set-form ngProjectAs="app-record-form" [simSetForm]="simSetForm" />
      <label search class="tick">
        <input
          type="checkbox"
          [checked]="showsOnlyCardsWithImei()"
          (change)="showsOnlyCardsWithImei.set($any($event.target).checked)"
        />
        With IMEI only
      </label>
    </app-list-page>
  `,
})
export class EsimDetailsPage {
  private readonly companyId = inject(DealerSession).dealer.companyId;
  private readonly popups = inject(Popups);

  /**
   * The table doesn't use this directly: `cards` copies its members and replaces only `value`.
   * Keep it above `cards`, because field initialisers run in order and that spread reads it at
   * once.
   */
  private readonly loadedCards = listResource<EsimDevice>(() =>
    get('/esim/getEsimPurchaseAll', { companyid: this.companyId }),
  );
  /** SIM cards are never deleted, so if a reload returns an empty list, we keep the cards that have already loaded. */
  protected readonly cards = {
    ...this.loadedCards,
    value: linkedSignal<EsimDevice[], EsimDevice[]>({
      source: this.loadedCards.value,
      // On the first run `previous` is undefined, so an empty first response gives an empty list.
      // Later, 500 loaded cards followed by an empty response stay at 500, but a response with 3
      // cards replaces them all.
      computation: (loadedCards, previous) => (loadedCards.length ? loadedCards : (previous?.value ?? [])),
    }),
  };
  protected readonly showsOnlyCardsWithImei = signal(false);
  /** Cards only have an IMEI once they're in a device. */
  protected readonly cardsWithImei = computed(() => this.cards.value().filter(({ imei }) => imei));

  /**
   * The third profile goes with the four columns for profile 3 that the table lists after
   * `profileColumns`.
   */
  protected readonly simSetForm = createSimSetForm({
    profileCount: 3,
    template: { url: 'assets/sensorise/Esimpurchase.xlsx', name: 'sample.xlsx' },
    loader: true,
  });

  protected readonly table: Table<EsimDevice> = {
    rows: this.cards,
    // Gives `undefined` while the box is unticked. That is distinct from the empty array that a
    // ticked box gives when no card has an IMEI.
    searchResults: () => (this.showsOnlyCardsWithImei() ? this.cardsWithImei() : undefined),
    key: 'iccidno1',
    emptyCells: emptyCardCells,
    columns: [
      { field: 'serviceprovider', title: 'S.Provider' },
      { field: 'orderno', title: 'Invoice No' },
      { field: 'imei', title: 'IMEI' },
      ...profileColumns,
      { field: 'iccidno3', title: 'ICCID No 3' },
      { field: 'sim3', title: 'SIM 3' },
      { field: 'provider3', title: 'Provider 3' },
      { field: 'imsi3', title: 'IMSI 3' },
      { field: 'createdby', title: 'Created by' },
    ],
    actions: [{ label: 'MSISDN', icon: 'call-outline', run: () => void this.popups.open(DownloadMsisdnComponent) }],
    exports: [excelFile('Esim Details')],
  };
}
