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

/** The kinds of diagnosis on phones and desktops, and by "maker_model" the command that a device understands. */
type DiagnosisNames = { mobile?: string[]; web?: string[] } & Record<string, string | string[] | undefined>;

export interface FittedDevice {
  manufacture?: string | null;
  model?: string | null;
  simNo?: string | number | null;
}

/** Checks one vehicle: by what the server knows, by asking its device with an SMS, or with a test alarm. */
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
    serverResource<DiagnosisNames>(() => this.askNames(), {}),
    names => names[phoneLayout.matches ? 'mobile' : 'web'] ?? [],
  );

  /** The vehicle that the results are about. Another one ends what is still asked of it. */
  protected readonly subject = signal({ vin: '', plateNo: '' });
  protected readonly record = signal<unknown>(undefined);
  protected readonly alarms = signal<{ isOn: boolean; lines: { text: string; isOn: boolean }[] } | undefined>(
    undefined,
  );
  protected readonly testResult = signal('');
  /** What the device has answered by SMS, and how long it usually still takes. */
  protected readonly reply = signal('');
  protected readonly waiting = signal('');

  /** The kinds under way, each until it is answered and no further click can belong to a double click. */
  private readonly running = signal<string[]>([]);
  protected readonly isRunning = computed(
    () => this.vehicle()?.vin === this.subject().vin && this.running().includes(this.kind()),
  );

  private readonly ways: Record<string, (vehicle: LiveRecord, isWanted: () => boolean) => Promise<unknown>> = {
    'Asset Diagnosis': (vehicle, isWanted) => this.askServer(vehicle, isWanted),
    'Advanced Asset Diagnosis': (vehicle, isWanted) => this.askDevice(vehicle, isWanted),
    'Alarm Diagnosis': (vehicle, isWanted) => this.testAlarm(vehicle, isWanted),
  };

  private askedNumber = '';
  protected readonly listens = signal(false);
  private stopListening?: () => Promise<unknown>;
  private countdown?: ReturnType<typeof setInterval>;
  private isLeft = false;

  constructor() {
    inject(FleetSnapshot).pollWhenSilent(() => !this.fleet.loaded());
    inject(DestroyRef).onDestroy(() => {
      this.isLeft = true;
      this.subject.set({ vin: '', plateNo: '' });
      this.stopCount();
      void this.stop();
    });
  }

  protected readonly plateNoOf = (vehicle: LiveRecord) => vehicle.plateNo;

  protected async run() {
    const vehicle = this.fleet.record(this.vehicle()?.vin ?? '');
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
    const isWanted = () => subject === this.subject();
    this.record.set(undefined);
    this.testResult.set('');
    const doubleClickIsOver = new Promise(passed => setTimeout(passed, doubleClickTime));
    await Promise.all([this.ways[kind]?.(vehicle, isWanted), doubleClickIsOver]);
    if (isWanted()) this.running.update(kinds => kinds.filter(each => each !== kind));
  }

  private async askServer({ vin }: LiveRecord, isWanted: () => boolean) {
    const path = `/api/diagnosis${pathSegments(this.session.user().companyId, vin)}`;
    const record = await firstValueFrom(this.server.parsed(get(serverUrl('Admin', path)), withContent));
    if (!isWanted()) return;
    if (record === null) await this.dialogs.presentNoResponse();
    else this.record.set(record);
  }

  private async askDevice({ vin, plateNo }: LiveRecord, isWanted: () => boolean) {
    const names = await firstValueFrom(this.askNames());
    const device = await firstValueFrom(this.server.recordOrEmpty<FittedDevice>(get('/site/mobilealerts', { vin })));
    if (!isWanted()) return;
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

  /** Listens as long as the form is open, always to the device asked last. */
  private async listen() {
    if (this.stopListening) return;
    this.stopListening = await watchSms((from, text) => {
      if (from !== this.askedNumber) return;
      this.reply.set(text);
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
    this.reply.set(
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

  private async testAlarm({ vin, watchmode }: LiveRecord, isWanted: () => boolean) {
    const { isOn, watched } = parseWatchmode(watchmode);
    const lines = alarmLines.map(({ key, on, off }) => ({ isOn: watched[key], text: watched[key] ? on : off }));
    this.alarms.set({ isOn, lines });
    const push = JSON.stringify({
      ...this.session.user(),
      description: 'Alert Type : AntiTheft',
      vin,
    });
    const request = get(serverUrl('Admin', `/api/PushNotification${pathSegments(push)}`));
    const answer = await firstValueFrom(this.server.text(request));
    if (!isWanted()) return;
    if (answer === 'send') this.testResult.set('Testing Alarm Sent !');
    else await this.dialogs.presentToast('Please try agian', 'refusal');
  }

  private askNames() {
    return this.preferences.record<DiagnosisNames>('diagnosisNames', environment.diagnosisCompany);
  }
}

/** Whatever the server tells is shown as it comes; an empty record would tell nothing. */
const withContent = (answer: unknown) =>
  answer && (typeof answer !== 'object' || Object.keys(answer).length) ? answer : undefined;

const alarmLines = [
  { key: 'powerCut', on: 'Power Cut is On', off: 'Power Cut is Off' },
  { key: 'enginStatus', on: 'Engine Status is On', off: 'Engine Status is Off' },
  { key: 'sos', on: 'sos is On', off: 'SOS Mode is Off' },
] as const;
