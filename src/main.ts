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
        // If the Back button closes a popup, we cancel the navigation and stay on the page. This option then restores
        // the browser's history to match.
        withRouterConfig({ canceledNavigationResolution: 'computed' }),
      ),
      // Angular's default `fetch` backend discards the text of a successful response if it expects JSON and can't parse
      // it.
      provideHttpClient(withXhr()),
      provideAppInitializer(() => inject(Session).restore()),
      provideControls(),
      // Yield to the browser before creating the first page, so that it can handle pending events. Otherwise slow
      // phones would freeze.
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
 * Suggests what the user can do if the app fails to start. For a `SettingsError`, returns what's wrong with the
 * settings instead.
 */
function findSolution(error: unknown) {
  if (error instanceof SettingsError) return error.message;
  // If the user has blocked site data, the browser throws this error as soon as the app reads the local storage.
  const isStorageBlocked = error instanceof DOMException && error.name === 'SecurityError';
  return isStorageBlocked
    ? 'Please allow cookies and site data for this site in the browser settings, and reload the page.'
    : 'Please reload the page.';
}
