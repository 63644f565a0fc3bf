import { Component, DestroyRef, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { environment } from '@env/environment';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { cameraBridge } from './camera-bridge';

@Component({
  selector: 'app-add-camera',
  imports: [formParts, IonButton, PageComponent],
  template: `
    <app-page heading="Add camera">
      @if (bridge) {
        <form class="panel" [formRoot]="camera">
          <app-input label="Device id" autocapitalize="none" [formField]="camera.deviceId" />
          <ion-button type="submit">Add camera</ion-button>
        </form>
      } @else {
        <p>Adding cameras needs the Android app and a camera account.</p>
      }
    </app-page>
  `,
  styleUrl: '../../../../theme/short-form.css',
})
export class AddCameraPage {
  private readonly router = inject(Router);

  protected readonly bridge = cameraBridge();

  private readonly draft = signal({ deviceId: 'vvhg' });

  protected readonly camera = form(this.draft, camera => required(camera.deviceId), {
    submission: { action: () => this.add() },
  });

  private returning?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.returning));
  }

  /** Waits two seconds, because the native code returns no result. It shows its own error messages. */
  private add() {
    const { administrator, password } = environment.camera;
    try {
      this.bridge?.addDeviceInAdmin(this.draft().deviceId, administrator, password);
    } catch {
      // Open the list even after a failure.
    }
    return new Promise<void>(resolve => {
      this.returning = setTimeout(() => {
        void this.router.navigateByUrl('/camera-list');
        resolve();
      }, 2000);
    });
  }
}
