import { Component, inject, input } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { fieldsIn } from '@app/blocks/data-grid/column';
import { serverResource } from '@app/services/server-resource';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** Doors report `date` and `count`; what power failures report is up to the server. */
type Row = Record<string, string | number>;

const notYetKnown: Row[] = [1, 2].map(() => ({ date: '00-00-00', count: 0 }));

/** How often the doors of the chosen vehicle were opened, and when its power failed. */
@Component({
  selector: 'app-temperature-grid-view',
  imports: [ResourceStatusComponent],
  template: `
    @for (list of lists; track list.title) {
      @let rows = list.answer.failed() ? [] : list.answer.value();
      <section>
        <h2>{{ list.title }}</h2>
        @if (rows.length) {
          <table [class.waiting]="!list.answer.loaded()">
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
        <app-resource-status emptyMessage="None" [of]="list.answer" />
      </section>
    }
  `,
  styleUrl: './temperature-grid-view.component.css',
})
export class TemperatureGridViewComponent {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly server = inject(Server);

  /** Any change loads the lists anew. Until it is set there is nothing to load. */
  readonly vin = input<string>();

  protected readonly lists = [
    { title: 'Door openings', answer: serverResource(() => this.ask('/device/dooropendata'), notYetKnown) },
    { title: 'Power failures', answer: serverResource(() => this.ask('/device/powerfaildata'), []) },
  ];

  protected readonly fieldsIn = fieldsIn;

  private ask(path: string) {
    const vin = this.selectedVehicle.vin();
    return this.vin() && vin ? this.server.list<Row>(get(path, { vin })) : undefined;
  }
}
