import { Component, effect, inject, input, output, signal } from '@angular/core';
import { concat, from, map, takeWhile, toArray } from 'rxjs';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { Answers } from '@app/blocks/answers';
import { MapComponent } from '@app/blocks/map/map.component';
import { pathOf, readTrack } from '@app/components/vts-trackhistory/track';
import { Dialogs } from '@app/services/dialogs';
import { latest } from '@app/services/latest';
import type { BoundMap } from '@app/services/maps/bound-map';
import type { Position } from '@app/services/phone/position';
import { Server } from '@app/services/server/server';
import { Sight } from '../report';
import { wayRequests } from '../way-requests';

const picture = (name: string) => `assets/vtstrackhisIcon/${name}.svg`;

/** Where the chosen row of a report was, or the way that it tells of; always on the tile map. */
@Component({
  selector: 'app-row-map',
  imports: [AnswerComponent, MapComponent],
  template: `
    <app-map tilesOnly [start]="sight().place" (ready)="map.set($event)" />
    @if (way.failed()) {
      <app-answer [of]="way" />
    }
  `,
  styles: `
    :host,
    app-map {
      display: block;
      height: 100%;
    }

    app-answer {
      position: absolute;
      bottom: 8px;
      left: 8px;
      padding: 0 12px;
      border-radius: var(--radius);
      background: var(--surface);
    }
  `,
})
export class RowMapComponent {
  private readonly answers = inject(Answers);
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);

  readonly sight = input.required<Sight>();
  /** There is no way to be shown. */
  readonly missing = output();

  protected readonly map = signal<BoundMap | undefined>(undefined);

  protected readonly way = latest<Position[] | undefined>(() => {
    const { way } = this.sight();
    return way && from(this.answers.behindLoader(this.askForWay(way.vin, way.from, way.to)));
  }, undefined);

  constructor() {
    effect(() => {
      const [map, { place, icon, way }] = [this.map(), this.sight()];
      map?.clearLayers([1, 2]);
      map?.addMarker(place, 'start', picture(icon));
      if (way?.end) map?.addMarker(way.end, 'end', picture('endFlag'));
    });
    effect(() => {
      const [map, way] = [this.map(), this.way.value()];
      if (!map || !way) return;
      if (way.length) {
        map.createLine(way);
        map.fitBounds(2);
      } else {
        void this.dialogs.presentToast('No data available');
        this.missing.emit();
      }
    });
  }

  private askForWay(vin: string, begin: string, end: string) {
    const parts = wayRequests(vin, begin, end).map(request => this.server.ask(request, readTrack));
    return concat(...parts).pipe(
      takeWhile(part => part !== null, true),
      toArray(),
      map(parts => (parts.includes(null) ? null : parts.flatMap(part => pathOf(part!)))),
    );
  }
}
