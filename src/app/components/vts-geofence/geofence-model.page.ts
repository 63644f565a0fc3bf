import { Component, computed, effect, inject, input, linkedSignal, signal } from '@angular/core';
import { validate } from '@angular/forms/signals';
import { toNumberText } from '@app/blocks/form/numbers';
import { MapComponent } from '@app/blocks/map/map.component';
import { Questions } from '@app/blocks/questions';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { MapSearchComponent } from '@app/components/map-search/map-search.component';
import { drawingLayer, markerLayer } from '@app/services/maps/map-layers';
import { Dialogs } from '@app/services/dialogs';
import type { LiveRecord } from '@app/services/live/live-record';
import type { BoundMap } from '@app/services/maps/bound-map';
import { toProjectedRadius, parseBounds, formatZone } from '@app/services/maps/geometry';
import type { Position } from '@app/services/phone/position';
import { getZoneType, ZoneType, zoneTypes, ZoneRecord } from './zone';
import { Zones } from './zones';

const defaultCentre = { lat: 11.127123, lng: 78.656891 };
/** In metres. */
const defaultRadius = 500;

/** The map treats this ID specially: it doesn't centre on new markers that have it. */
const markerId = 'addGeoZone';

const unmovedZoneQuestion = {
  header: 'Save the zone in its current place?',
  message: 'Searching moved the map, but not the zone. To move the zone, tap the map or press Enter.',
  okLabel: 'Save',
};

/** Popup for adding or editing a zone, with a form and a map. */
@Component({
  selector: 'app-geofence-model',
  imports: [MapComponent, MapSearchComponent, recordParts],
  template: `
    @let entries = zone.entries;
    <app-record-form popup size="large" noun="zone" [subject]="editedZone()?.Zone" [record]="zone">
      <div class="fields">
        <app-input label="Name" [formField]="entries.zoneName" />
        <app-field label="Type">
          <select [formField]="entries.selectValue">
            @for (zoneType of typeSelector; track zoneType) {
              <option [value]="zoneType">{{ zoneType }}</option>
            }
          </select>
        </app-field>
        <app-input label="Radius in metres" inputmode="numeric" [formField]="entries.range" />
      </div>
      <app-map-search
        below
        (positionTyped)="moveZone($event)"
        (placeFound)="showSearchResult($event)"
        (cleared)="centre.set(undefined)"
      />
      <app-map below tilesOnly [pickable]="!editedZone()" (ready)="initMap($event)" (pick)="centre.set($event)" />
    </app-record-form>
  `,
  styles: `
    .fields {
      display: grid;
      grid-template-columns: 2fr 1fr 1fr;
      gap: 16px;
    }

    app-map {
      flex: none;
      height: min(50vh, 440px);
    }

    @media (max-width: 767px) {
      .fields {
        grid-template-columns: 1fr 1fr;
        gap: 8px;
      }

      app-input:first-child {
        grid-column: 1 / 3;
      }
    }
  `,
})
export class GeofenceModelPage {
  private readonly dialogs = inject(Dialogs);
  private readonly questions = inject(Questions);
  private readonly zones = inject(Zones);

  readonly mode = input<'add' | 'edit'>('add');
  /**
   * VIN of the vehicle that was selected when the form was opened. New zones aren't associated with it automatically.
   */
  readonly vin = input<string>();
  /** The zone to edit. When adding a zone, this is the selected vehicle instead. */
  readonly vinData = input<ZoneRecord | LiveRecord>();

  protected readonly editedZone = computed(() =>
    this.mode() === 'edit' ? (this.vinData() as ZoneRecord | undefined) : undefined,
  );
  protected readonly typeSelector = zoneTypes;

  /** Centre and radius, calculated from the edited zone's stored bounds. */
  private readonly storedBounds = computed(() => {
    const zone = this.editedZone();
    return zone && parseBounds(zone.Latlng);
  });
  protected readonly centre = linkedSignal<Position | undefined>(() =>
    this.editedZone() ? this.storedBounds()?.centre : defaultCentre,
  );
  /** Where a search has moved the map without moving the zone. Cleared once the user places the zone. */
  private readonly searchResult = linkedSignal<unknown, Position | undefined>({
    source: this.centre,
    computation: () => undefined,
  });
  protected readonly zone = recordForm({
    editedRecord: this.editedZone,
    defaults: () => ({ zoneName: '', selectValue: 'Preferred' as ZoneType, range: String(defaultRadius) }),
    fromRecord: zone => ({
      zoneName: zone.Zone,
      selectValue: getZoneType(zone),
      range: String(this.storedBounds()?.radius ?? defaultRadius),
    }),
    numberFields: ['range'],
    rules: ({ range }) =>
      validate(range, ({ value }) =>
        Number(toNumberText(value())) < 1 ? { kind: 'range', message: 'Please enter 1 or more' } : undefined,
      ),
    validate: ({ zoneName }) => {
      // This alert is just an extra hint. The name is a required field, so the form can't be submitted without it
      // anyway.
      if (!zoneName) void this.dialogs.presentAlert('Empty', 'Enter your zone name');
      return undefined;
    },
    beforeSaving: ({ range }) => this.confirmPlace(range),
    save: ({ zoneName, selectValue, range }, editedZone) =>
      this.zones.save({ zoneName, zoneType: selectValue, latLng: this.buildLatLng(range)! }, editedZone),
    dedupeKey: formValue => [formValue, this.centre()],
  });

  protected readonly map = signal<BoundMap | undefined>(undefined);

  constructor() {
    effect(() => {
      const map = this.map();
      if (map) this.drawZone(map);
    });
  }

  protected initMap(map: BoundMap) {
    this.map.set(map);
    this.drawZone(map);
    map.fitBounds(drawingLayer);
    // The user may have searched before the map was ready.
    const searchResult = this.searchResult();
    if (searchResult) map.setCenter(searchResult);
  }

  protected moveZone(position: Position) {
    this.centre.set(position);
    this.map()?.setCenter(position);
  }

  protected showSearchResult(position: Position) {
    this.searchResult.set(position);
    this.map()?.setCenter(position);
  }

  /**
   * Makes sure that the zone has a location, and asks for confirmation if it may be the wrong one. Returns whether to
   * go ahead and save the zone.
   */
  private async confirmPlace(range: string) {
    if (!this.buildLatLng(range)) {
      void this.dialogs.presentAlert('Empty', 'Choose a place for your zone');
      return false;
    }
    // Searching for a place only moves the map, but users may expect a new zone to move with it.
    const hasOnlyMapMoved = !this.editedZone() && !!this.searchResult();
    return hasOnlyMapMoved ? this.questions.ask(unmovedZoneQuestion) : true;
  }

  /** Returns the zone's bounds in the server's format, or a nullish value if it has none. */
  private buildLatLng(range: string) {
    const centre = this.centre();
    const radius = Math.round(Number(range));
    const editedZone = this.editedZone();
    const storedBounds = this.storedBounds();
    const storedRadius = storedBounds?.radius ?? defaultRadius;
    const isUnchanged = centre === storedBounds?.centre && radius === storedRadius;
    // Send unchanged bounds back exactly as they are stored, because they may describe a polygon.
    if (editedZone && isUnchanged) return editedZone.Latlng;
    return centre && formatZone(centre, radius);
  }

  private drawZone(map: BoundMap) {
    const centre = this.centre();
    const { range, selectValue: zoneType } = this.zone.entries().value();
    const radius = Number(toNumberText(range));
    map.clearLayers([markerLayer, drawingLayer]);
    const isRadiusValid = radius > 0;
    if (!centre || !isRadiusValid) return;
    map.addMarker(centre, markerId, 'assets/vtstrackhisIcon/Idle.svg');
    map.createCircle(centre, toProjectedRadius(centre.lat, radius), zoneType);
  }
}
