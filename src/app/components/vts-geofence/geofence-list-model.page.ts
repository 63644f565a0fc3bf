import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { ServerResource } from '@app/services/server-resource';
import { LiveFleet } from '@app/services/live/live-fleet';
import type { ZoneSummary, ZoneRecord } from './zone';
import { Zones } from './zones';

/** Popup that lists the vehicles associated with a zone, and lets the user remove them from it. */
@Component({
  selector: 'app-geofence-list-model',
  imports: [IonButton, PopupComponent, ScrollEndComponent],
  template: `
    <app-popup size="small" [heading]="geozoneObject()[0].Zone">
      <ul>
        @for (record of records().slice(0, shownCount()); track record.Vin) {
          <li>
            {{ getPlateNo(record) }}
            <ion-button class="destructive" size="small" fill="outline" (click)="disassociateGeozone(record)">
              Remove
            </ion-button>
          </li>
        } @empty {
          <li>No vehicles associated</li>
        }
      </ul>
      <app-scroll-end [(count)]="shownCount" [total]="records().length" />
    </app-popup>
  `,
  styles: `
    li {
      display: flex;
      align-items: center;
      justify-content: space-between;
      min-height: 44px;
      border-bottom: 1px solid var(--line);
      overflow-wrap: anywhere;
    }
  `,
})
export class GeofenceListModelPage {
  private readonly fleet = inject(LiveFleet);
  private readonly zones = inject(Zones);

  /** The zone's records from when the popup was opened, one per vehicle. */
  readonly geozoneObject = input.required<ZoneRecord[]>();

  /**
   * The list of zones that the popup was opened from. It reloads if the server refuses a change or gives no clear
   * answer, and `records` updates with it.
   */
  readonly zoneList = input.required<ServerResource<readonly ZoneSummary[]>>();

  /** Records of the vehicles that are still associated with the zone. */
  protected readonly records = linkedSignal(() => {
    const zoneId = this.geozoneObject()[0].Status;
    const currentZone = this.zoneList()
      .value()
      .find(({ record }) => record.Status === zoneId);
    return currentZone?.vehicles ?? [];
  });
  /** How many vehicles to render. Grows as the user scrolls. */
  protected readonly shownCount = signal(60);

  protected getPlateNo({ Vin }: ZoneRecord) {
    return this.fleet.getRecord(Vin ?? '')?.plateNo || Vin;
  }

  protected async disassociateGeozone(record: ZoneRecord) {
    const isRemoved = await this.zones.removeVehicle(record);
    if (isRemoved) this.records.update(records => records.filter(({ Vin }) => Vin !== record.Vin));
  }
}
