import { Component, inject, signal } from '@angular/core';
import { map } from 'rxjs';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { NodataImageComponent } from '@app/components/nodata-image/nodata-image.component';
import { TripCardComponent } from '@app/components/trip-card/trip-card.component';
import { Trip } from '@app/components/trip-card/trip';
import { AjaxService } from '@app/services/server/ajax.service';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { latest } from '@app/services/latest';
import { parseJson, Session } from '@app/services/session/session';
import { environment } from '@env/environment';

/** The trips of the chosen vehicle that are over, or those that still go on. */
@Component({
  selector: 'app-vts-trip-summary',
  imports: [AnswerComponent, ModeSwitchComponent, NodataImageComponent, TripCardComponent],
  template: `
    <app-mode-switch label="Trips" [modes]="['Ended', 'Active']" [(mode)]="tripType" />
    @for (trip of trips.value(); track trip.id) {
      <app-trip-card [tripSummary]="trip" (getDatas)="trips.reload()" />
    } @empty {
      <app-answer [of]="trips">
        <app-nodata-image />
        <p>No trips</p>
      </app-answer>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: var(--panel-padding, 0);
    }

    app-mode-switch {
      width: fit-content;
    }

    app-trip-card {
      margin-top: 8px;
    }

    app-answer {
      display: block;
      margin-top: 48px;
      color: var(--ink-soft);
      text-align: center;
    }
  `,
})
export class VtsTripSummaryComponent {
  private readonly ajax = inject(AjaxService);
  private readonly session = inject(Session);
  private readonly chosen = inject(ChosenVehicle);

  protected readonly tripType = signal<'Ended' | 'Active'>('Ended');

  protected readonly trips = latest<Trip[]>(() => {
    if (!this.chosen.vin()) return undefined;
    const [vin, company, user] = [this.chosen.vin(), this.session.text('corpId'), this.session.text('userName')].map(
      text => encodeURIComponent(text ?? ''),
    );
    const query =
      this.tripType() === 'Active'
        ? `tripStart?vin=${vin}&companyId=${company}&branchId=${company}&userId=${user}`
        : `tripEnd?vin=${vin}`;
    return this.ajax
      .ajaxGetWithBody(`${environment.serverUrl.web}/report/get/${query}`)
      .pipe(map(text => (typeof text === 'string' ? (parseJson<Trip[]>(text) ?? []) : text && [])));
  }, []);
}
