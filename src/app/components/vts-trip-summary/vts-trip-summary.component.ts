import { Component, inject, signal } from '@angular/core';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { NodataImageComponent } from '@app/components/nodata-image/nodata-image.component';
import { TripCardComponent } from '@app/components/trip-card/trip-card.component';
import { Trip } from '@app/components/trip-card/trip';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { latest } from '@app/services/latest';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';

/** The trips of the chosen vehicle that are over, or those that still go on. */
@Component({
  selector: 'app-vts-trip-summary',
  imports: [AnswerComponent, ModeSwitchComponent, NodataImageComponent, TripCardComponent],
  template: `
    <app-mode-switch label="Trips" [modes]="['Ended', 'Active']" [(mode)]="tripType" />
    @for (trip of trips.value(); track trip.id) {
      <app-trip-card [trip]="trip" (changed)="trips.reload()" />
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
  private readonly chosen = inject(ChosenVehicle);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  protected readonly tripType = signal<'Ended' | 'Active'>('Ended');

  protected readonly trips = latest<Trip[]>(() => {
    const vin = this.chosen.vin();
    if (!vin) return undefined;
    const [companyId, userId] = [this.session.text('corpId'), this.session.text('userName')];
    const request =
      this.tripType() === 'Active'
        ? get('/report/get/tripStart', { vin, companyId, branchId: companyId, userId })
        : get('/report/get/tripEnd', { vin });
    return this.server.list<Trip>(request, '');
  }, []);
}
