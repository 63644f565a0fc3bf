import { Component, DestroyRef, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { environment } from '@env/environment';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { getCameraBridge } from './camera-bridge';

const initialDeviceId = 'vvhg';

/**
 * Milliseconds to wait before opening the camera list, because the native code doesn't tell us when it has added the
 * camera.
 */
const navigationDelay = 2000;

@Component({
  selector: 'app-add-camera',
  imports: [formParts, IonButton, PageComponent],
  template: `
    <app-page heading="Add camera">
      @if (cameraBridge) {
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

  protected readonly cameraBridge = getCameraBridge();

  private readonly formValue = signal({ deviceId: initialDeviceId });

  protected readonly camera = form(this.formValue, camera => required(camera.deviceId), {
    submission: { action: () => this.addCamera() },
  });

  private navigationTimer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.navigationTimer));
  }

  /** Adds the camera, then opens the list. The native code shows its own error messages. */
  private addCamera() {
    const { administrator, password } = environment.camera;
    try {
      this.cameraBridge?.addDeviceInAdmin(this.formValue().deviceId, administrator, password);
    } catch {
      // Open the list even if adding the camera has failed.
    }
    return this.openListAfterDelay();
  }

  private openListAfterDelay() {
    return new Promise<void>(resolve => {
      this.navigationTimer = setTimeout(() => {
        void this.router.navigateByUrl('/camera-list');
        resolve();
      }, navigationDelay);
    });
  }
}
