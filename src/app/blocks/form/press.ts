import { signal } from '@angular/core';

/**
 * Whether a mouse button or finger is currently down. Don't shift the layout while it is, or the user's click will miss
 * its target.
 */
export const isPressing = signal(false);

addEventListener('pointerdown', () => isPressing.set(true), { capture: true });
for (const event of ['pointerup', 'pointercancel'])
  addEventListener(event, () => isPressing.set(false), { capture: true });
