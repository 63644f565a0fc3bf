import { provideHttpClient, withXhr } from '@angular/common/http';
import { enableProdMode, inject, provideAppInitializer } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { provideRouter, withComponentInputBinding, withHashLocation, withRouterConfig } from '@angular/router';
import { AppComponent } from '@app/app.component';
import { routes } from '@app/app.routes';
import { fetchFirstPage } from '@app/fetch-ahead';
import { provideControls } from '@app/services/controls';
import { fixDateFields } from '@app/services/date-fields';
import { ignoreSecondClicks } from '@app/services/second-clicks';
import { Session } from '@app/services/session/session';
import { followTranslations } from '@app/services/translated-texts';
import { applyContentPolicy } from '@env/content-policy';
import { environment } from '@env/environment';
import { loadSettings, SettingsError } from '@env/settings';

async function start() {
  ignoreSecondClicks();
  followTranslations();
  fixDateFields();
  fetchFirstPage();
  await loadSettings();
  applyContentPolicy();
  if (environment.production) enableProdMode();
  await bootstrapApplication(AppComponent, {
    providers: [
      provideRouter(
        routes,
        withHashLocation(),
        withComponentInputBinding(),
        // A step back that only closes a popup leaves the browser's history as it was.
        withRouterConfig({ canceledNavigationResolution: 'computed' }),
      ),
      // Servers answer in plain text where JSON is due; only this kind of request keeps such a text.
      provideHttpClient(withXhr()),
      provideAppInitializer(() => inject(Session).restore()),
      provideControls(),
      // A slow phone would stand still if the app and its first page were made in one go.
      provideAppInitializer(() => new Promise(resolve => setTimeout(resolve))),
    ],
  });
}

start().catch((error: unknown) => {
  console.error(error);
  const sign = document.createElement('p');
  sign.className = 'starting';
  sign.textContent = `The app could not be started. ${helpWith(error)}`;
  document.body.replaceChildren(sign);
});

function helpWith(error: unknown) {
  if (error instanceof SettingsError) return error.message;
  // Where the browser forbids the site to store data, it does not let the app read the storage either.
  if (error instanceof DOMException && error.name === 'SecurityError')
    return 'Please allow cookies and site data for this site in the browser settings, and reload the page.';
  return 'Please reload the page.';
}
