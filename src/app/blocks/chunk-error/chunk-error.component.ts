import { Component, DestroyRef, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { chunkErrorMessage, ChunkLoader } from '../chunk-loader';

/**
 * Error message for the `@error` block of every `@defer` that loads a chunk. Offers to reload the app, because Angular
 * doesn't retry.
 */
@Component({
  selector: 'app-chunk-error',
  imports: [IonButton],
  template: `
    <p role="alert">{{ errorMessage }}</p>
    @if (isReloading()) {
      <p role="status">The app will reload as soon as you are back online.</p>
    } @else {
      <ion-button class="tool" fill="outline" (click)="reload()">Reload</ion-button>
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
  private readonly destroyRef = inject(DestroyRef);

  protected readonly errorMessage = chunkErrorMessage;
  protected readonly isReloading = signal(false);

  protected reload() {
    this.isReloading.set(true);
    this.chunkLoader.reload(() => !this.destroyRef.destroyed);
  }
}
