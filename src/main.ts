import { provideHttpClient, withXhr } from '@angular/common/http';
import { enableProdMode, inject, provideAppInitializer } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { provideRouter, withComponentInputBinding, withHashLocation, withRouterConfig } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';
import { setAssetPath as setControlsPath } from '@ionic/core/components';
import { setAssetPath as setIconsPath } from 'ionicons/components';
import { AppComponent } from '@app/app.component';
import { routes } from '@app/app.routes';
import { Session } from '@app/services/session/session';
import { applyContentPolicy } from '@env/content-policy';
import { environment } from '@env/environment';
import { loadSettings } from '@env/settings';

async function start() {
  // Icons are files of the app, fetched by their names. Ionic's controls bring a copy of the icon element, and the
  // page uses whichever copy comes first.
  setControlsPath(document.baseURI);
  setIconsPath(document.baseURI);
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
      provideIonicAngular({ mode: 'md', useSetInputAPI: true, hardwareBackButton: true }),
    ],
  });
}

start().catch((error: unknown) => {
  console.error(error);
  document.body.textContent = 'The app could not be started. Please load the page again.';
});
