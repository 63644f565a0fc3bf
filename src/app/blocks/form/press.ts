import { signal } from '@angular/core';

/** Whether a mouse button or a finger is down. What moves meanwhile is missed. */
export const isPressing = signal(false);

const tell = (isDown: boolean) => () => isPressing.set(isDown);
addEventListener('pointerdown', tell(true), { capture: true });
for (const end of ['pointerup', 'pointercancel']) addEventListener(end, tell(false), { capture: true });
