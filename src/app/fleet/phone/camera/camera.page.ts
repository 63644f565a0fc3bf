import { Component, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { environment } from '@env/environment';
import { PageComponent } from '@app/blocks/page/page.component';
import { CommonService } from '@app/services/common.service';
import { parseJson } from '@app/services/session/session';
import { cameraBridge } from './camera-bridge';

interface CameraDevice {
  devId: string;
  /** 0 is offline. */
  devStatus: number;
}

/** Shown until the first refresh asks for the cameras at hand. */
const sampleDevices: CameraDevice[] = Array.from({ length: 15 }, (_, i) => ({
  devId: `vvhg${String(104729 * (i + 3)).padStart(8, '0')}`,
  devStatus: 0,
}));

@Component({
  selector: 'app-camera',
  imports: [IonButton, IonIcon, PageComponent],
  template: `
    <app-page heading="Cameras">
      @if (bridge) {
        <div class="tools">
          <ion-button size="small" (click)="addDevice()">Add camera</ion-button>
          <ion-button size="small" fill="outline" (click)="doRefresh()">Refresh</ion-button>
          <ion-button size="small" fill="outline" (click)="addDevThroughWifi()">Set up over Wi-Fi</ion-button>
        </div>
      } @else {
        <p>Live cameras need the Android app and a camera account of this installation.</p>
      }
      <ul>
        @for (device of deviceList(); track device.devId) {
          <li>
            <button type="button" (click)="videoSteam(device)">
              <ion-icon name="videocam-outline" aria-hidden="true" />
              <strong>{{ device.devId }}</strong>
              <span [class.online]="device.devStatus !== 0">{{ device.devStatus === 0 ? 'Offline' : 'Online' }}</span>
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
  private readonly common = inject(CommonService);
  private readonly router = inject(Router);

  protected readonly bridge = cameraBridge();
  protected readonly deviceList = signal(sampleDevices);

  protected doRefresh() {
    const devices = parseJson<CameraDevice[]>(this.bridge?.getDeviceList());
    if (devices) this.deviceList.set(devices);
  }

  protected videoSteam({ devId, devStatus }: CameraDevice) {
    if (devStatus === 0) return void this.common.presentToast('Device is in offline');
    const { viewer, password } = environment.camera;
    this.bridge?.onClickVideo(devId, viewer, password);
  }

  protected addDevThroughWifi() {
    this.bridge?.wifiAccess();
  }

  protected addDevice() {
    void this.router.navigateByUrl('/add-camera');
  }
}
