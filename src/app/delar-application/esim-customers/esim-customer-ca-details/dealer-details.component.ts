import { Component, computed, inject, input, signal } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { genericTable } from '@app/blocks/list-page/table';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { listResource, mapResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { EsimDevice } from '../../shared/cards/esim-device';

/** Either a dealer who has the device, or the vehicle that it's installed in. */
export interface DealerOrVehicle {
  id: string;
  providerName: string;
  companyId: string;
  contactNo: string;
  emailId: string;
  sim1: string;
  sim2: string;
  /** An empty string if the record describes a dealer. */
  plateno: string;
}

const isDealer = ({ plateno }: DealerOrVehicle) => plateno === '';

const tabs = ['Dealers', 'Vehicles'] as const;

/** Shows which dealers have a device, and which vehicle it's installed in. */
@Component({
  selector: 'app-dealer-details',
  imports: [ListPage, ModeSwitchComponent],
  template: `
    <app-list-page popup heading="Dealer details" [table]="table()">
      <app-mode-switch search tabs label="Details" [modes]="tabs" [(mode)]="tab" />
    </app-list-page>
  `,
})
export class DealerDetailsComponent {
  private readonly userId = inject(DealerSession).dealer.userId;

  readonly value = input.required<EsimDevice>();
  private readonly device = this.value;

  protected readonly tabs = tabs;
  protected readonly tab = signal<(typeof tabs)[number]>('Dealers');

  private readonly dealersAndVehicles = listResource<DealerOrVehicle>(() =>
    get('/esim/getIMEIDealerDetail', { dealer: this.userId, imeino: this.device().imei }),
  );
  private readonly tables = {
    Dealers: genericTable<DealerOrVehicle>({
      rows: mapResource(this.dealersAndVehicles, records => records.filter(isDealer)),
      emptyCells: { text: '--' },
      columns: [
        { field: 'id', title: 'ID' },
        { field: 'providerName', title: 'Dealer Name' },
        { field: 'companyId', title: 'Company ID' },
        { field: 'contactNo', title: 'Contact No' },
        { field: 'emailId', title: 'Email ID' },
      ],
    }),
    Vehicles: genericTable<DealerOrVehicle>({
      rows: mapResource(this.dealersAndVehicles, records => records.filter(record => !isDealer(record))),
      emptyCells: { text: '--' },
      columns: [
        { field: 'companyId', title: 'Company ID' },
        { field: 'sim1', title: 'SIM 1' },
        { field: 'sim2', title: 'SIM 2' },
        { field: 'plateno', title: 'Plate No' },
      ],
    }),
  };
  protected readonly table = computed(() => this.tables[this.tab()]);
}
