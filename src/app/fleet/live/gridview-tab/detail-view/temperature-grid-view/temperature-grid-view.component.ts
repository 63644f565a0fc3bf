import { Component, inject, input } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { fieldsIn } from '@app/blocks/data-grid/column';
import { serverResource } from '@app/services/server-resource';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** Door openings have `date` and `count`. The fields of power failures depend on the server. */
type Row = Record<string, string | number>;

const placeholderRows: Row[] = [1, 2].map(() => ({ date: '00-00-00', count: 0 }));

/** Door openings and power failures of the selected vehicle, each in a table. */
@Component({
  selector: 'app-temperature-grid-view',
  imports: [ResourceStatusComponent],
  template: `
    @for (list of lists; track list.title) {
      @let rows = list.resource.failed() ? [] : list.resource.value();
      <section>
        <h2>{{ list.title }}</h2>
        @if (rows.length) {
          <table [class.waiting]="!list.resource.loaded()">
            <tr>
              @for (field of fieldsIn(rows); track field) {
                <th scope="col">{{ field }}</th>
              }
            </tr>
            @for (row of rows; track $index) {
              <tr>
                @for (field of fieldsIn(rows); track field) {
                  <td>{{ row[field] }}</td>
                }
              </tr>
            }
          </table>
        }
        <app-resource-status emptyMessage="None" [resource]="list.resource" />
      </section>
    }
  `,
  styleUrl: './temperature-grid-view.component.css',
})
export class TemperatureGridViewComponent {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly server = inject(Server);

  /** Any change reloads the tables. They stay empty until this is set. The requests use the selected vehicle. */
  readonly vin = input<string>();

  protected readonly lists = [
    { title: 'Door openings', resource: serverResource(() => this.loadRows('/device/dooropendata'), placeholderRows) },
    { title: 'Power cuts', resource: serverResource(() => this.loadRows('/device/powerfaildata'), []) },
  ];

  protected readonly fieldsIn = fieldsIn;

  private loadRows(path: string) {
    const vin = this.selectedVehicle.vin();
    return this.vin() && vin ? this.server.loadList<Row>(get(path, { vin })) : undefined;
  }
}
