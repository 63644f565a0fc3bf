import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { ServerResource } from '@app/services/server-resource';
import { LiveFleet } from '@app/services/live/live-fleet';
import type { ZoneSummary, ZoneRecord } from './zone';
import { Zones } from './zones';

/** Popup with the vehicles of a zone, where the user can remove them from the zone. */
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

  /** The zone's records when the popup was opened, one for each vehicle. */
  readonly geozoneObject = input.required<ZoneRecord[]>();

  /** List that contains the zone. It is reloaded if the server refuses a change. */
  readonly zoneList = input.required<ServerResource<readonly ZoneSummary[]>>();

  /** Records of the vehicles that are still associated with the zone. */
  protected readonly records = linkedSignal(() => {
    const zoneId = this.geozoneObject()[0].Status;
    const currentZone = this.zoneList()
      .value()
      .find(({ record }) => record.Status === zoneId);
    return currentZone?.vehicles ?? [];
  });
  /** Number of vehicles shown so far. */
  protected readonly shownCount = signal(60);

  protected getPlateNo({ Vin }: ZoneRecord) {
    return this.fleet.getRecord(Vin ?? '')?.plateNo || Vin;
  }

  protected async disassociateGeozone(record: ZoneRecord) {
    const isRemoved = await this.zones.removeVehicle(record);
    if (isRemoved) this.records.update(records => records.filter(({ Vin }) => Vin !== record.Vin));
  }
}
