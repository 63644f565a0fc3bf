import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { Questions } from '@app/blocks/questions';
import { AjaxService } from '@app/services/server/ajax.service';
import { environment } from '@env/environment';
import { Trip } from './trip';

/** One trip, which can be ended or deleted. */
@Component({
  selector: 'app-trip-card',
  imports: [IonButton],
  template: `
    <dl>
      <div>
        <dt>Start</dt>
        <dd>{{ tripSummary().tripStartTime }}</dd>
      </div>
      <div>
        <dt>End</dt>
        <dd>{{ tripSummary().tripEndTime ?? '–' }}</dd>
      </div>
      <div>
        <dt>Running</dt>
        <dd>{{ tripSummary().running ?? '–' }}</dd>
      </div>
      <div>
        <dt>Idle</dt>
        <dd>{{ tripSummary().Idle ?? '–' }}</dd>
      </div>
      <div>
        <dt>Distance</dt>
        <dd>{{ tripSummary().odometer === null ? '–' : tripSummary().odometer + ' km' }}</dd>
      </div>
    </dl>
    <div class="actions">
      @if (tripSummary().status === 'active') {
        <ion-button size="small" fill="outline" (click)="submit('edit')">End trip</ion-button>
      }
      <ion-button size="small" fill="clear" color="danger" (click)="submit('delete')">Delete</ion-button>
    </div>
  `,
  styleUrl: './trip-card.component.css',
})
export class TripCardComponent {
  private readonly ajax = inject(AjaxService);
  private readonly answers = inject(Answers);
  private readonly questions = inject(Questions);

  readonly tripSummary = input.required<Trip>();
  /** The trip has changed on the server. */
  readonly getDatas = output<'data'>();

  protected async submit(action: 'edit' | 'delete') {
    const message = `want ${action === 'edit' ? 'Inactive the trip' : 'Delete the trip'}`;
    if (!(await this.questions.ask({ header: 'Are you sure?', message }))) return;
    const isDone = action === 'edit' ? await this.end(this.tripSummary()) : await this.delete(this.tripSummary());
    if (isDone) this.getDatas.emit('data');
  }

  private end({ vin, tripStartTime, Idle, running, status, odometer, id }: Trip) {
    const ended = {
      vin,
      tripStarttime: tripStartTime,
      tripEndtime: endText(new Date()),
      idle: Idle,
      running,
      status,
      odometer,
      id,
    };
    return this.answers.tell(
      this.ajax.ajaxPostWithBody(`${environment.serverUrl.web}/report/update/tripsummary`, ended),
      {
        accepted: { 'Updated Successfully': 'Trip Inactived successfully..!' },
        refused: 'Contact support team',
        silence: 'Contact support team',
        by: 'toast',
      },
    );
  }

  private delete({ id }: Trip) {
    const url = `${environment.serverUrl.web}/report/delete/tripsummary?id=${encodeURIComponent(id)}`;
    return this.answers.tell(this.ajax.ajaxDeleteWithString(url), {
      accepted: { 'Deleted Successfully': 'Trip has deleted successfully..!' },
      refused: 'Contact support team',
      by: 'toast',
    });
  }
}

/** Without leading zeros, as the server keeps the ends of trips. */
export const endText = (now: Date) =>
  `${now.getDate()}/${now.getMonth() + 1}/${now.getFullYear()} ${now.getHours()}:${now.getMinutes()}:${now.getSeconds()}`;
