import { Component, DestroyRef, inject, output } from '@angular/core';
import { from, Subscription } from 'rxjs';
import { Dialogs } from '@app/services/dialogs';
import type { Position } from '@app/services/phone/position';
import { getExternal } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Progress } from '@app/services/progress';
import { environment } from '@env/environment';
import { readPosition, parseTypedPosition } from './read-position';

/** Looks for a place on a map, by its name or by its coordinates. */
@Component({
  selector: 'app-map-search',
  template: `
    <form role="search" aria-label="Map" (submit)="$event.preventDefault(); search(searched.value)">
      <input #searched type="search" placeholder="Address, or latitude, longitude" aria-label="Search the map" />
    </form>
  `,
  styles: `
    input {
      width: 100%;
    }
  `,
})
export class MapSearchComponent {
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);
  private readonly progress = inject(Progress);

  /** Coordinates were typed. */
  readonly typed = output<Position>();
  /** A place of the typed name is there. */
  readonly found = output<Position>();
  readonly emptied = output();

  private searching?: Subscription;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.searching?.unsubscribe());
  }

  protected search(text: string) {
    this.searching?.unsubscribe();
    const position = parseTypedPosition(text);
    if (position) this.typed.emit(position);
    else if (text.trim()) this.searching = this.find(text);
    else this.emptied.emit();
  }

  private find(name: string) {
    const request = getExternal(environment.map.addressSearch, {
      format: 'json',
      addressdetails: 1,
      q: name,
      limit: 1,
    });
    return from(this.progress.track(this.server.list<{ lat: string; lon: string }>(request))).subscribe(found => {
      const place = found?.[0] && readPosition(`${found[0].lat},${found[0].lon}`);
      if (place) this.found.emit(place);
      else if (found) void this.dialogs.presentToast("Can't able to get your location");
      else void this.dialogs.presentNoResponse();
    });
  }
}
