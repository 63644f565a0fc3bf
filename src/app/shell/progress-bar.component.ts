import { Component, computed, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Progress } from '@app/services/progress';

/**
 * Thin progress bar at the top of the screen. Shown while a page is opening or `Progress` has pending operations. It
 * only appears after 0.3 seconds, so it doesn't flash for fast responses.
 */
@Component({
  selector: 'app-progress-bar',
  template: `
    @if (isShown()) {
      <section aria-label="Progress"><div role="progressbar" aria-label="Loading"></div></section>
    }
  `,
  styles: `
    :host {
      display: contents;
    }

    section {
      position: fixed;
      /* Above popups. */
      z-index: 100000;
      top: env(safe-area-inset-top);
      overflow: hidden;
      width: 100%;
      height: 3px;
      background: var(--accent-soft);
      pointer-events: none;
      animation: wait 0s 0.3s backwards;
    }

    div {
      height: 100%;
      background: var(--accent);
      animation: pass 1.5s infinite linear;
    }

    @keyframes wait {
      from {
        visibility: hidden;
      }
    }

    @keyframes pass {
      from {
        translate: -100%;
      }

      to {
        translate: 100%;
      }
    }
  `,
})
export class ProgressBarComponent {
  private readonly router = inject(Router);
  private readonly progress = inject(Progress);

  protected readonly isShown = computed(() => !!this.router.currentNavigation() || this.progress.pendingCount() > 0);
}
