import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { MapComponent, type OpenMap } from '@app/blocks/map/map.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { CommonService } from '@app/services/common.service';
import { currentPosition, type Position } from '@app/services/phone/position';
import { getLiveTrackIcon } from '@app/services/live/vehicle-outlines';

/** The phone's own position on the map. */
@Component({
  selector: 'app-poc-geolocation',
  imports: [IonButton, IonSpinner, MapComponent, PageComponent],
  template: `
    <app-page heading="My position" [fills]="true">
      <ion-button bar size="small" [disabled]="isLocating()" (click)="currentLocation()">Locate again</ion-button>
      @if (position(); as position) {
        <p>{{ currentLatlng() }}</p>
        <app-map [start]="position" (ready)="draw($event, position)" />
      } @else if (isLocating()) {
        <ion-spinner aria-label="Looking for your position" />
      } @else {
        <p role="alert">Your position could not be found. {{ currentLatlng() }}</p>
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
  private readonly common = inject(CommonService);

  /** The position as text, or why there is none. */
  protected readonly currentLatlng = signal('');
  protected readonly position = signal<Position | undefined>(undefined);
  protected readonly isLocating = signal(false);

  constructor() {
    void this.currentLocation();
  }

  protected async currentLocation() {
    this.position.set(undefined);
    this.isLocating.set(true);
    try {
      const position = await currentPosition();
      this.currentLatlng.set(`${position.lat},${position.lng}`);
      this.position.set(position);
    } catch (error) {
      this.currentLatlng.set((error as Error).message);
    }
    this.isLocating.set(false);
  }

  protected draw({ maps, map }: OpenMap, position: Position) {
    const icon = getLiveTrackIcon(this.common.color['Running'], this.common.getModel('BIKE'));
    maps.addMarker(map, position, 'livetrack', icon);
  }
}
