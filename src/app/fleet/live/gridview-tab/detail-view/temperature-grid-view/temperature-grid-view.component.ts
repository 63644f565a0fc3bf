import { Component, inject, input } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { getFieldNames } from '@app/blocks/data-grid/column';
import { serverResource } from '@app/services/server-resource';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** Door openings have a `date` and a `count`. The fields for power cuts depend on the server. */
type Row = Record<string, string | number>;

/** Shown until the request for the door openings has finished. */
const placeholderRows: Row[] = [1, 2].map(() => ({ date: '00-00-00', count: 0 }));

/** Tables of the selected vehicle's door openings and power cuts. */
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
   * Reloads the tables whenever it changes. Nothing is loaded while it's empty. The value itself isn't sent, because
   * the requests use the selected vehicle's VIN.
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
