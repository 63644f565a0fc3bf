import { effect } from '@angular/core';
import { environment } from '@env/environment';

/** Keeps the title of the browser tab up to date until the calling component is destroyed. */
export const setPageTitle = (getTitle: () => string) =>
  effect(() => {
    document.title = `${getTitle()} · ${environment.app.appName}`;
  });
