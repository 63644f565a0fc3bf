import { Component, inject, signal } from '@angular/core';
import { form, FormField, FormRoot } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { upToToday } from '@app/blocks/form/days';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { ExportExcelService } from '@app/services/export/export-excel.service';
import { latest } from '@app/services/latest';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { findRows } from '../../shared/find-rows';

/** What a dealer asked the provider for, and the service request (SR) that the provider made of it. */
export interface ProviderRequest {
  carequestid: string;
  distributor: string;
  carequestdate: string;
  carequestqty: string;
  srno: string;
  srdate: string;
  srStatus: string;
}

const nothing = { carequestno: '', srno: '', srdate: '', srstatus: '' };
const path = '/sensorise/getSensoriseCARequest';

/** The requests for commercial activation that went to the provider, with the ICCIDs of each as a spreadsheet. */
@Component({
  selector: 'app-ca-request',
  imports: [FormField, FormRoot, IonButton, ListPage],
  template: `
    <app-list-page heading="Provider CA requests" [of]="table">
      <form class="tool" search [formRoot]="search">
        <input
          class="tool"
          type="search"
          placeholder="CA request"
          aria-label="CA request"
          [formField]="search.carequestno"
        />
        <input class="tool" type="search" placeholder="SR number" aria-label="SR number" [formField]="search.srno" />
        <input class="tool" type="date" aria-label="SR date" [formField]="search.srdate" />
        <input
          class="tool"
          type="search"
          placeholder="SR status"
          aria-label="SR status"
          [formField]="search.srstatus"
        />
        @if (!found()) {
          <ion-button class="tool" fill="outline" type="submit" [disabled]="search().submitting()">Search</ion-button>
        }
        <ion-button class="tool" fill="outline" [disabled]="search().submitting()" (click)="clear()">Clear</ion-button>
      </form>
    </app-list-page>
  `,
})
export class CARequestPage {
  private readonly answers = inject(Answers);
  private readonly excel = inject(ExportExcelService);
  private readonly find = findRows();
  private readonly server = inject(Server);
  private readonly companyid = inject(DealerSession).dealer.companyId;

  protected readonly all = latest(
    () => this.server.list<ProviderRequest>(get(path, { companyid: this.companyid, ...nothing, srstatus: null })),
    [],
  );
  protected readonly found = signal<ProviderRequest[] | undefined>(undefined);

  private readonly draft = signal(nothing);
  protected readonly search = form(this.draft, ({ srdate }) => upToToday(srdate), {
    submission: {
      action: async () => {
        const request = get(path, { companyid: this.companyid, ...this.draft() });
        const rows = await this.find<ProviderRequest>(request, 'SR status not available', { loader: false });
        if (rows?.length) this.found.set(rows);
      },
    },
  });

  protected readonly table: Table<ProviderRequest> = {
    rows: () => this.found() ?? this.all,
    empty: () => ({ text: this.found() ? '----' : '-----' }),
    columns: [
      { field: 'carequestid', title: 'CA Request Number', width: 170 },
      { field: 'distributor', title: 'Distributor' },
      { field: 'carequestdate', title: 'Request Date', width: 130, kind: 'date' },
      { field: 'carequestqty', title: 'Request Quantity', width: 150, kind: 'number' },
      { field: 'srno', title: 'SR Number', width: 130 },
      { field: 'srdate', title: 'SR Date', width: 130, kind: 'date' },
      { field: 'srStatus', title: 'SR Status', width: 130 },
      { button: 'Download', title: 'Download', press: ({ carequestid }) => void this.download(carequestid) },
    ],
  };

  protected clear() {
    this.search().reset(nothing);
    this.found.set(undefined);
    this.all.reload();
  }

  private async download(carequestid: string) {
    const request = get('/sensorise/getSensoriseDownloadICCIDno', { companyid: this.companyid, carequestid });
    const { accepted, value } = await this.answers.send<{ iccidno: string }[]>(request, {
      accepted: { when: Array.isArray, say: '' },
      loader: false,
    });
    if (!accepted) return;
    await this.excel.generateExcel({ headers: ['ICCID'], data: value!.map(({ iccidno }) => [iccidno]) });
  }
}
