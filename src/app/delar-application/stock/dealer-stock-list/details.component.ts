import { Component, computed, inject, input } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { AjaxService } from '@app/services/ajax.service';
import { DealerSession } from '@app/services/dealer-session';
import { latest } from '@app/services/latest';
import { web } from '@app/services/web';

/** How many devices a dealer holds, and in which state. */
export interface DealerStock {
  DealerName: string;
  TotalDevices: number | string;
  Stocks: number | string;
  Online: number | string;
  Offline: number | string;
  Expiry: number | string;
}

export const stockColumns: FieldColumn<DealerStock>[] = [
  { field: 'DealerName', title: 'Dealer', width: 173 },
  { field: 'TotalDevices', title: 'Total Devices' },
  { field: 'Stocks', title: 'Stocks' },
  { field: 'Online', title: 'Online' },
  { field: 'Offline', title: 'Offline' },
  { field: 'Expiry', title: 'Expiry' },
];

/** The stock of the dealers below one dealer, and beneath it that dealer's own. */
@Component({
  selector: 'app-details',
  imports: [ListPage],
  template: `
    <app-list-page
      popup
      [heading]="value().DealerName"
      [rows]="tableData"
      [totals]="noData()"
      [columns]="columns"
      [export]="{ title: 'Dealer Stock List' }"
      [empty]="{ text: '0' }"
    />
  `,
})
export class DetailsComponent {
  private readonly ajax = inject(AjaxService);
  private readonly company = inject(DealerSession).dealer.companyId;

  readonly value = input.required<{ id: string; DealerName: string }>();

  /** "No" marks the record that is no row of the list. */
  private readonly stock = latest(
    () =>
      this.ajax.ajaxGet<(DealerStock & { show: string })[]>(
        web('/global/getDealerStockList', { company: this.company, suffix: this.value().id }),
      ),
    [],
  );
  protected readonly tableData = {
    ...this.stock,
    value: computed(() => this.stock.value().filter(({ show }) => show === 'Yes')),
  };
  protected readonly noData = computed(() => this.stock.value().findLast(({ show }) => show === 'No'));

  protected readonly columns = stockColumns;
}
