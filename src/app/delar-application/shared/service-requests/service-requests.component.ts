import { Component, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { Column } from '@app/blocks/data-grid/column';
import { GridExporter, sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { ExportExcelService } from '@app/services/export/export-excel.service';
import { latest } from '@app/services/latest';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { findRows } from '../find-rows';
import { EsimDevice } from '../cards/esim-device';
import { SearchEntryComponent } from '../search-entry.component';
import { RequestList } from './request-list';
import { ViewComponent } from './view.component';

/** The devices of a request as the providers take them. */
const deviceSheet: [keyof EsimDevice, string][] = [
  ['vltdsno', 'VlTD No'],
  ['imei', 'IMEI'],
  ['iccidno1', 'Iccid No 1'],
  ['sim1', 'SIM 1'],
  ['provider1', 'Provider 1'],
  ['imsi1', 'IMSI 1'],
  ['iccidno2', 'Iccid No 2'],
  ['sim2', 'SIM 2'],
  ['provider2', 'Provider 2'],
  ['imsi2', 'IMSI 2'],
];

/** The requests of one kind: found by number, looked into, kept as a spreadsheet and removed. */
@Component({
  selector: 'app-service-requests',
  imports: [IonButton, ListPage, SearchEntryComponent],
  template: `
    <app-list-page [heading]="of().heading" [of]="table">
      <app-search-entry search inputmode="text" [label]="of().numberLabel" [(text)]="requestNo" (sent)="search()">
        <ion-button class="tool" fill="outline" (click)="clear()">Clear</ion-button>
      </app-search-entry>
    </app-list-page>
  `,
})
export class ServiceRequestsComponent<R extends object> {
  private readonly answers = inject(Answers);
  private readonly excel = inject(ExportExcelService);
  private readonly exporter = inject(GridExporter);
  private readonly find = findRows();
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);
  private readonly companyid = inject(DealerSession).dealer.companyId;

  readonly of = input.required<RequestList<R>>();

  protected readonly requestNo = signal('');
  protected readonly all = latest(() => this.server.list<R>(this.of().all(this.companyid)), []);
  protected readonly found = signal<readonly R[] | undefined>(undefined);
  /** A search without result leaves the list as it was, yet there is nothing to keep as a file. */
  private readonly foundNothing = signal(false);

  protected readonly columns = computed((): Column<R>[] => [
    ...this.of().columns,
    { button: 'Download', title: 'Download', press: request => void this.download(request) },
    {
      button: 'View',
      title: 'View',
      width: 90,
      press: request => void this.popups.open(ViewComponent, { value: this.of().devices(this.companyid, request) }),
    },
    {
      button: 'Remove',
      title: 'Remove',
      removes: true,
      ask: { header: ' Delete', message: 'Are you sure you want to delete?' },
      press: request => void this.remove(request),
    },
  ]);

  protected readonly table: Table<R> = {
    rows: () => this.found() ?? this.all,
    empty: () => ({ text: this.found() ? '----' : '---', also: [0] }),
    columns: this.columns,
    actions: [{ label: 'Export', icon: 'download-outline', run: () => void this.export() }],
  };

  protected async search() {
    const rows = await this.find<R>(this.of().search(this.companyid, this.requestNo()), this.of().none);
    this.foundNothing.set(!rows?.length);
    if (rows?.length) this.found.set(rows);
  }

  protected clear() {
    this.requestNo.set('');
    this.showAll();
  }

  private showAll() {
    this.found.set(undefined);
    this.foundNothing.set(false);
    this.all.reload();
  }

  private async export() {
    const rows = this.foundNothing() ? [] : (this.found() ?? this.all.value());
    await this.exporter.save(rows, this.columns(), sheet<R>(this.of().file, undefined, ''));
  }

  private async download(request: R) {
    const { accepted, value } = await this.answers.send<EsimDevice[]>(this.of().devices(this.companyid, request), {
      accepted: { when: Array.isArray, say: '' },
      loader: false,
    });
    if (!accepted) return;
    await this.excel.generateExcel({
      headers: deviceSheet.map(([, title]) => title),
      data: value!.map(device => deviceSheet.map(([field]) => device[field])),
    });
  }

  private async remove(request: R) {
    if (await this.answers.tell(this.of().remove(request), { accepted: this.of().removed })) this.showAll();
  }
}
