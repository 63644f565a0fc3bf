import { Component, computed, inject } from '@angular/core';
import { FleetSnapshot } from '@app/services/fleet-snapshot';
import { LiveFleet } from '@app/services/live-fleet';
import { WebsocketService } from '@app/services/websocket.service';

/** Tells whether the vehicles on screen are live, and of when they are. While it shows, they do not grow old. */
@Component({
  selector: 'app-live-state',
  template: `{{ state() }}
    @if (time()) {
      <time>{{ time() }}</time>
    }`,
  styleUrl: './live-state.component.css',
  host: { '[class.live]': 'websocket.live()', '[title]': 'hint()' },
})
export class LiveStateComponent {
  private readonly fleet = inject(LiveFleet);
  protected readonly websocket = inject(WebsocketService);

  protected readonly state = computed(() => {
    if (!this.fleet.known()) return 'Connecting …';
    return this.websocket.live() ? 'Live' : 'Not live, as of';
  });
  protected readonly time = computed(() => {
    const updated = this.fleet.updated();
    return updated ? new Date(updated).toLocaleTimeString() : '';
  });
  protected readonly hint = computed(() =>
    this.websocket.live() ? 'When a vehicle last reported' : 'The connection is being taken up again',
  );

  constructor() {
    inject(FleetSnapshot).standIn();
  }
}
