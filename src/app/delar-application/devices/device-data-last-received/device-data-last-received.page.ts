import { Component, inject, signal } from '@angular/core';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { latest } from '@app/services/latest';
import { openPaths } from '@app/services/server/open-paths';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerLists } from '../../shared/dealers/dealer-lists';

export interface LastData {
  imeino: string;
  plateno: string;
  devicemodel: string;
  simno: string;
  /** Empty until the device reports for the first time. */
  lastreceived: string;
  status: string;
}

/** When the devices of a company last sent data. */
@Component({
  selector: 'app-device-data-last-received',
  imports: [ChoiceFieldComponent, ListPage],
  template: `
    <app-list-page heading="Data last received" [of]="devices">
      <app-choice-field
        search
        class="tool"
        label="Company"
        placeholder="Company"
        [choices]="companies"
        [(value)]="company"
      />
    </app-list-page>
  `,
})
export class DeviceDataLastReceivedPage {
  private readonly lists = inject(DealerLists);
  private readonly server = inject(Server);

  protected readonly companies = latest(() => this.lists.companyIds(), []);
  protected readonly company = signal<string | undefined>('');

  protected readonly devices: Table<LastData> = {
    rows: latest(() => {
      const companyid = this.company();
      return companyid ? this.server.list<LastData>(get(openPaths.lastReceived, { companyid })) : undefined;
    }, []),
    first: 'Choose a company to see when its devices last sent data.',
    none: 'This company has no devices',
    columns: [
      { field: 'imeino', title: 'IMEI No' },
      { field: 'plateno', title: 'Plate No' },
      { field: 'devicemodel', title: 'Device Model' },
      { field: 'simno', title: 'SIM No' },
      { field: 'lastreceived', title: 'Last Received', kind: 'date' },
      { field: 'status', title: 'Status' },
    ],
    exports: [sheet('Device Data Last Received')],
  };
}
