import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { firstValueFrom } from 'rxjs';
import { environment } from '@env/environment';
import { FactsComponent } from '@app/blocks/facts/facts.component';
import { SearchChoiceComponent } from '@app/blocks/search-choice/search-choice.component';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { AjaxService } from '@app/services/server/ajax.service';
import { CommonService } from '@app/services/common.service';
import { latest } from '@app/services/latest';
import { LiveFleet } from '@app/services/live/live-fleet';
import { LiveRecord } from '@app/services/live/live-record';
import { phoneLayout } from '@app/services/phone/device';
import { sendSms, watchSms } from '@app/services/phone/sms';
import { Preferences } from '@app/services/server/preferences';
import { Session } from '@app/services/session/session';
import { readWatchmode } from '@app/components/overall-settings/watchmode';

/** The kinds of diagnosis on phones and desktops, and by "maker_model" the command that a device understands. */
type DiagnosisNames = { mobile: string[]; web: string[] } & Record<string, string | string[] | undefined>;

interface FittedDevice {
  manufacture: string;
  model: string;
  simNo: string;
}

/** Checks one vehicle: by what the server knows, by asking its device with an SMS, or with a test alarm. */
@Component({
  selector: 'app-vts-user-diagnosis',
  imports: [FactsComponent, IonButton, IonIcon, IonRadio, IonRadioGroup, SearchChoiceComponent, SettingGroupComponent],
  templateUrl: './vts-user-diagnosis.component.html',
  styleUrl: './vts-user-diagnosis.component.css',
})
export class VtsUserDiagnosisComponent {
  private readonly ajax = inject(AjaxService);
  private readonly common = inject(CommonService);
  protected readonly fleet = inject(LiveFleet);
  private readonly preferences = inject(Preferences);
  private readonly session = inject(Session);

  protected readonly vinPlateNo = signal<LiveRecord | undefined>(undefined);
  protected readonly selectedDiagnosis = signal('Asset Diagnosis');

  private readonly names = latest<DiagnosisNames | undefined>(() => this.readNames(), undefined);
  protected readonly diagnosisNames = computed(
    () => this.names.value()?.[phoneLayout.matches ? 'mobile' : 'web'] ?? [],
  );

  /** The vehicle that the results are about. */
  protected readonly plateNo = signal('');
  protected readonly resData = signal<unknown>(undefined);
  protected readonly watchMode = signal<{ isOn: boolean; lines: { text: string; isOn: boolean }[] } | undefined>(
    undefined,
  );
  protected readonly alarmRes = signal('');
  /** What the device has answered by SMS. */
  protected readonly responceContent = signal('');
  protected readonly message = signal('');

  /** Whether the newest run still waits for its answer. */
  protected readonly isRunning = signal(false);

  private readonly kinds: Record<string, (vehicle: LiveRecord, isNewest: () => boolean) => Promise<unknown>> = {
    'Asset Diagnosis': (vehicle, isNewest) => this.askServer(vehicle, isNewest),
    'Advanced Asset Diagnosis': (vehicle, isNewest) => this.askDevice(vehicle, isNewest),
    'Alarm Diagnosis': (vehicle, isNewest) => this.testAlarm(vehicle, isNewest),
  };

  private runs = 0;
  private readonly mobileNum = signal('');
  protected readonly listens = signal(false);
  private stopListening?: () => Promise<unknown>;
  private seconds = 10;
  private intervalId?: ReturnType<typeof setInterval>;
  private isLeft = false;

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      this.isLeft = true;
      this.runs++;
      this.stopCount();
      void this.stop();
    });
  }

  protected readonly plateNoOf = (vehicle: LiveRecord) => vehicle.plateNo;

  protected async diagnosis() {
    const vehicle = this.fleet.record(this.vinPlateNo()?.vin ?? '');
    if (!vehicle) return this.common.presentToast('Please select the plate number');
    const run = ++this.runs;
    const isNewest = () => run === this.runs;
    this.plateNo.set(vehicle.plateNo);
    this.resData.set(undefined);
    this.watchMode.set(undefined);
    this.alarmRes.set('');
    this.isRunning.set(true);
    await this.kinds[this.selectedDiagnosis()]?.(vehicle, isNewest);
    if (isNewest()) this.isRunning.set(false);
  }

  private async askServer({ vin }: LiveRecord, isNewest: () => boolean) {
    const { Admin } = environment.serverUrl;
    const company = encodeURIComponent(this.session.text('corpId') ?? '');
    const result = await firstValueFrom(
      this.ajax.ajaxGet<unknown>(`${Admin}/api/diagnosis/${company}/${encodeURIComponent(vin)}`),
    );
    if (!isNewest()) return;
    if (result === null) await this.common.presentToast('The server did not answer. Please try again.');
    else this.resData.set(result);
  }

  private async askDevice({ vin }: LiveRecord, isNewest: () => boolean) {
    const names = await firstValueFrom(this.readNames());
    const device = await firstValueFrom(
      this.ajax.ajaxGet<FittedDevice>(`${environment.serverUrl.web}/site/mobilealerts?vin=${encodeURIComponent(vin)}`),
    );
    if (!isNewest()) return;
    if (!names || !device) return this.common.presentToast('The server did not answer. Please try again.');
    const command = names[`${device.manufacture}_${device.model}`];
    if (typeof command !== 'string') {
      return this.common.presentToast(`There is no diagnosis command for ${device.manufacture} ${device.model}.`);
    }
    this.mobileNum.set(device.simNo);
    await this.sendSms(device.simNo, command);
  }

  private async sendSms(simNo: string, command: string) {
    await this.common.presentToast('Please wait until the process is completed');
    try {
      await sendSms(simNo, command);
      await this.start();
      this.countDown();
    } catch {
      this.resData.set(undefined);
      await this.common.presentToast('Please try agian');
    }
  }

  /** Listens as long as the form is open, always to the device asked last. */
  private async start() {
    if (this.stopListening) return;
    this.stopListening = await watchSms((from, text) => {
      if (from !== this.mobileNum()) return;
      this.responceContent.set(text);
      this.stopCount();
    });
    this.listens.set(true);
    if (this.isLeft) await this.stop();
  }

  protected async stop() {
    const stop = this.stopListening;
    if (!stop) return;
    this.stopListening = undefined;
    this.listens.set(false);
    this.stopCount();
    this.responceContent.set(
      await stop().then(
        () => 'watch stopped',
        () => 'watch stop failed',
      ),
    );
  }

  /** How long a device usually takes to answer. A later answer is shown all the same. */
  private countDown() {
    this.stopCount();
    if (this.isLeft) return;
    this.seconds = 10;
    this.intervalId = setInterval(() => {
      this.seconds--;
      if (this.seconds > 0) return this.message.set(`${this.seconds} please wait...`);
      this.stopCount();
      void this.common.presentToast('Please try agian');
    }, 1000);
  }

  private stopCount() {
    clearInterval(this.intervalId);
    this.message.set('');
  }

  private async testAlarm({ vin, watchmode }: LiveRecord, isNewest: () => boolean) {
    const { isOn, watched } = readWatchmode(watchmode);
    const lines = alarmLines.map(({ key, on, off }) => ({ isOn: watched[key], text: watched[key] ? on : off }));
    this.watchMode.set({ isOn, lines });
    const push = JSON.stringify({
      companyId: this.session.text('corpId'),
      userId: this.session.text('userName'),
      description: 'Alert Type : AntiTheft',
      vin,
    });
    const answer = await firstValueFrom(
      this.ajax.ajaxGetWithString(`${environment.serverUrl.Admin}/api/PushNotification/${encodeURIComponent(push)}`),
    );
    if (!isNewest()) return;
    if (answer === 'send') this.alarmRes.set('Testing Alarm Sent !');
    else await this.common.presentToast('Please try agian');
  }

  private readNames() {
    return this.preferences.read<DiagnosisNames>('diagnosisNames', environment.diagnosisCompany);
  }
}

const alarmLines = [
  { key: 'powerCut', on: 'Power Cut is On', off: 'Power Cut is Off' },
  { key: 'enginStatus', on: 'Engine Status is On', off: 'Engine Status is Off' },
  { key: 'sos', on: 'sos is On', off: 'SOS Mode is Off' },
] as const;
