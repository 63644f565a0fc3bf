import { Component, inject } from '@angular/core';
import { DistancePipe } from '@app/services/distance';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { OdometerDetails } from '@app/components/week-odometer/week-odometer.component';
import { latest, partOf } from '@app/services/latest';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { today } from '@app/services/today';

/** How far the chosen vehicle went on each of the last days. */
@Component({
  selector: 'app-odometer-history',
  imports: [DistancePipe, AnswerComponent, PageComponent],
  template: `
    <app-page width="form" heading="Odometer of {{ chosen.name() }}">
      <app-answer fills [of]="details" none="Nothing recorded" first="Choose a vehicle in the grid first.">
        <dl class="panel">
          @for (day of details.value(); track day.date) {
            <div>
              <dt>{{ day.date }}</dt>
              <dd>{{ day.odometer | distance }}</dd>
            </div>
          }
        </dl>
      </app-answer>
    </app-page>
  `,
  styles: `
    dl {
      padding: 0;
    }

    div {
      display: flex;
      justify-content: space-between;
      padding: 12px 16px;
    }

    div + div {
      border-top: 1px solid var(--line);
    }

    dd {
      font-weight: 600;
    }
  `,
})
export class OdometerHistoryPage {
  private readonly server = inject(Server);
  protected readonly chosen = inject(ChosenVehicle);

  private readonly answer = latest(() => {
    today();
    const vin = this.chosen.vin();
    const request = get('/device/new/odometerdetails', { vin });
    return vin ? this.server.recordWith<OdometerDetails>(request, 'odometer') : undefined;
  }, undefined);
  protected readonly details = partOf(this.answer, details => details?.odometer ?? []);
}
