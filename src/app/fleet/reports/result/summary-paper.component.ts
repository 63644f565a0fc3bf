import { Component, input } from '@angular/core';
import { SummaryRow, summaryTable } from './summary-table';

/** The table as it is printed. */
@Component({
  selector: 'app-summary-paper',
  template: `
    <table>
      <caption>
        Executive summary report
      </caption>
      <thead>
        <tr>
          @for (column of columns; track column.field) {
            <th>{{ column.title }}</th>
          }
        </tr>
      </thead>
      <tbody>
        @for (row of rows(); track $index) {
          <tr>
            @for (column of columns; track column.field) {
              <td [class.date]="column.kind === 'date'">{{ row[column.field] }}</td>
            }
          </tr>
        }
      </tbody>
    </table>
  `,
  styles: `
    @page {
      size: landscape;
    }

    table {
      border-collapse: collapse;
      font: 9px/12px sans-serif;
    }

    caption {
      margin-bottom: 8px;
      font-weight: 700;
      font-size: 14px;
      text-align: left;
    }

    .date {
      white-space: nowrap;
    }

    th,
    td {
      padding: 3px 4px;
      border: 1px solid #999;
      text-align: center;
    }

    tr {
      break-inside: avoid;
    }
  `,
})
export class SummaryPaperComponent {
  readonly rows = input.required<readonly SummaryRow[]>();

  protected readonly columns = summaryTable;
}
