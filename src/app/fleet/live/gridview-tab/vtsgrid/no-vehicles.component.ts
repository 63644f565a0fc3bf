import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { VehicleList } from '../vehicle-list';

@Component({
  selector: 'app-no-vehicles',
  imports: [IonButton],
  template: `
    @if (list.vehicles().length) {
      <p>No vehicle matches</p>
      <ion-button size="small" fill="outline" (click)="list.reset('All')">Show all vehicles</ion-button>
    } @else {
      <p>No vehicles yet</p>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 16px;
      place-items: center;
    }
  `,
})
export class NoVehiclesComponent {
  protected readonly list = inject(VehicleList);
}
