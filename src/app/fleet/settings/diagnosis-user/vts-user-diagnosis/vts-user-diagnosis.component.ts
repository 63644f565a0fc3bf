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
import { get, serverUrl, toPathSegments } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';

/**
 * The diagnosis types offered on phones and on desktops, plus the SMS command for each device type, keyed by
 * "manufacturer_model".
 */
type DiagnosisConfig = { mobile?: string[]; web?: string[] } & Record<string, string | string[] | undefined>;

/** The response that confirms a test alarm was sent. */
const alarmSentResponse = 'send';

export interface FittedDevice {
  manufacture?: string | null;
  model?: string | null;
  simNo?: string | number | null;
}

/**
 * Lets users diagnose a vehicle: by loading data from the server, texting a command to the vehicle's device, or sending
 * a test alarm.
 */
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

  protected readonly selectedVehicle = signal<LiveRecord | undefined>(undefined);
  protected readonly selectedType = signal('Asset Diagnosis');
  protected readonly diagnosisTypes = mapResource(
    serverResource<DiagnosisConfig>(() => this.loadConfig(), {}),
    config => config[phoneLayout.matches ? 'mobile' : 'web'] ?? [],
  );

  /**
   * The vehicle that `assetDiagnosis` and `alarmStates` belong to. Once the user runs a diagnosis for another vehicle,
   * we ignore late server responses for this one.
   */
  protected readonly diagnosedVehicle = signal({ vin: '', plateNo: '' });
  protected readonly assetDiagnosis = signal<unknown>(undefined);
  protected readonly alarmStates = signal<AlarmStates | undefined>(undefined);
  protected readonly testAlarmMessage = signal('');
  /** The device's latest SMS reply, or the outcome of `stop`. */
  protected readonly replyText = signal('');
  /** Countdown shown after we've texted a command to the device, while we wait for its reply. */
  protected readonly countdownText = signal('');

  /**
   * The diagnosis types that are currently running for `diagnosedVehicle`. Each one stays in the list for at least as
   * long as a double click takes, so that the second click doesn't start it again.
   */
  private readonly runningTypes = signal<string[]>([]);
  protected readonly isRunning = computed(() => {
    const isSameVehicle = this.selectedVehicle()?.vin === this.diagnosedVehicle().vin;
    return isSameVehicle && this.runningTypes().includes(this.selectedType());
  });

  private readonly diagnosisFunctions: Record<
    string,
    (vehicle: LiveRecord, hasVehicleChanged: () => boolean) => Promise<unknown>
  > = {
    'Asset Diagnosis': (vehicle, hasVehicleChanged) => this.loadAssetDiagnosis(vehicle, hasVehicleChanged),
    'Advanced Asset Diagnosis': (vehicle, hasVehicleChanged) => this.sendDiagnosisCommand(vehicle, hasVehicleChanged),
    'Alarm Diagnosis': (vehicle, hasVehicleChanged) => this.testAlarm(vehicle, hasVehicleChanged),
  };

  /** The SIM number that we last texted a command to. SMS from other numbers are ignored. */
  private requestedSimNumber = '';
  protected readonly isListening = signal(false);
  /** Unsubscribes from incoming SMS. `undefined` while we aren't subscribed. */
  private endSmsWatch?: () => Promise<unknown>;
  private countdownTimer?: ReturnType<typeof setInterval>;
  private isDestroyed = false;

  constructor() {
    inject(FleetSnapshot).pollWhenSilent(() => !this.fleet.loaded());
    inject(DestroyRef).onDestroy(() => {
      this.isDestroyed = true;
      this.diagnosedVehicle.set({ vin: '', plateNo: '' });
      this.stopCount();
      void this.stop();
    });
  }

  protected readonly getPlateNumber = (vehicle: LiveRecord) => vehicle.plateNo;

  protected async runDiagnosis() {
    const vehicle = this.fleet.getRecord(this.selectedVehicle()?.vin ?? '');
    if (!vehicle) return this.dialogs.presentToast('Please select the plate number');

    if (vehicle.vin !== this.diagnosedVehicle().vin) this.switchToVehicle(vehicle);
    if (this.isRunning()) return;

    const type = this.selectedType();
    this.runningTypes.update(types => [...types, type]);
    this.clearResults();

    // Compare the objects, not the VINs: `switchToVehicle` always creates a new object, so switching away and back
    // counts as a change too.
    const vehicleAtStart = this.diagnosedVehicle();
    const hasVehicleChanged = () => vehicleAtStart !== this.diagnosedVehicle();
    const minimumDuration = new Promise(resolve => setTimeout(resolve, doubleClickTime));
    await Promise.all([this.diagnosisFunctions[type]?.(vehicle, hasVehicleChanged), minimumDuration]);

    // If the user has switched vehicles, `switchToVehicle` has already cleared the list, and a matching entry would
    // belong to a newer run.
    if (!hasVehicleChanged()) this.runningTypes.update(types => types.filter(runningType => runningType !== type));
  }

  private clearResults() {
    this.assetDiagnosis.set(undefined);
    this.testAlarmMessage.set('');
  }

  private switchToVehicle({ vin, plateNo }: LiveRecord) {
    this.diagnosedVehicle.set({ vin, plateNo });
    this.runningTypes.set([]);
    this.alarmStates.set(undefined);
    this.replyText.set('');
  }

  private async loadAssetDiagnosis({ vin }: LiveRecord, hasVehicleChanged: () => boolean) {
    const path = `/api/diagnosis${toPathSegments(this.session.user().companyId, vin)}`;
    const diagnosis = await firstValueFrom(this.server.loadParsed(get(serverUrl('Admin', path)), rejectEmptyResponse));
    if (hasVehicleChanged()) return;
    if (diagnosis === null) await this.dialogs.presentNoResponse();
    else this.assetDiagnosis.set(diagnosis);
  }

  /** Texts the diagnosis command to the vehicle's device, which replies by SMS too. */
  private async sendDiagnosisCommand({ vin, plateNo }: LiveRecord, hasVehicleChanged: () => boolean) {
    const config = await firstValueFrom(this.loadConfig());
    const device = await firstValueFrom(this.loadDevice(vin));
    if (hasVehicleChanged()) return;
    if (!config || !device) return this.dialogs.presentNoResponse();

    const { manufacture, model, simNo } = device;
    const command = config[`${manufacture}_${model}`];
    if (typeof command !== 'string') {
      const deviceName = [manufacture, model].filter(Boolean).join(' ') || plateNo;
      return this.dialogs.presentToast(`There is no diagnosis command for ${deviceName}.`, 'error');
    }
    if (!simNo) return this.dialogs.presentToast(`The SIM number of ${plateNo} is not known.`, 'error');

    this.requestedSimNumber = String(simNo);
    await this.sendSms(this.requestedSimNumber, command);
  }

  private async sendSms(simNumber: string, command: string) {
    await this.dialogs.presentToast('Please wait until the process is completed');
    try {
      await sendSms(simNumber, command);
      await this.listenForReplies();
      this.countDown();
    } catch {
      await this.dialogs.presentToast('Please try agian', 'error');
    }
  }

  /**
   * Listens for SMS replies until the user presses "Stop waiting" or this component is destroyed. Only shows replies
   * from the device that we texted last.
   */
  private async listenForReplies() {
    if (this.endSmsWatch) return;
    this.endSmsWatch = await watchSms((sender, text) => {
      if (sender !== this.requestedSimNumber) return;
      this.replyText.set(text);
      this.stopCount();
    });
    this.isListening.set(true);
    if (this.isDestroyed) await this.stop();
  }

  /** Stops listening for SMS replies. */
  protected async stop() {
    const { endSmsWatch } = this;
    if (!endSmsWatch) return;
    this.endSmsWatch = undefined;
    this.isListening.set(false);
    this.stopCount();
    try {
      await endSmsWatch();
      this.replyText.set('watch stopped');
    } catch {
      this.replyText.set('watch stop failed');
    }
  }

  /**
   * Gives the device 10 seconds to reply before we ask the user to try again. Replies that arrive later are still
   * shown.
   */
  private countDown() {
    this.stopCount();
    if (this.isDestroyed) return;

    let remainingSeconds = 10;
    this.countdownTimer = setInterval(() => {
      remainingSeconds--;
      if (remainingSeconds > 0) return this.countdownText.set(`${remainingSeconds} please wait...`);
      this.stopCount();
      void this.dialogs.presentToast('Please try agian', 'error');
    }, 1000);
  }

  private stopCount() {
    clearInterval(this.countdownTimer);
    this.countdownText.set('');
  }

  /** Shows which alarms are on, and sends the user a test notification. */
  private async testAlarm({ vin, watchmode }: LiveRecord, hasVehicleChanged: () => boolean) {
    this.alarmStates.set(getAlarmStates(watchmode));

    const notification = JSON.stringify({
      ...this.session.user(),
      description: 'Alert Type : AntiTheft',
      vin,
    });
    const request = get(serverUrl('Admin', `/api/PushNotification${toPathSegments(notification)}`));
    const response = await firstValueFrom(this.server.loadText(request));
    if (hasVehicleChanged()) return;
    if (response === alarmSentResponse) this.testAlarmMessage.set('Testing Alarm Sent !');
    else await this.dialogs.presentToast('Please try agian', 'error');
  }

  private loadDevice(vin: string) {
    return this.server.loadRecordOrEmpty<FittedDevice>(get('/site/mobilealerts', { vin }));
  }

  private loadConfig() {
    return this.preferences.loadRecord<DiagnosisConfig>('diagnosisNames', environment.diagnosisCompany);
  }
}

/** Returns the response as is, or `undefined` if it's empty, so that it's treated like a missing response. */
function rejectEmptyResponse(response: unknown) {
  const isEmpty = !response || (typeof response === 'object' && !Object.keys(response).length);
  return isEmpty ? undefined : response;
}

interface AlarmStates {
  isWatchModeOn: boolean;
  alarms: { text: string; isOn: boolean }[];
}

const alarmTexts = [
  { event: 'powerCut', onText: 'Power Cut is On', offText: 'Power Cut is Off' },
  { event: 'enginStatus', onText: 'Engine Status is On', offText: 'Engine Status is Off' },
  { event: 'sos', onText: 'sos is On', offText: 'SOS Mode is Off' },
] as const;

function getAlarmStates(watchmode: LiveRecord['watchmode']): AlarmStates {
  const { isOn: isWatchModeOn, watched } = parseWatchmode(watchmode);
  const alarms = alarmTexts.map(({ event, onText, offText }) => {
    const isOn = watched[event];
    return { isOn, text: isOn ? onText : offText };
  });
  return { isWatchModeOn, alarms };
}
