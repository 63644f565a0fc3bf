import { Component, computed, input } from '@angular/core';
import { CardListComponent } from '@app/blocks/card/card-list.component';
import { dashes, FieldColumn } from '@app/blocks/data-grid/column';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { EntryWithType } from '@app/components/books/entry';
import { FiguresComponent } from '@app/components/books/figures.component';
import { phoneLayout } from '@app/services/phone/device';
import { EntryReport } from '../rows';

/** Shows the income and expense report: the totals, followed by the individual entries. */
@Component({
  selector: 'app-incomeandexpense-report',
  imports: [CardListComponent, DataGridComponent, FiguresComponent],
  template: `
    @if (totals(); as totals) {
      <app-figures [totals]="totals" />
    }
    @if (isPhone) {
      <app-card-list
        [rows]="expensedetails().entries"
        [columns]="columns()"
        [options]="{ headingField: 'vin' }"
        [emptyCells]="dashes"
      />
    } @else {
      <app-data-grid [rows]="expensedetails().entries" [columns]="columns()" />
    }
  `,
  styles: `
    app-figures {
      margin-bottom: 16px;
    }

    :host:has(app-data-grid) {
      display: flex;
      flex-direction: column;
      height: 100%;
    }

    app-data-grid {
      flex: 1;
      min-height: 0;
    }

    app-card-list {
      overflow: visible;
      margin: 0 -8px;
    }
  `,
})
export class IncomeandexpenseReportComponent {
  readonly expensedetails = input.required<EntryReport>();
  readonly columns = input.required<readonly FieldColumn<EntryWithType>[]>();

  protected readonly dashes = dashes;
  protected readonly isPhone = phoneLayout.matches;
  /** Pairs of label and amount, or `undefined` if the summary is missing or doesn't include a profit or loss. */
  protected readonly totals = computed(() => {
    const { summary } = this.expensedetails();
    if (!summary?.List) return undefined;
    const { TotalIncome, TotalExpense, List: profitOrLoss, value } = summary;
    return [
      ['Total Income', TotalIncome] as const,
      ['Total Expense', TotalExpense] as const,
      [profitOrLoss, value] as const,
    ];
  });
}
