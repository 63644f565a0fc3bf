import { Component, inject, input, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { map } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions } from '@app/blocks/server-actions';
import { serverResource } from '@app/services/server-resource';
import { hasValue } from '@app/services/missing-values';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { getColor } from './urgency';

/** Shown instead of the hours if no maintenance is scheduled. */
const notScheduled = '--';

interface MaintenanceSchedule {
  timeToNextMaintenance?: string | number | null;
}

const hoursToFirstMaintenance = '3000';

/**
 * Shows how many hours are left until the selected vehicle's next preventive maintenance. If none is scheduled, shows a
 * button to schedule the first one.
 */
@Component({
  selector: 'app-schedule-maintenance',
  imports: [ResourceStatusComponent, IonButton],
  template: `
    <h2>
      Next maintenance
      @if (maintenance.value(); as hours) {
        <span><i [style.background]="getColor(hours)"></i>{{ hours === notScheduled ? hours : hours + ' h' }}</span>
      }
    </h2>
    <app-resource-status [resource]="maintenance" />
    @if (maintenance.value() === notScheduled) {
      <ion-button class="tool" fill="outline" (click)="addData()">Schedule maintenance</ion-button>
    }
  `,
  styles: `
    h2 {
      display: flex;
      justify-content: space-between;
      font-size: 14px;
      line-height: 20px;
    }

    span {
      font-weight: 400;
      font-variant-numeric: tabular-nums;
    }

    i {
      display: inline-block;
      width: 8px;
      height: 8px;
      margin-right: 6px;
      border-radius: 50%;
    }

    ion-button {
      margin-top: 8px;
    }
  `,
})
export class ScheduleMaintenanceComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly server = inject(Server);

  /** Reloads the maintenance hours whenever it changes. The value itself isn't used. */
  readonly scheduleMaintenance = input<unknown>();

  protected readonly notScheduled = notScheduled;
  protected readonly getColor = getColor;

  /** Hours until the next maintenance, or `notScheduled`. */
  protected readonly maintenance = serverResource(() => {
    this.scheduleMaintenance();
    const vin = untracked(this.selectedVehicle.vin);
    if (!vin) return undefined;
    const request = get('/site/get/Schedulemaintenance', { vin });
    return this.server
      .loadList<MaintenanceSchedule>(request)
      .pipe(map(schedules => schedules && formatHoursLeft(schedules.at(0))));
  }, undefined);

  protected addData() {
    return this.scheduleFirstMaintenance();
  }

  private async scheduleFirstMaintenance() {
    const schedule = {
      vin: this.selectedVehicle.vin(),
      maintenanceType: 'PreventiveMaintenance',
      timeToNextMaintenance: hoursToFirstMaintenance,
      lastMaintenanceHours: '0',
      lastUpdDt: '',
    };
    await this.serverActions.submit(post('/site/add/Schedulemaintenance', schedule), {
      successResponse: { 'Added Successfully': 'Maintenance added successfully.' },
      refusalMessages: 'Try again later.',
      noResponseHint: 'Please check “Next maintenance” to see whether it was saved.',
      showMessageAs: 'toast',
    });
    // Reload even if the request failed. The server may have saved the schedule even though we never got its response.
    this.maintenance.reload();
  }
}

function formatHoursLeft(schedule?: MaintenanceSchedule) {
  const hours = schedule?.timeToNextMaintenance;
  return hasValue(hours) ? String(hours) : notScheduled;
}
