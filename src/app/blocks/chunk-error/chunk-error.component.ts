import { Component, DestroyRef, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { chunkErrorMessage, ChunkLoader } from '../chunk-loader';

/** The `@error` of every `@defer` that fetches something: Angular never asks again for what did not come. */
@Component({
  selector: 'app-chunk-error',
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
export class ChunkErrorComponent {
  private readonly chunkLoader = inject(ChunkLoader);
  private readonly place = inject(DestroyRef);

  protected readonly notLoaded = chunkErrorMessage;
  protected readonly isLeaving = signal(false);

  protected loadAnew() {
    this.isLeaving.set(true);
    this.chunkLoader.reload(() => !this.place.destroyed);
  }
}
