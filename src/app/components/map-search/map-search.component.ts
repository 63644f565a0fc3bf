import { Component, DestroyRef, inject, output } from '@angular/core';
import { from, Subscription } from 'rxjs';
import { Dialogs } from '@app/services/dialogs';
import type { Position } from '@app/services/phone/position';
import { getExternal } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Progress } from '@app/services/progress';
import { environment } from '@env/environment';
import { parsePosition, parseTypedPosition } from './parse-position';

/** Map search box that accepts an address or coordinates. */
@Component({
  selector: 'app-map-search',
  template: `
    <form role="search" aria-label="Map" (submit)="$event.preventDefault(); search(field.value)">
      <input #field type="search" placeholder="Address, or latitude, longitude" aria-label="Search the map" />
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

  /** Emits the position when the user searches for coordinates. */
  readonly positionTyped = output<Position>();
  /** Emits the position of the place that the user has searched for by name or address. */
  readonly placeFound = output<Position>();
  /** Emits when the user submits an empty search. */
  readonly cleared = output();

  private pendingSearch?: Subscription;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.cancel());
  }

  /** Ignores the result of a search that is still in progress. */
  cancel() {
    this.pendingSearch?.unsubscribe();
  }

  protected search(text: string) {
    this.cancel();
    const position = parseTypedPosition(text);
    if (position) this.positionTyped.emit(position);
    else if (text.trim()) this.pendingSearch = this.searchByName(text);
    else this.cleared.emit();
  }

  private searchByName(name: string) {
    const request = getExternal(environment.map.addressSearch, {
      format: 'json',
      addressdetails: 1,
      q: name,
      limit: 1,
    });
    const response = this.progress.track(this.server.loadList<{ lat: string; lon: string }>(request));
    // Wrap the promise in an observable, so the next search can unsubscribe and ignore this result.
    return from(response).subscribe(places => {
      if (!places) {
        void this.dialogs.presentNoResponse();
        return;
      }
      const position = places.length ? parsePosition(`${places[0].lat},${places[0].lon}`) : undefined;
      if (position) this.placeFound.emit(position);
      else void this.dialogs.presentToast("Can't able to get your location");
    });
  }
}
