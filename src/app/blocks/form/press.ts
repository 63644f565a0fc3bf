import { signal } from '@angular/core';

/**
 * Whether a mouse button or a finger is down. Don't move anything on the page then, or the user's click lands next to
 * its target.
 */
export const isPressing = signal(false);

addEventListener('pointerdown', () => isPressing.set(true), { capture: true });
for (const event of ['pointerup', 'pointercancel'])
  addEventListener(event, () => isPressing.set(false), { capture: true });
