import { Component, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { MapComponent } from '@app/blocks/map/map.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { getCurrentPosition, type Position } from '@app/services/phone/position';
import { getLiveTrackIcon, getVehicleOutline, statusColor } from '@app/services/live/vehicle-outlines';
import type { BoundMap } from '@app/services/maps/bound-map';

/** Shows the phone's position on a map. */
@Component({
  selector: 'app-poc-geolocation',
  imports: [IonButton, IonSpinner, MapComponent, PageComponent],
  template: `
    <app-page heading="My position" fills>
      <ion-button bar size="small" [disabled]="isLocating()" (click)="locate()">Locate again</ion-button>
      @if (position(); as position) {
        <p>{{ position.lat }},{{ position.lng }}</p>
        <app-map [start]="position" (ready)="addMarker($event, position)" />
      } @else if (isLocating()) {
        <ion-spinner aria-label="Looking for your position" />
      } @else {
        <p role="alert">Your position could not be found. {{ errorMessage() }}</p>
      }
    </app-page>
  `,
  styles: `
    p {
      padding: 8px 16px;
    }
    ion-spinner {
      margin: auto;
    }
  `,
})
export class PocGeolocationPage {
  protected readonly errorMessage = signal('');
  protected readonly position = signal<Position | undefined>(undefined);
  protected readonly isLocating = signal(false);

  constructor() {
    void this.locate();
  }

  protected async locate() {
    this.position.set(undefined);
    this.isLocating.set(true);
    try {
      this.position.set(await getCurrentPosition());
    } catch (error) {
      this.errorMessage.set((error as Error).message);
    }
    this.isLocating.set(false);
  }

  protected addMarker(map: BoundMap, position: Position) {
    const greenBike = getLiveTrackIcon(statusColor['Running'], getVehicleOutline('BIKE'));
    map.addMarker(position, 'livetrack', greenBike);
  }
}
