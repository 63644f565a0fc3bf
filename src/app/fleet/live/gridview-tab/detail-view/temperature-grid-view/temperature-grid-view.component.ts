import { Component, inject, input } from '@angular/core';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { fieldsIn } from '@app/blocks/data-grid/column';
import { latest } from '@app/services/latest';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** Doors report `date` and `count`; what power failures report is up to the server. */
type Row = Record<string, string | number>;

const notYetKnown: Row[] = [1, 2].map(() => ({ date: '00-00-00', count: 0 }));

/** How often the doors of the chosen vehicle were opened, and when its power failed. */
@Component({
  selector: 'app-temperature-grid-view',
  imports: [AnswerComponent],
  template: `
    @for (list of lists; track list.title) {
      @let rows = list.answer.failed() ? [] : list.answer.value();
      <section>
        <h2>{{ list.title }}</h2>
        @if (rows.length) {
          <table [class.waiting]="!list.answer.known()">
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
        <app-answer none="None" [of]="list.answer" />
      </section>
    }
  `,
  styleUrl: './temperature-grid-view.component.css',
})
export class TemperatureGridViewComponent {
  private readonly chosen = inject(ChosenVehicle);
  private readonly server = inject(Server);

  /** Any change loads the lists anew. Until it is set there is nothing to load. */
  readonly vin = input<string>();

  protected readonly lists = [
    { title: 'Door openings', answer: latest(() => this.ask('/device/dooropendata'), notYetKnown) },
    { title: 'Power failures', answer: latest(() => this.ask('/device/powerfaildata'), []) },
  ];

  protected readonly fieldsIn = fieldsIn;

  private ask(path: string) {
    const vin = this.chosen.vin();
    return this.vin() && vin ? this.server.list<Row>(get(path, { vin })) : undefined;
  }
}
