import { effect } from '@angular/core';
import { environment } from '@env/environment';

/** Names the browser's tab after the page, for as long as the calling component shows it. */
export const setPageTitle = (name: () => string) =>
  effect(() => (document.title = `${name()} · ${environment.app.appName}`));
