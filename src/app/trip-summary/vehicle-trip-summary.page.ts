import { Location } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { map } from 'rxjs';
import { PageComponent } from '@app/blocks/page/page.component';
import { NodataImageComponent } from '@app/components/nodata-image/nodata-image.component';
import { TripCardComponent } from '@app/components/trip-card/trip-card.component';
import { Trip } from '@app/components/trip-card/trip';
import { AjaxService } from '@app/services/ajax.service';
import { ChosenVehicle } from '@app/services/chosen-vehicle';
import { latest } from '@app/services/latest';
import { parseJson, Session } from '@app/services/session';
import { environment } from '@env/environment';

/** The trips of the chosen vehicle that are over, or those that still go on. */
@Component({
  selector: 'app-vehicle-trip-summary',
  imports: [IonButton, NodataImageComponent, PageComponent, TripCardComponent],
  template: `
    <app-page [heading]="chosen.record()?.plateNo ?? 'Trips'" back (left)="location.back()">
      @for (type of types; track type.name) {
        <ion-button
          bar
          size="small"
          [fill]="type.name === tripType() ? 'solid' : 'clear'"
          (click)="tripType.set(type.name)"
        >
          {{ type.label }}
        </ion-button>
      }
      <div>
        @for (trip of trips.value(); track trip.id) {
          <app-trip-card [tripSummary]="trip" (getDatas)="trips.reload()" />
        } @empty {
          <app-nodata-image />
        }
      </div>
    </app-page>
  `,
  styles: `
    div {
      display: grid;
      gap: 8px;
    }
  `,
})
export class VehicleTripSummaryPage {
  private readonly ajax = inject(AjaxService);
  private readonly session = inject(Session);
  protected readonly chosen = inject(ChosenVehicle);
  protected readonly location = inject(Location);

  protected readonly types = [
    { name: 'inactive', label: 'Ended' },
    { name: 'active', label: 'Active' },
  ] as const;
  protected readonly tripType = signal<'active' | 'inactive'>('inactive');

  protected readonly trips = latest<Trip[]>(() => {
    const [vin, company, user] = [this.chosen.vin(), this.session.text('corpId'), this.session.text('userName')].map(
      text => encodeURIComponent(text ?? ''),
    );
    const query =
      this.tripType() === 'active'
        ? `tripStart?vin=${vin}&companyId=${company}&branchId=${company}&userId=${user}`
        : `tripEnd?vin=${vin}`;
    return this.ajax
      .ajaxGetWithBody(`${environment.serverUrl.web}/report/get/${query}`)
      .pipe(map(text => (typeof text === 'string' ? (parseJson<Trip[]>(text) ?? []) : text && [])));
  }, []);
}
