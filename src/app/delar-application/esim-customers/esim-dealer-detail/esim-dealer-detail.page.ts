import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { tap } from 'rxjs';
import { sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { Dialogs } from '@app/services/dialogs';
import { latest } from '@app/services/latest';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { BoxChoiceComponent, boughtBoxes, noBox } from '../../shared/supply/box-choice.component';
import { EsimDevice } from '../../shared/cards/esim-device';
import { activationLine, companyid } from '../../shared/service-requests/request-lines';
import { RequestDetailsComponent, requestSaved } from './request-details.component';

/** A device that a dealer bought. */
export interface SoldDevice extends EsimDevice {
  carequestdate?: string | null;
}

/** A dealer asks for the commercial activation of devices that it bought. */
@Component({
  selector: 'app-esim-dealer-detail',
  imports: [BoxChoiceComponent, IonButton, ListPage],
  template: `
    <app-list-page heading="eSIM activation" [of]="devices" [(ticked)]="ticked">
      <app-box-choice search [lists]="lists" [(chosen)]="chosen" />
      <ion-button class="tool" search fill="outline" [disabled]="!chosen().invoiceno" (click)="search()"
        >Search</ion-button
      >
      <ion-button class="tool" search fill="outline" (click)="clear()">Clear</ion-button>
    </app-list-page>
  `,
})
export class EsimDealerDetailPage {
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);
  private readonly dealer = inject(DealerSession).dealer.userId;

  protected readonly lists = boughtBoxes.esim;
  protected readonly chosen = signal(noBox);
  protected readonly ticked = signal<readonly SoldDevice[]>([]);
  private readonly sought = signal(noBox);
  /** Told with the next devices that are listed. */
  private confirmation = '';

  protected readonly devices: Table<SoldDevice> = {
    rows: latest(() => {
      const { invoiceno, serialno } = this.sought();
      return this.server
        .list<SoldDevice>(
          get('/esim/getDealerEsimSalesAll', {
            companyid,
            invoiceno: invoiceno.trim(),
            dealer: this.dealer,
            serialno: serialno.trim(),
          }),
        )
        .pipe(tap((devices: SoldDevice[] | null) => devices && this.tell(devices.length)));
    }, []),
    key: 'imei',
    ticks: 'many',
    none: 'No devices',
    empty: { text: '--' },
    columns: [
      { field: 'vltdsno', title: 'VLTD No', width: 155 },
      { field: 'serialno', title: 'Box No', width: 155 },
      { field: 'iccidno1', title: 'ICCID No 1', width: 155 },
      { field: 'iccidno2', title: 'ICCID No 2', width: 155 },
      { field: 'imei', title: 'IMEI No', width: 155, names: true },
      { field: 'sim1', title: 'SIM 1', width: 110 },
      { field: 'sim2', title: 'SIM 2', width: 110 },
      { field: 'slotno', title: 'Slot No', width: 102 },
    ],
    actions: [{ label: 'Request activation', main: true, onTicked: devices => void this.ask(devices) }],
    exports: [sheet<SoldDevice>('Commercial Activation Request', undefined, '')],
  };

  protected search() {
    this.ticked.set([]);
    this.sought.set({ ...this.chosen() });
  }

  protected clear() {
    this.ticked.set([]);
    this.chosen.set(noBox);
    this.sought.set({ ...noBox });
  }

  private tell(count: number) {
    if (!count) void this.dialogs.showConfirm('CA Request not available');
    else if (this.confirmation) {
      void this.dialogs.showConfirm(this.confirmation, 'success');
      this.confirmation = '';
    }
  }

  private async ask(devices: readonly SoldDevice[]) {
    const value = devices.map(activationLine);
    if ((await this.popups.open(RequestDetailsComponent, { value })) !== requestSaved) return;
    this.confirmation = requestSaved;
    this.clear();
  }
}
