import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { LiveFleet } from '@app/services/live-fleet';
import { WebsocketService } from '@app/services/websocket.service';

/** Tells whether the vehicles on screen are live, and how old they are when they are not. */
@Component({
  selector: 'app-live-sign',
  template: `<i></i>{{ text() }}`,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 6px;
      color: var(--ink-soft);
      font-size: 13px;
      white-space: nowrap;
    }

    i {
      width: 8px;
      height: 8px;
      border-radius: 50%;
      background: var(--status-running);
    }

    :host(.old) {
      color: #9a5200;
      font-weight: 600;
    }

    :host(.old) i {
      background: var(--status-overspeed);
    }
  `,
  host: { role: 'status', '[class.old]': '!live()' },
})
export class LiveSignComponent {
  private readonly fleet = inject(LiveFleet);

  protected readonly live = inject(WebsocketService).live;
  /** In seconds. Messages come too often to follow each of them. */
  private readonly age = signal(0);

  protected readonly text = computed(() => {
    if (!this.fleet.known()) return 'Connecting …';
    const old = this.age() < 60 ? '' : inWords(this.age());
    if (this.live()) return old ? `Live, silent for ${old}` : 'Live';
    return old ? `Not live, ${old} old` : 'Not live';
  });

  constructor() {
    const look = () => this.age.set(Math.round((Date.now() - this.fleet.updated()) / 1000));
    look();
    const timer = setInterval(look, 5000);
    inject(DestroyRef).onDestroy(() => clearInterval(timer));
  }
}

function inWords(seconds: number) {
  const minutes = Math.floor(seconds / 60);
  return minutes < 60 ? `${minutes} min` : `${Math.floor(minutes / 60)} h`;
}
