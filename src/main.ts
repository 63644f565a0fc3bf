import { provideHttpClient, withXhr } from '@angular/common/http';
import { enableProdMode, inject, provideAppInitializer } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { provideRouter, withComponentInputBinding, withHashLocation, withRouterConfig } from '@angular/router';
import { AppComponent } from '@app/app.component';
import { routes } from '@app/app.routes';
import { prefetchFirstPage } from '@app/fetch-ahead';
import { provideControls } from '@app/services/controls';
import { fixDateFields } from '@app/services/date-fields';
import { ignoreSecondClicks } from '@app/services/second-clicks';
import { Session } from '@app/services/session/session';
import { keepBrowserTranslationsUpToDate } from '@app/services/translated-texts';
import { applyContentPolicy } from '@env/content-policy';
import { environment } from '@env/environment';
import { loadSettings, SettingsError } from '@env/settings';

async function start() {
  ignoreSecondClicks();
  keepBrowserTranslationsUpToDate();
  fixDateFields();
  prefetchFirstPage();
  await loadSettings();
  applyContentPolicy();
  if (environment.production) enableProdMode();
  await bootstrapApplication(AppComponent, {
    providers: [
      provideRouter(
        routes,
        withHashLocation(),
        withComponentInputBinding(),
        // If the Back button only closes a popup, restore the browser's history, because the page stays open.
        withRouterConfig({ canceledNavigationResolution: 'computed' }),
      ),
      // With the default, `fetch`, Angular drops the text of a response that should be JSON but isn't.
      provideHttpClient(withXhr()),
      provideAppInitializer(() => inject(Session).restore()),
      provideControls(),
      // Let the browser handle events before the first page is created. Otherwise slow phones would freeze.
      provideAppInitializer(() => new Promise(resolve => setTimeout(resolve))),
    ],
  });
}

start().catch((error: unknown) => {
  console.error(error);
  const message = document.createElement('p');
  message.className = 'starting';
  message.textContent = `The app could not be started. ${findSolution(error)}`;
  document.body.replaceChildren(message);
});

/**
 * Returns what the user can do about an error at the start. For an error in the settings, returns what is wrong with
 * them.
 */
function findSolution(error: unknown) {
  if (error instanceof SettingsError) return error.message;
  // If the user has blocked site data, the browser throws this error as soon as the app reads the local storage.
  const isStorageBlocked = error instanceof DOMException && error.name === 'SecurityError';
  return isStorageBlocked
    ? 'Please allow cookies and site data for this site in the browser settings, and reload the page.'
    : 'Please reload the page.';
}
