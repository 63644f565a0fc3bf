import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { RestoreFocus } from '@app/blocks/resource-status/restore-focus';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { TripCardComponent } from '@app/components/trip-card/trip-card.component';
import { Trip } from '@app/components/trip-card/trip';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { followListUpdates } from '@app/blocks/server-actions';
import { serverResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { TripStarter } from './trip-starter';

/** Lists the selected vehicle's trips, either the ended or the active ones. */
@Component({
  selector: 'app-vts-trip-summary',
  imports: [ResourceStatusComponent, RestoreFocus, IonButton, IonIcon, ModeSwitchComponent, TripCardComponent],
  template: `
    <header>
      <app-mode-switch label="Trips" [modes]="['Ended', 'Active']" [(mode)]="tripType" />
      <ion-button class="tool" fill="outline" (click)="startTrip()">
        <ion-icon name="add-outline" aria-hidden="true" /> New trip
      </ion-button>
    </header>
    <app-resource-status
      fills
      [resource]="trips"
      [appRestoreFocus]="trips"
      emptyMessage="No trips"
      prompt="Choose a vehicle in the grid first."
    >
      @for (trip of trips.value(); track trip.id) {
        <app-trip-card [trip]="trip" [trips]="trips" [isActive]="tripType() === 'Active'" />
      }
    </app-resource-status>
  `,
  styles: `
    :host {
      display: block;
      padding: var(--panel-padding, 0);
    }

    header {
      display: flex;
      gap: 8px;
    }

    app-trip-card {
      margin-top: 8px;
    }
  `,
})
export class VtsTripSummaryComponent {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  private readonly tripStarter = inject(TripStarter);

  protected readonly tripType = signal<'Ended' | 'Active'>('Ended');

  protected readonly trips = serverResource<Trip[]>(() => {
    const vin = this.selectedVehicle.vin();
    if (!vin) return undefined;
    const { companyId, userId } = this.session.user();
    const request =
      this.tripType() === 'Active'
        ? get('/report/get/tripStart', { vin, companyId, branchId: companyId, userId })
        : get('/report/get/tripEnd', { vin });
    const emptyListText = '';
    return this.server.loadList<Trip>(request, emptyListText);
  }, []);

  constructor() {
    followListUpdates(this.trips);
  }

  protected async startTrip() {
    const vin = this.selectedVehicle.vin();
    if (!vin || !(await this.tripStarter.startTrip(vin))) return;
    // Show the new trip, which is in the "Active" list.
    if (this.tripType() === 'Active') this.trips.reload();
    else this.tripType.set('Active');
  }
}
