import { Component, computed, effect, inject, input, linkedSignal, signal } from '@angular/core';
import { form, FormField, FormRoot, min, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { FieldComponent } from '@app/blocks/form/field.component';
import { MapComponent } from '@app/blocks/map/map.component';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { MapSearchComponent } from '@app/components/map-search/map-search.component';
import { Dialogs } from '@app/services/dialogs';
import type { LiveRecord } from '@app/services/live/live-record';
import type { BoundMap } from '@app/services/maps/bound-map';
import { projectedRadius, readBounds, zoneAround } from '@app/services/maps/geometry';
import type { Position } from '@app/services/phone/position';
import { kindOf, ZoneKind, zoneKinds, ZoneRecord } from './zone';
import { Zones } from './zones';

const usualCentre = { lat: 11.127123, lng: 78.656891 };
const missingName = 'Enter your zone name';

/** Places a new zone on the map, or changes one. */
@Component({
  selector: 'app-geofence-model',
  imports: [FieldComponent, FormField, FormRoot, IonButton, MapComponent, MapSearchComponent, PopupComponent],
  template: `
    <app-popup size="large" [heading]="former() ? 'Change zone' : 'New zone'">
      <form id="zone" [formRoot]="zone">
        <app-field label="Name"><input [formField]="zone.zoneName" /></app-field>
        <app-field label="Kind">
          <select [formField]="zone.selectValue">
            @for (kind of typeSelector; track kind) {
              <option>{{ kind }}</option>
            }
          </select>
        </app-field>
        <app-field label="Radius in metres"><input type="number" [formField]="zone.range" /></app-field>
      </form>
      <app-map-search (typed)="place($event)" (found)="map()?.setCenter($event)" (emptied)="centre.set(undefined)" />
      <app-map tilesOnly (ready)="begin($event)" (pick)="former() || centre.set($event)" />
      <ion-button foot type="submit" form="zone" [disabled]="zone().submitting()">Save</ion-button>
    </app-popup>
  `,
  styles: `
    form {
      grid-template-columns: 2fr 1fr 1fr;
    }

    app-map {
      flex: none;
      height: min(50vh, 440px);
    }

    @media (max-width: 767px) {
      form {
        grid-template-columns: 1fr 1fr;
        gap: 8px;
      }

      app-field:first-child {
        grid-column: 1 / 3;
      }
    }
  `,
})
export class GeofenceModelPage {
  private readonly dialogs = inject(Dialogs);
  private readonly popup = inject(Popup);
  private readonly zones = inject(Zones);

  readonly mode = input<'add' | 'edit'>('add');
  /** The vehicle that the zone is made beside; it is not put into it. */
  readonly vin = input<string>();
  /** The zone to edit. */
  readonly vinData = input<ZoneRecord | LiveRecord>();

  protected readonly former = computed(() =>
    this.mode() === 'edit' ? (this.vinData() as ZoneRecord | undefined) : undefined,
  );
  protected readonly typeSelector = zoneKinds;

  /** As the text on the server says, so that a zone saved unchanged stays what it was. */
  private readonly stored = computed(() => {
    const former = this.former();
    return former && readBounds(former.Latlng);
  });
  protected readonly centre = linkedSignal<Position | undefined>(() =>
    this.former() ? this.stored()?.centre : usualCentre,
  );
  private readonly draft = linkedSignal(() => {
    const [former, stored] = [this.former(), this.stored()];
    return {
      zoneName: former?.Zone ?? '',
      selectValue: former ? kindOf(former) : ('Preferred' as ZoneKind),
      range: stored?.radius ?? 500,
    };
  });
  protected readonly zone = form(
    this.draft,
    draft => {
      required(draft.zoneName, { message: missingName });
      required(draft.selectValue);
      required(draft.range);
      min(draft.range, 1);
    },
    { submission: { action: () => this.save(), onInvalid: () => this.refuse() } },
  );

  protected readonly map = signal<BoundMap | undefined>(undefined);

  constructor() {
    effect(() => {
      const map = this.map();
      if (map) this.draw(map);
    });
  }

  protected begin(map: BoundMap) {
    this.map.set(map);
    this.draw(map);
    map.fitBounds(2);
  }

  protected place(position: Position) {
    this.centre.set(position);
    this.map()?.setCenter(position);
  }

  private draw(map: BoundMap) {
    const [centre, { range, selectValue }] = [this.centre(), this.draft()];
    map.clearLayers([1, 2]);
    if (!centre || !(range > 0)) return;
    map.addMarker(centre, 'addGeoZone', 'assets/vtstrackhisIcon/Idle.svg');
    map.createCircle(centre, projectedRadius(centre.lat, range), selectValue);
  }

  private refuse() {
    if (!this.draft().zoneName) void this.dialogs.presentAlert('Empty', missingName);
  }

  private async save() {
    const [centre, { zoneName, selectValue, range }] = [this.centre(), this.draft()];
    if (!centre) return this.dialogs.presentAlert('Empty', 'Choose a place for your zone');
    const latLng = zoneAround(centre, Math.round(range));
    await this.zones.save({ zoneName, selectValue, latLng }, this.former());
    await this.popup.close();
  }
}
