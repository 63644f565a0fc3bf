import { Component, computed, input } from '@angular/core';
import { formatAmount } from '@app/blocks/data-grid/column';
import { FiguresComponent } from '@app/components/books/figures.component';
import { formatSignedAmount } from '@app/components/books/signed-amount';
import { countEntries, GroupReport } from '../rows';

/** Shows income and expenses by group, with a table for each group and a row for each vehicle. */
@Component({
  selector: 'app-incomeandexpensegroup-report',
  imports: [FiguresComponent],
  template: `
    <app-figures [totals]="profit()" />
    <div class="groups">
      @for (group of groups(); track group.name) {
        <section class="panel">
          <h3>{{ group.name }}</h3>
          <table>
            <thead>
              <tr>
                <th>Vehicle No</th>
                <th>Entries</th>
                <th>Cost</th>
              </tr>
            </thead>
            <tbody>
              @for (row of group.rows; track row.vehicle) {
                <tr>
                  <td>{{ row.vehicle }}</td>
                  <td>{{ row.entryCount }}</td>
                  <td>{{ formatAmount(row.cost) }}</td>
                </tr>
              }
            </tbody>
            <tfoot>
              <tr>
                <th>Total</th>
                <td>{{ group.entryCount }}</td>
                <td>{{ group.total }}</td>
              </tr>
            </tfoot>
          </table>
        </section>
      }
    </div>
  `,
  styles: `
    app-figures {
      margin-bottom: 16px;
    }

    .groups {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(320px, 100%), 1fr));
      align-items: start;
      gap: 8px;
    }

    h3 {
      margin-bottom: 8px;
      font-size: var(--text);
    }

    th {
      color: var(--ink-soft);
      font-weight: 400;
    }

    :is(th, td) {
      padding: 4px 0 4px 16px;
      text-align: right;
      font-variant-numeric: tabular-nums;
    }

    :is(th, td):first-child {
      width: 100%;
      padding-left: 0;
      text-align: left;
    }

    tfoot {
      font-weight: 600;
    }
  `,
})
export class IncomeandexpensegroupReportComponent {
  readonly incomeandexpense = input.required<GroupReport>();

  protected readonly formatAmount = formatAmount;
  protected readonly profit = computed(() => {
    const [, , profit] = this.incomeandexpense();
    return Object.entries(profit);
  });
  protected readonly groups = computed(() => {
    const [vehiclesByGroup, totals] = this.incomeandexpense();
    return Object.entries(vehiclesByGroup).map(([name, vehicles]) => ({
      name,
      rows: vehicles.map(([vehicle, cost, entryCount]) => ({ vehicle, cost, entryCount })),
      entryCount: countEntries(vehicles),
      total: formatSignedAmount(totals[name]),
    }));
  });
}
