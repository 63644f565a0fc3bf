import { Component, inject } from '@angular/core';
import { DistancePipe } from '@app/services/distance';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { OdometerDetails } from '@app/components/week-odometer/week-odometer.component';
import { serverResource, mapResource } from '@app/services/server-resource';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { today } from '@app/services/today';

/** How far the selected vehicle has driven on each of the past few days. */
@Component({
  selector: 'app-odometer-history',
  imports: [DistancePipe, ResourceStatusComponent, PageComponent],
  template: `
    <app-page width="form" heading="Odometer of {{ selectedVehicle.displayName() }}">
      <app-resource-status
        fills
        [resource]="details"
        emptyMessage="Nothing recorded"
        prompt="Choose a vehicle in the grid first."
      >
        <dl class="panel">
          @for (day of details.value(); track day.date) {
            <div>
              <dt>{{ day.date }}</dt>
              <dd>{{ day.odometer | distance }}</dd>
            </div>
          }
        </dl>
      </app-resource-status>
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
  protected readonly selectedVehicle = inject(SelectedVehicle);

  private readonly odometerDetails = serverResource(() => {
    // Reading this signal reloads the list at midnight.
    today();
    const vin = this.selectedVehicle.vin();
    if (!vin) return undefined;
    const request = get('/device/new/odometerdetails', { vin });
    return this.server.loadRecordWithList<OdometerDetails>(request, 'odometer');
  }, undefined);
  /** Distance per day, newest day first. */
  protected readonly details = mapResource(this.odometerDetails, details => details?.odometer ?? []);
}
