import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { firstValueFrom } from 'rxjs';
import { environment } from '@env/environment';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { RecordDetailsComponent } from '@app/blocks/record-details/record-details.component';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { parseWatchmode } from '@app/components/overall-settings/watchmode';
import { Dialogs } from '@app/services/dialogs';
import { serverResource, mapResource } from '@app/services/server-resource';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { LiveFleet } from '@app/services/live/live-fleet';
import { LiveRecord } from '@app/services/live/live-record';
import { phoneLayout } from '@app/services/phone/device';
import { sendSms, watchSms } from '@app/services/phone/sms';
import { doubleClickTime } from '@app/services/second-clicks';
import { Preferences } from '@app/services/server/preferences';
import { get, serverUrl, pathSegments } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';

/**
 * The kinds of diagnosis on phones and on desktops, and the SMS command for each device type ("manufacturer_model").
 */
type DiagnosisNames = { mobile?: string[]; web?: string[] } & Record<string, string | string[] | undefined>;

export interface FittedDevice {
  manufacture?: string | null;
  model?: string | null;
  simNo?: string | number | null;
}

/** Diagnoses a vehicle in one of three ways: data from the server, an SMS to its device, or a test alarm. */
@Component({
  selector: 'app-vts-user-diagnosis',
  imports: [
    ResourceStatusComponent,
    ChoiceFieldComponent,
    RecordDetailsComponent,
    IonButton,
    IonIcon,
    SettingGroupComponent,
  ],
  templateUrl: './vts-user-diagnosis.component.html',
  styleUrl: './vts-user-diagnosis.component.css',
})
export class VtsUserDiagnosisComponent {
  private readonly dialogs = inject(Dialogs);
  protected readonly fleet = inject(LiveFleet);
  private readonly preferences = inject(Preferences);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  protected readonly vehicle = signal<LiveRecord | undefined>(undefined);
  protected readonly kind = signal('Asset Diagnosis');
  protected readonly kinds = mapResource(
    serverResource<DiagnosisNames>(() => this.loadDiagnosisNames(), {}),
    names => names[phoneLayout.matches ? 'mobile' : 'web'] ?? [],
  );

  /** The vehicle that the results belong to. Responses about an earlier vehicle are ignored. */
  protected readonly subject = signal({ vin: '', plateNo: '' });
  protected readonly record = signal<unknown>(undefined);
  protected readonly alarms = signal<{ isOn: boolean; lines: { text: string; isOn: boolean }[] } | undefined>(
    undefined,
  );
  protected readonly testResult = signal('');
  /** The device's reply by SMS, and the countdown until it usually arrives. */
  protected readonly reply = signal('');
  protected readonly waiting = signal('');

  /**
   * The running kinds of diagnosis. Each runs at least as long as a double click takes, so that it starts only once.
   */
  private readonly running = signal<string[]>([]);
  protected readonly isRunning = computed(
    () => this.vehicle()?.vin === this.subject().vin && this.running().includes(this.kind()),
  );

  private readonly diagnoses: Record<string, (vehicle: LiveRecord, isCurrent: () => boolean) => Promise<unknown>> = {
    'Asset Diagnosis': (vehicle, isCurrent) => this.loadServerDiagnosis(vehicle, isCurrent),
    'Advanced Asset Diagnosis': (vehicle, isCurrent) => this.sendDiagnosisCommand(vehicle, isCurrent),
    'Alarm Diagnosis': (vehicle, isCurrent) => this.testAlarm(vehicle, isCurrent),
  };

  private askedNumber = '';
  protected readonly listens = signal(false);
  private stopListening?: () => Promise<unknown>;
  private countdown?: ReturnType<typeof setInterval>;
  private isDestroyed = false;

  constructor() {
    inject(FleetSnapshot).pollWhenSilent(() => !this.fleet.loaded());
    inject(DestroyRef).onDestroy(() => {
      this.isDestroyed = true;
      this.subject.set({ vin: '', plateNo: '' });
      this.stopCount();
      void this.stop();
    });
  }

  protected readonly plateNoOf = (vehicle: LiveRecord) => vehicle.plateNo;

  protected async run() {
    const vehicle = this.fleet.getRecord(this.vehicle()?.vin ?? '');
    if (!vehicle) return this.dialogs.presentToast('Please select the plate number');
    const { vin, plateNo } = vehicle;
    if (vin !== this.subject().vin) {
      this.subject.set({ vin, plateNo });
      this.running.set([]);
      this.alarms.set(undefined);
    }
    if (this.isRunning()) return;
    const kind = this.kind();
    this.running.update(kinds => [...kinds, kind]);
    const subject = this.subject();
    const isCurrent = () => subject === this.subject();
    this.record.set(undefined);
    this.testResult.set('');
    const doubleClickIsOver = new Promise(passed => setTimeout(passed, doubleClickTime));
    await Promise.all([this.diagnoses[kind]?.(vehicle, isCurrent), doubleClickIsOver]);
    if (isCurrent()) this.running.update(kinds => kinds.filter(each => each !== kind));
  }

  private async loadServerDiagnosis({ vin }: LiveRecord, isCurrent: () => boolean) {
    const path = `/api/diagnosis${pathSegments(this.session.user().companyId, vin)}`;
    const record = await firstValueFrom(this.server.loadParsed(get(serverUrl('Admin', path)), withContent));
    if (!isCurrent()) return;
    if (record === null) await this.dialogs.presentNoResponse();
    else this.record.set(record);
  }

  private async sendDiagnosisCommand({ vin, plateNo }: LiveRecord, isCurrent: () => boolean) {
    const names = await firstValueFrom(this.loadDiagnosisNames());
    const device = await firstValueFrom(
      this.server.loadRecordOrEmpty<FittedDevice>(get('/site/mobilealerts', { vin })),
    );
    if (!isCurrent()) return;
    if (!names || !device) return this.dialogs.presentNoResponse();
    const { manufacture, model, simNo } = device;
    const command = names[`${manufacture}_${model}`];
    if (typeof command !== 'string') {
      const kind = [manufacture, model].filter(Boolean).join(' ') || plateNo;
      return this.dialogs.presentToast(`There is no diagnosis command for ${kind}.`, 'refusal');
    }
    if (!simNo) return this.dialogs.presentToast(`The SIM number of ${plateNo} is not known.`, 'refusal');
    this.askedNumber = String(simNo);
    await this.sendSms(this.askedNumber, command);
  }

  private async sendSms(simNo: string, command: string) {
    await this.dialogs.presentToast('Please wait until the process is completed');
    try {
      await sendSms(simNo, command);
      await this.listen();
      this.countDown();
    } catch {
      await this.dialogs.presentToast('Please try agian', 'refusal');
    }
  }

  /** Listens for SMS replies until the form closes. Only replies of the last asked device are shown. */
  private async listen() {
    if (this.stopListening) return;
    this.stopListening = await watchSms((from, text) => {
      if (from !== this.askedNumber) return;
      this.reply.set(text);
      this.stopCount();
    });
    this.listens.set(true);
    if (this.isDestroyed) await this.stop();
  }

  protected async stop() {
    const stop = this.stopListening;
    if (!stop) return;
    this.stopListening = undefined;
    this.listens.set(false);
    this.stopCount();
    this.reply.set(
      await stop().then(
        () => 'watch stopped',
        () => 'watch stop failed',
      ),
    );
  }

  /** Counts down the 10 seconds that a device usually needs to reply. Later replies are shown too. */
  private countDown() {
    this.stopCount();
    if (this.isDestroyed) return;
    let seconds = 10;
    this.countdown = setInterval(() => {
      seconds--;
      if (seconds > 0) return this.waiting.set(`${seconds} please wait...`);
      this.stopCount();
      void this.dialogs.presentToast('Please try agian', 'refusal');
    }, 1000);
  }

  private stopCount() {
    clearInterval(this.countdown);
    this.waiting.set('');
  }

  private async testAlarm({ vin, watchmode }: LiveRecord, isCurrent: () => boolean) {
    const { isOn, watched } = parseWatchmode(watchmode);
    const lines = alarmLines.map(({ key, on, off }) => ({ isOn: watched[key], text: watched[key] ? on : off }));
    this.alarms.set({ isOn, lines });
    const push = JSON.stringify({
      ...this.session.user(),
      description: 'Alert Type : AntiTheft',
      vin,
    });
    const request = get(serverUrl('Admin', `/api/PushNotification${pathSegments(push)}`));
    const answer = await firstValueFrom(this.server.loadText(request));
    if (!isCurrent()) return;
    if (answer === 'send') this.testResult.set('Testing Alarm Sent !');
    else await this.dialogs.presentToast('Please try agian', 'refusal');
  }

  private loadDiagnosisNames() {
    return this.preferences.loadRecord<DiagnosisNames>('diagnosisNames', environment.diagnosisCompany);
  }
}

/** Accepts every response except empty ones, because it is shown without changes. */
const withContent = (answer: unknown) =>
  answer && (typeof answer !== 'object' || Object.keys(answer).length) ? answer : undefined;

const alarmLines = [
  { key: 'powerCut', on: 'Power Cut is On', off: 'Power Cut is Off' },
  { key: 'enginStatus', on: 'Engine Status is On', off: 'Engine Status is Off' },
  { key: 'sos', on: 'sos is On', off: 'SOS Mode is Off' },
] as const;
