import { Component, inject } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { IonApp, IonIcon } from '@ionic/angular';
import { FleetSession } from './services/fleet-session';

@Component({
  selector: 'app-root',
  imports: [IonApp, IonIcon, RouterOutlet],
  template: `<ion-app><ion-icon name="car-outline" /><router-outlet /></ion-app>`,
})
export class AppComponent {
  s = inject(FleetSession);
}
