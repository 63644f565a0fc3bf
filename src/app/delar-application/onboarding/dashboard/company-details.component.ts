import { Component, inject, input } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { serverResource } from '@app/services/server-resource';
import { CompanyVehicle, DealerLists } from '../../shared/dealers/dealer-lists';

/** Lists a customer's vehicles. */
@Component({
  selector: 'app-company-details',
  imports: [ListPage],
  template: `<app-list-page popup heading="Vehicles of {{ companyId() }}" [table]="vehicles" />`,
})
export class CompanyDetailsComponent {
  private readonly dealerLists = inject(DealerLists);

  readonly value = input.required<string>();
  protected readonly companyId = this.value;

  protected readonly vehicles: Table<CompanyVehicle> = {
    rows: serverResource(() => (this.companyId() ? this.dealerLists.loadVehicles(this.companyId()) : undefined), []),
    emptyMessage: 'No vehicles',
    emptyCells: { text: '-' },
    columns: [
      { field: 'plateNo', title: 'Plate No' },
      { field: 'imei', title: 'Imei No' },
      { field: 'sim', title: 'Sim No' },
      { field: 'dop', title: 'Purchase Date', kind: 'date' },
      { field: 'warrantyExpiryDate', title: 'Expiry Date', kind: 'date' },
    ],
  };
}
