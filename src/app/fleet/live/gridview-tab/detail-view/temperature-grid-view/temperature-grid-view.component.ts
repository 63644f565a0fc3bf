import { Component, computed, inject, input } from '@angular/core';
import { AjaxService } from '@app/services/server/ajax.service';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { latest, Latest } from '@app/services/latest';
import { environment } from '@env/environment';

/** Doors report `date` and `count`; what power failures report is up to the server. */
type Row = Record<string, string | number>;

const notYetKnown: Row[] = [1, 2].map(() => ({ date: '00-00-00', count: 0 }));

/** How often the doors of the chosen vehicle were opened, and when its power failed. */
@Component({
  selector: 'app-temperature-grid-view',
  template: `
    @for (list of lists(); track list.title) {
      <section>
        <h2>{{ list.title }}</h2>
        <table [class.waiting]="list.waiting">
          <tr>
            @for (field of list.fields; track field) {
              <th scope="col">{{ field }}</th>
            }
          </tr>
          @for (row of list.rows; track $index) {
            <tr>
              @for (field of list.fields; track field) {
                <td>{{ row[field] }}</td>
              }
            </tr>
          } @empty {
            <tr>
              <td>{{ list.failed ? 'The server did not answer.' : 'None' }}</td>
            </tr>
          }
        </table>
      </section>
    }
  `,
  styleUrl: './temperature-grid-view.component.css',
})
export class TemperatureGridViewComponent {
  private readonly ajax = inject(AjaxService);
  private readonly chosen = inject(ChosenVehicle);

  /** Any change loads the lists anew. Until it is set there is nothing to load. */
  readonly gridView = input<string>();

  private readonly doorOpen = latest(() => this.ask('/device/dooropendata'), []);
  private readonly powerFail = latest(() => this.ask('/device/powerfaildata'), []);

  protected readonly lists = computed(() => [
    describe('Door openings', this.doorOpen, notYetKnown),
    describe('Power failures', this.powerFail, []),
  ]);

  private ask(path: string) {
    const vin = this.chosen.vin();
    if (!this.gridView() || !vin) return undefined;
    return this.ajax.ajaxGet<Row[]>(`${environment.serverUrl.web}${path}?vin=${encodeURIComponent(vin)}`);
  }
}

function describe(title: string, { value, loading, failed }: Latest<Row[]>, before: Row[]) {
  const rows = loading() ? before : value();
  return { title, rows, fields: Object.keys(rows[0] ?? {}), waiting: loading(), failed: failed() };
}
