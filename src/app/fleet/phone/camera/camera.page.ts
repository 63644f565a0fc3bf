import { Component, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { environment } from '@env/environment';
import { PageComponent } from '@app/blocks/page/page.component';
import { Dialogs } from '@app/services/dialogs';
import { parseJson } from '@app/services/json';
import { getCameraBridge } from './camera-bridge';

interface Camera {
  devId: string;
  /** 0 means offline. */
  devStatus: number;
}

const isOffline = ({ devStatus }: Camera) => devStatus === 0;

/** Made-up cameras to fill the list until the user refreshes it, which only works in the Android app. */
const sampleCameras: Camera[] = Array.from({ length: 15 }, (_, i) => ({
  devId: `vvhg${String(104729 * (i + 3)).padStart(8, '0')}`,
  devStatus: 0,
}));

@Component({
  selector: 'app-camera',
  imports: [IonButton, IonIcon, PageComponent],
  template: `
    <app-page heading="Cameras">
      @if (cameraBridge) {
        <div class="tools">
          <ion-button size="small" (click)="openAddPage()">Add camera</ion-button>
          <ion-button size="small" fill="outline" (click)="refreshList()">Refresh</ion-button>
          <ion-button size="small" fill="outline" (click)="setUpWifi()">Set up over Wi-Fi</ion-button>
        </div>
      } @else {
        <p>Live cameras need the Android app and a camera account.</p>
      }
      <ul>
        @for (camera of cameras(); track camera.devId) {
          <li>
            <button type="button" (click)="playVideo(camera)">
              <ion-icon name="videocam-outline" aria-hidden="true" />
              <strong>{{ camera.devId }}</strong>
              <span [class.online]="!isOffline(camera)">{{ isOffline(camera) ? 'Offline' : 'Online' }}</span>
            </button>
          </li>
        } @empty {
          <li class="none">No cameras yet</li>
        }
      </ul>
    </app-page>
  `,
  styleUrl: './camera.page.css',
})
export class CameraPage {
  private readonly dialogs = inject(Dialogs);
  private readonly router = inject(Router);

  protected readonly cameraBridge = getCameraBridge();
  protected readonly isOffline = isOffline;
  protected readonly cameras = signal(sampleCameras);

  protected refreshList() {
    const cameras = parseJson<Camera[]>(this.cameraBridge?.getDeviceList());
    if (Array.isArray(cameras)) this.cameras.set(cameras);
  }

  protected playVideo(camera: Camera) {
    if (isOffline(camera)) {
      void this.dialogs.presentToast('Device is in offline', 'error');
      return;
    }
    const { viewer, password } = environment.camera;
    this.cameraBridge?.onClickVideo(camera.devId, viewer, password);
  }

  protected setUpWifi() {
    this.cameraBridge?.wifiAccess();
  }

  protected openAddPage() {
    void this.router.navigateByUrl('/add-camera');
  }
}
