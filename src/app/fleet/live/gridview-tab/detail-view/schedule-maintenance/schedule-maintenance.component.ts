import { Component, inject, input, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { map } from 'rxjs';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { Answers } from '@app/blocks/answers';
import { latest } from '@app/services/latest';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { getColor } from './urgency';

const none = '--';

/** What is left until the next preventive maintenance of the chosen vehicle, or a way to begin with it. */
@Component({
  selector: 'app-schedule-maintenance',
  imports: [AnswerComponent, IonButton],
  template: `
    <h2>
      Next maintenance
      @if (maintenance.value(); as left) {
        <span><i [style.background]="getColor(left)"></i>{{ left === none ? none : left + ' h' }}</span>
      }
    </h2>
    <app-answer [of]="maintenance" />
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
  private readonly answers = inject(Answers);
  private readonly chosen = inject(ChosenVehicle);
  private readonly server = inject(Server);

  /** Whatever it is, each change asks anew. */
  readonly scheduleMaintenance = input<unknown>();

  protected readonly none = none;
  protected readonly getColor = getColor;

  protected readonly maintenance = latest(() => {
    this.scheduleMaintenance();
    const vin = untracked(this.chosen.vin);
    return vin
      ? this.server
          .list<{ timeToNextMaintenance?: string | number | null }>(get('/site/get/Schedulemaintenance', { vin }))
          .pipe(map(schedules => schedules && (String(schedules[0]?.timeToNextMaintenance ?? '') || none)))
      : undefined;
  }, undefined);

  protected async addData() {
    const schedule = {
      vin: this.chosen.vin(),
      maintenanceType: 'PreventiveMaintenance',
      timeToNextMaintenance: '3000',
      lastMaintenanceHours: '0',
      lastUpdDt: '',
    };
    await this.answers.tell(post('/site/add/Schedulemaintenance', schedule), {
      accepted: { 'Added Successfully': 'Maintenance added successfully.' },
      refused: 'Try again later.',
      unsure: 'Please check “Next maintenance” to see whether it was saved.',
      by: 'toast',
    });
    // Without an answer it may be there all the same.
    this.maintenance.reload();
  }
}
