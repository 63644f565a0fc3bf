import { Component, computed, inject } from '@angular/core';
import { formatTime } from '@app/services/dates';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { LiveFleet } from '@app/services/live/live-fleet';
import { WebsocketService } from '@app/services/live/websocket.service';

/**
 * Shows whether we're receiving live data, and the time of the latest data. Also polls the server while the live socket
 * is silent.
 */
@Component({
  selector: 'app-live-state',
  template: `
    @if (!fleet.loaded()) {
      Connecting …
    } @else if (websocket.isReceiving()) {
      Live <time title="When a vehicle last reported">{{ time() }}</time>
    } @else {
      Not live <time title="When the server last answered">{{ time() }}</time>
    }
  `,
  styleUrl: './live-state.component.css',
  host: { '[class.live]': 'fleet.loaded() && websocket.isReceiving()' },
})
export class LiveStateComponent {
  protected readonly fleet = inject(LiveFleet);
  protected readonly websocket = inject(WebsocketService);

  // Drop the milliseconds, so the text changes at most once per second.
  private readonly updatedSecond = computed(() => Math.trunc(this.fleet.updatedAt() / 1000));
  protected readonly time = computed(() => formatTime(new Date(this.updatedSecond() * 1000)));

  constructor() {
    inject(FleetSnapshot).pollWhenSilent();
  }
}
