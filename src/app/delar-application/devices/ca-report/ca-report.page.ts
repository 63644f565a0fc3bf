import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { lookUp } from '@app/blocks/list-page/look-up';
import { openPaths } from '@app/services/server/open-paths';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { BoxChoiceComponent, noBox, requestedBoxes } from '../../shared/supply/box-choice.component';

/** A device of a request for commercial activation. */
export interface ReportedDevice {
  imeino: string;
  iccidno: string;
  invoiceno: string;
  /** The box. */
  serialno: string;
  requestdate: string;
  cardactivationdate: string;
  cardenddate: string;
  cardstatus: string;
}

/** The devices of a dealer's request for commercial activation, down to one invoice or one box. */
@Component({
  selector: 'app-ca-report',
  imports: [BoxChoiceComponent, IonButton, ListPage],
  template: `
    <app-list-page heading="CA report" [of]="table">
      <form class="tool" search (submit)="$event.preventDefault(); devices.search()">
        <app-box-choice [lists]="lists" [(chosen)]="chosen" />
        <input
          #iccidEntry
          class="tool"
          type="search"
          placeholder="ICCID"
          aria-label="ICCID"
          [value]="iccid()"
          (input)="iccid.set(iccidEntry.value.trim())"
        />
        <input
          #imeiEntry
          class="tool"
          type="search"
          placeholder="IMEI"
          aria-label="IMEI"
          [value]="imei()"
          (input)="imei.set(imeiEntry.value.trim())"
        />
        <ion-button class="tool" fill="outline" type="submit" [disabled]="!chosen().carequestid">Search</ion-button>
      </form>
    </app-list-page>
  `,
})
export class CaReportPage {
  private readonly user = inject(DealerSession).dealer;
  private readonly dealer = { companyid: this.user.companyId, dealer: this.user.userId };

  protected readonly lists = requestedBoxes.sensorise;
  protected readonly chosen = signal(noBox);
  protected readonly iccid = signal('');
  protected readonly imei = signal('');

  protected readonly devices = lookUp<ReportedDevice>(() =>
    get(openPaths.activationReport, {
      ...this.dealer,
      ...this.chosen(),
      iccidno: this.iccid(),
      imeino: this.imei(),
    }),
  );

  protected readonly table: Table<ReportedDevice> = {
    rows: this.devices,
    first: 'Choose a CA request to see its devices.',
    empty: { text: '----No Data----' },
    columns: [
      { field: 'imeino', title: 'IMEI No', width: 150 },
      { field: 'iccidno', title: 'ICCID No', width: 180 },
      { field: 'invoiceno', title: 'Invoice No', width: 120 },
      { field: 'serialno', title: 'Box No', width: 110 },
      { field: 'requestdate', title: 'Request Date', width: 130, kind: 'date' },
      { field: 'cardactivationdate', title: 'Card Activated Date', width: 150, kind: 'date' },
      { field: 'cardenddate', title: 'Card End Date', width: 130, kind: 'date' },
      { field: 'cardstatus', title: 'Card Status', width: 110 },
    ],
    actions: [
      {
        label: 'Clear',
        when: () => !!(this.chosen().carequestid || this.iccid() || this.imei()),
        run: () => this.clear(),
      },
    ],
  };

  private clear() {
    this.chosen.set(noBox);
    this.iccid.set('');
    this.imei.set('');
    this.devices.clear();
  }
}
