import { Component, inject, input } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { getFieldNames } from '@app/blocks/data-grid/column';
import { serverResource } from '@app/services/server-resource';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** A row about door openings has a `date` and a `count`. The fields of power failures depend on the server. */
type Row = Record<string, string | number>;

/** Shown until the door openings have loaded. */
const placeholderRows: Row[] = [1, 2].map(() => ({ date: '00-00-00', count: 0 }));

/** Door openings and power failures of the selected vehicle, each in a table. */
@Component({
  selector: 'app-temperature-grid-view',
  imports: [ResourceStatusComponent],
  template: `
    @for (table of tables; track table.title) {
      @let rows = table.resource.failed() ? [] : table.resource.value();
      <section>
        <h2>{{ table.title }}</h2>
        @if (rows.length) {
          <table [class.waiting]="!table.resource.loaded()">
            <tr>
              @for (field of findFieldNames(rows); track field) {
                <th scope="col">{{ field }}</th>
              }
            </tr>
            @for (row of rows; track $index) {
              <tr>
                @for (field of findFieldNames(rows); track field) {
                  <td>{{ row[field] }}</td>
                }
              </tr>
            }
          </table>
        }
        <app-resource-status emptyMessage="None" [resource]="table.resource" />
      </section>
    }
  `,
  styleUrl: './temperature-grid-view.component.css',
})
export class TemperatureGridViewComponent {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly server = inject(Server);

  /**
   * Any change reloads the tables, and without a value they stay empty. The value itself is not sent, because the
   * requests use the VIN of the selected vehicle.
   */
  readonly vin = input<string>();

  protected readonly tables = [
    { title: 'Door openings', resource: serverResource(() => this.loadRows('/device/dooropendata'), placeholderRows) },
    { title: 'Power cuts', resource: serverResource(() => this.loadRows('/device/powerfaildata'), []) },
  ];

  protected readonly findFieldNames = getFieldNames;

  private loadRows(path: string) {
    const isInputSet = !!this.vin();
    const vin = this.selectedVehicle.vin();
    return isInputSet && vin ? this.server.loadList<Row>(get(path, { vin })) : undefined;
  }
}
