import { Component, inject, input, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { map } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions } from '@app/blocks/server-actions';
import { serverResource } from '@app/services/server-resource';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { getColor } from './urgency';

const none = '--';

/** Hours until the selected vehicle's next preventive maintenance, or a button to schedule the first one. */
@Component({
  selector: 'app-schedule-maintenance',
  imports: [ResourceStatusComponent, IonButton],
  template: `
    <h2>
      Next maintenance
      @if (maintenance.value(); as left) {
        <span><i [style.background]="getColor(left)"></i>{{ left === none ? none : left + ' h' }}</span>
      }
    </h2>
    <app-resource-status [resource]="maintenance" />
    @if (maintenance.value() === none) {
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

  /** Any change of this value reloads the maintenance. The value itself is not used. */
  readonly scheduleMaintenance = input<unknown>();

  protected readonly none = none;
  protected readonly getColor = getColor;

  protected readonly maintenance = serverResource(() => {
    this.scheduleMaintenance();
    const vin = untracked(this.selectedVehicle.vin);
    return vin
      ? this.server
          .loadList<{ timeToNextMaintenance?: string | number | null }>(get('/site/get/Schedulemaintenance', { vin }))
          .pipe(map(schedules => schedules && (String(schedules[0]?.timeToNextMaintenance ?? '') || none)))
      : undefined;
  }, undefined);

  protected async addData() {
    const schedule = {
      vin: this.selectedVehicle.vin(),
      maintenanceType: 'PreventiveMaintenance',
      timeToNextMaintenance: '3000',
      lastMaintenanceHours: '0',
      lastUpdDt: '',
    };
    await this.serverActions.submit(post('/site/add/Schedulemaintenance', schedule), {
      successResponse: { 'Added Successfully': 'Maintenance added successfully.' },
      refusalMessages: 'Try again later.',
      howToCheck: 'Please check “Next maintenance” to see whether it was saved.',
      showMessageAs: 'toast',
    });
    // Reload after a failure too: the server may have saved the schedule although its response was lost.
    this.maintenance.reload();
  }
}
