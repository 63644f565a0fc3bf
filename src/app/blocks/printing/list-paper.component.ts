import { Component, computed, input } from '@angular/core';
import { getCellText, EmptyCells, FieldColumn, groupColumns } from '../data-grid/column';

/** Printable table of a list's rows. */
@Component({
  selector: 'app-list-paper',
  template: `
    <table>
      <caption>
        {{
          heading()
        }}
      </caption>
      <thead>
        <tr>
          @for (group of groups(); track $index) {
            <th [attr.colspan]="group.columns.length" [attr.rowspan]="group.title || !groupedColumns().length ? 1 : 2">
              {{ group.title ?? group.columns[0].title }}
            </th>
          }
        </tr>
        @if (groupedColumns().length) {
          <tr>
            @for (column of groupedColumns(); track $index) {
              <th>{{ column.title }}</th>
            }
          </tr>
        }
      </thead>
      <tbody>
        @for (row of rows(); track $index) {
          <tr>
            @for (column of columns(); track $index) {
              <td [class]="column.kind" [class.centred]="column.centred">{{ getText(column, row) }}</td>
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

    th,
    td {
      padding: 3px 4px;
      border: 1px solid #999;
    }

    .number,
    .amount {
      text-align: right;
    }

    .date,
    .day {
      white-space: nowrap;
    }

    .centred {
      text-align: center;
    }

    tr {
      break-inside: avoid;
    }
  `,
})
export class ListPaperComponent {
  readonly heading = input.required<string>();
  readonly rows = input.required<readonly object[]>();
  readonly columns = input.required<readonly FieldColumn<never>[]>();
  readonly emptyCells = input.required<EmptyCells>();

  protected readonly groups = computed(() => groupColumns(this.columns()));
  protected readonly groupedColumns = computed(() => this.columns().filter(({ group }) => group));

  protected getText(column: FieldColumn<never>, row: object) {
    return getCellText(column, row as never, this.emptyCells());
  }
}
