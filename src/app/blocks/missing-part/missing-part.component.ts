import { Component, DestroyRef, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { notLoaded, Parts } from '../parts';

/** The `@error` of every `@defer` that fetches something: Angular never asks again for what did not come. */
@Component({
  selector: 'app-missing-part',
  imports: [IonButton],
  template: `
    <p role="alert">{{ notLoaded }}</p>
    @if (isLeaving()) {
      <p role="status">The app will reload as soon as you are back online.</p>
    } @else {
      <ion-button class="tool" fill="outline" (click)="loadAnew()">Reload</ion-button>
    }
  `,
  styles: `
    :host {
      display: grid;
      place-content: center;
      justify-items: center;
      gap: 8px;
      padding: 16px;
      text-align: center;
    }
  `,
})
export class MissingPartComponent {
  private readonly parts = inject(Parts);
  private readonly place = inject(DestroyRef);

  protected readonly notLoaded = notLoaded;
  protected readonly isLeaving = signal(false);

  protected loadAnew() {
    this.isLeaving.set(true);
    this.parts.reload(() => !this.place.destroyed);
  }
}
