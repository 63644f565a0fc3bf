import { Component, computed, effect, inject, input, linkedSignal, signal } from '@angular/core';
import { validate } from '@angular/forms/signals';
import { toNumberText } from '@app/blocks/form/numbers';
import { MapComponent } from '@app/blocks/map/map.component';
import { Questions } from '@app/blocks/questions';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { MapSearchComponent } from '@app/components/map-search/map-search.component';
import { Dialogs } from '@app/services/dialogs';
import type { LiveRecord } from '@app/services/live/live-record';
import type { BoundMap } from '@app/services/maps/bound-map';
import { projectedRadius, readBounds, zoneAround } from '@app/services/maps/geometry';
import type { Position } from '@app/services/phone/position';
import { getZoneKind, ZoneKind, zoneKinds, ZoneRecord } from './zone';
import { Zones } from './zones';

const usualCentre = { lat: 11.127123, lng: 78.656891 };
const usualRadius = 500;

const placeQuestion = {
  header: 'Save the zone in its current place?',
  message: 'Searching moved the map, but not the zone. To move the zone, tap the map or press Enter.',
  ok: 'Save',
};

/** Places a new zone on the map, or changes one. */
@Component({
  selector: 'app-geofence-model',
  imports: [MapComponent, MapSearchComponent, recordParts],
  template: `
    @let entries = zone.entries;
    <app-record-form popup size="large" noun="zone" [subject]="former()?.Zone" [record]="zone">
      <div class="fields">
        <app-input label="Name" [formField]="entries.zoneName" />
        <app-field label="Type">
          <select [formField]="entries.selectValue">
            @for (kind of typeSelector; track kind) {
              <option [value]="kind">{{ kind }}</option>
            }
          </select>
        </app-field>
        <app-input label="Radius in metres" inputmode="numeric" [formField]="entries.range" />
      </div>
      <app-map-search below (typed)="place($event)" (found)="show($event)" (emptied)="centre.set(undefined)" />
      <app-map below tilesOnly [pickable]="!former()" (ready)="begin($event)" (pick)="centre.set($event)" />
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
  /** The vehicle that the zone is made beside; it is not put into it. */
  readonly vin = input<string>();
  /** The zone to edit. */
  readonly vinData = input<ZoneRecord | LiveRecord>();

  protected readonly former = computed(() =>
    this.mode() === 'edit' ? (this.vinData() as ZoneRecord | undefined) : undefined,
  );
  protected readonly typeSelector = zoneKinds;

  private readonly stored = computed(() => {
    const former = this.former();
    return former && readBounds(former.Latlng);
  });
  protected readonly centre = linkedSignal<Position | undefined>(() =>
    this.former() ? this.stored()?.centre : usualCentre,
  );
  /** Where a search has led the user since the zone got its place. */
  private readonly found = linkedSignal<unknown, Position | undefined>({
    source: this.centre,
    computation: () => undefined,
  });
  protected readonly zone = recordForm({
    record: this.former,
    defaults: () => ({ zoneName: '', selectValue: 'Preferred' as ZoneKind, range: String(usualRadius) }),
    fromRecord: former => ({
      zoneName: former.Zone,
      selectValue: getZoneKind(former),
      range: String(this.stored()?.radius ?? usualRadius),
    }),
    numberFields: ['range'],
    rules: ({ range }) =>
      validate(range, ({ value }) =>
        Number(toNumberText(value())) < 1 ? { kind: 'range', message: 'Please enter 1 or more' } : undefined,
      ),
    validate: ({ zoneName }) => {
      if (!zoneName) void this.dialogs.presentAlert('Empty', 'Enter your zone name');
      return '';
    },
    beforeSaving: async ({ range }) => {
      if (!this.placeWith(range)) return void this.dialogs.presentAlert('Empty', 'Choose a place for your zone');
      return !!this.former() || !this.found() || this.questions.ask(placeQuestion);
    },
    save: ({ zoneName, selectValue, range }, former) =>
      this.zones.save({ zoneName, selectValue, latLng: this.placeWith(range)! }, former),
    dedupeKey: entries => [entries, this.centre()],
  });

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
    // A search may be quicker than the map.
    const found = this.found();
    if (found) map.setCenter(found);
  }

  protected place(position: Position) {
    this.centre.set(position);
    this.map()?.setCenter(position);
  }

  protected show(position: Position) {
    this.found.set(position);
    this.map()?.setCenter(position);
  }

  /** A zone that nobody has moved goes back as it came, also a polygon. */
  private placeWith(range: string) {
    const [centre, stored, radius] = [this.centre(), this.stored(), Math.round(Number(range))];
    if (this.former() && centre === stored?.centre && radius === (stored?.radius ?? usualRadius))
      return this.former()!.Latlng;
    return centre && zoneAround(centre, radius);
  }

  private draw(map: BoundMap) {
    const [centre, { range, selectValue }] = [this.centre(), this.zone.entries().value()];
    const radius = Number(toNumberText(range));
    map.clearLayers([1, 2]);
    if (!centre || !(radius > 0)) return;
    map.addMarker(centre, 'addGeoZone', 'assets/vtstrackhisIcon/Idle.svg');
    map.createCircle(centre, projectedRadius(centre.lat, radius), selectValue);
  }
}
