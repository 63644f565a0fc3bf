import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { firstValueFrom, from, map, race, timer } from 'rxjs';
import { ServerActions } from '@app/blocks/server-actions';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { Questions } from '@app/blocks/questions';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { DeviceModels } from '@app/services/live/device-models';
import { Dialogs } from '@app/services/dialogs';
import { FleetSession } from '@app/services/session/fleet-session';
import { LiveFleet } from '@app/services/live/live-fleet';
import { LiveRecord } from '@app/services/live/live-record';
import { Session } from '@app/services/session/session';
import { WatchChanges } from '@app/services/live/watch-changes';
import { serverUrl, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { parseWatchmode, watchableEvents } from '../overall-settings/watchmode';
import { findReplyError, modelWithoutSuccessTexts } from './device-reply';

/** Milliseconds to wait for the device's reply. A later reply is handled in the background. */
const replyTimeout = 60_000;

/** Popup for immobilizing or releasing a vehicle, or for switching its watch mode on or off. */
@Component({
  selector: 'app-action-mode',
  imports: [PopupComponent],
  template: `
    <app-popup size="small" [heading]="mode() === 'Immobilize' ? 'Immobilize' : 'Watch mode'">
      <div>
        <h3>{{ vehicle().plateNo }}</h3>
        <p>{{ vehicle().make }} {{ vehicle().model }}</p>
      </div>
      @if (mode() === 'Immobilize') {
        <label class="tick">
          <input
            #switch
            type="checkbox"
            role="switch"
            [checked]="immobilizeSwitch()"
            [attr.aria-disabled]="isBusy()"
            (click)="blockWhileBusy($event)"
            (change)="switchImmobilizer(switch.checked)"
          />
          Engine immobilized
        </label>
      } @else {
        <label class="tick">
          <input
            #switch
            type="checkbox"
            role="switch"
            [checked]="watchSwitch()"
            [attr.aria-disabled]="isBusy()"
            (click)="blockWhileBusy($event)"
            (change)="switchWatchmode(switch.checked)"
          />
          Watch this vehicle
        </label>
        @if (watchedEvents(); as events) {
          <p>This vehicle is already watched for: {{ events }}. This switch replaces those settings.</p>
        }
      }
    </app-popup>
  `,
  styles: `
    h3 {
      font-size: var(--text-large);
      line-height: 28px;
      overflow-wrap: anywhere;
    }
    p {
      color: var(--ink-soft);
    }
  `,
})
export class ActionModePage {
  private readonly serverActions = inject(ServerActions);
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly fleetSession = inject(FleetSession);
  private readonly models = inject(DeviceModels);
  private readonly popup = inject(Popup);
  private readonly questions = inject(Questions);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly watchChanges = inject(WatchChanges);

  /** "Immobilize" shows the immobilizer switch. Any other value shows the watch mode switch. */
  readonly mode = input('Immobilize');
  /**
   * The vehicle's live record, despite the name. The popup sticks with this vehicle even if another one gets selected
   * elsewhere.
   */
  readonly vin = input.required<LiveRecord>();

  /** The vehicle's latest live record, because the one from the input may be stale. */
  protected readonly vehicle = computed(() => this.fleet.getRecord(this.vin().vin) ?? this.vin());
  private readonly isImmobilized = computed(() => Number(this.vehicle().lockstatus) === 1);
  /**
   * Whether the whole watch mode is on, which is stored as 1. Values such as "13" stand for individual events that
   * users choose on the settings page. Watching only for power cuts is stored as 1 too, so we can't tell the two apart.
   */
  private readonly isFullyWatched = computed(() => Number(this.vehicle().watchmode) === 1);

  /**
   * Comma-separated labels of the events chosen on the settings page. Empty if this popup's switch is on, because the
   * whole watch mode replaces those events.
   */
  protected readonly watchedEvents = computed(() => {
    // While we're switching the watch mode off, the vehicle's record still says that it's on.
    const isSwitchingOff = !this.watchSwitch() && this.isFullyWatched();
    if (this.watchSwitch() || isSwitchingOff) return '';
    const { watched } = parseWatchmode(this.vehicle().watchmode);
    return watchableEvents
      .filter(({ key }) => watched[key])
      .map(({ label }) => label)
      .join(', ');
  });

  /** Switch positions. Updated optimistically, and reset if the change fails. */
  protected readonly immobilizeSwitch = linkedSignal(this.isImmobilized);
  protected readonly watchSwitch = linkedSignal(this.isFullyWatched);
  /** Whether a change is in progress. */
  protected readonly isBusy = signal(false);

  /** Number of the latest immobilizer command. Lets us ignore late replies to earlier ones. */
  private newestCommandNumber = 0;

  /**
   * Ignores clicks on a switch while a change is in progress. We don't disable the switch, because it would lose the
   * focus.
   */
  protected blockWhileBusy(event: Event) {
    if (this.isBusy()) event.preventDefault();
  }

  protected async switchImmobilizer(on: boolean) {
    this.immobilizeSwitch.set(on);
    this.isBusy.set(true);
    const password = await this.confirmAndGetPassword(on ? 'Immobilize' : 'Release');
    const isConfirmed = password !== undefined;
    const succeeded = isConfirmed && (await this.sendCommand({ immobilize: on, password }));
    if (!succeeded) this.immobilizeSwitch.set(this.isImmobilized());
    this.isBusy.set(false);
  }

  protected async switchWatchmode(on: boolean) {
    this.watchSwitch.set(on);
    this.isBusy.set(true);
    const { vin } = this.vehicle();
    const watchmode = on ? 1 : 0;
    const sendChange = () => this.server.send(post('/device/updatewatchmode', undefined, { vin, value: watchmode }));
    const pendingChange = this.watchChanges.changeWatchmode(vin, watchmode, sendChange);
    const succeeded = await this.serverActions.withLoader(from(pendingChange));
    if (!succeeded) this.watchSwitch.set(this.isFullyWatched());
    this.isBusy.set(false);
  }

  /**
   * Asks the user to confirm the command, and returns the password to send with it. Returns `undefined` if the user
   * cancels or the password check fails.
   */
  private async confirmAndGetPassword(verb: 'Immobilize' | 'Release') {
    const action = `${verb} ${this.vehicle().plateNo}`;
    // Users who log in with a code sent to their phone have no password, so we only ask them to confirm.
    const accountIdSentAsPassword = this.session.passwordSubstitute();
    if (accountIdSentAsPassword) {
      const isConfirmed = await this.questions.ask({ header: verb, message: `${action}?`, okLabel: verb });
      return isConfirmed ? accountIdSentAsPassword : undefined;
    }
    const answers = await this.questions.ask({
      header: 'Enter Password!',
      message: action,
      password: { isCorrect: password => this.fleetSession.verifyPassword(password) },
    });
    return answers?.['password'];
  }

  /**
   * Sends the command to the device and tells the user how it went. Returns whether it succeeded before the timeout.
   */
  private async sendCommand({ immobilize, password }: { immobilize: boolean; password: string }) {
    const { imeiNo, make, model } = this.vehicle();
    const command = this.models.findCommand(model, immobilize ? 'immobilizeOn' : 'immobilizeOff');
    if (!command) {
      await this.dialogs.presentAlert('Alert', `${model ?? 'This device'} doesn't have immobilize option`, 'error');
      return false;
    }
    const commandNumber = ++this.newestCommandNumber;
    const body = { imeiNo, manufacturer: make, model, command, pass: password };
    const pendingReply = firstValueFrom(this.server.loadText(post(serverUrl('Admin', '/api/device/command'), body)));
    const { reply, isTimedOut } = await this.waitForReply(pendingReply);
    if (isTimedOut) {
      void pendingReply.then(lateReply => this.handleLateReply(lateReply, immobilize, commandNumber));
      await this.dialogs.presentAlert('No Reply', 'Please try after sometime.', 'error');
      // Keep the popup open so that the user can try again.
      return false;
    }
    const hasObeyed = await this.handleReply(reply, immobilize);
    await this.popup.close();
    return hasObeyed;
  }

  private waitForReply(pendingReply: Promise<string | null>) {
    const replyOutcome = from(pendingReply).pipe(map(reply => ({ reply, isTimedOut: false })));
    const timeoutOutcome = timer(replyTimeout).pipe(map(() => ({ reply: null, isTimedOut: true })));
    return this.serverActions.withLoader(race(replyOutcome, timeoutOutcome));
  }

  /** Tells the user how the command went, and returns whether it succeeded. */
  private async handleReply(reply: string | null, immobilize: boolean) {
    const error = this.findError(reply);
    if (error) {
      await this.dialogs.presentAlert('Error', error, 'error');
      return false;
    }
    this.storeLockStatus(immobilize);
    await this.dialogs.presentToast(this.getSuccessMessage(immobilize), 'success');
    return true;
  }

  /**
   * Handles a reply that arrives after the timeout. The user has already been told that the device didn't reply, so we
   * only need to correct that if the command succeeded.
   */
  private async handleLateReply(reply: string | null, immobilize: boolean, commandNumber: number) {
    const isOutdated = commandNumber !== this.newestCommandNumber;
    if (isOutdated || this.findError(reply)) return;
    this.storeLockStatus(immobilize);
    this.immobilizeSwitch.set(immobilize);
    const message = `${this.vehicle().plateNo} replied late. ${this.getSuccessMessage(immobilize)}`;
    await this.dialogs.presentToastwithmoretime(message, 'success');
  }

  private findError(reply: string | null) {
    const { model } = this.vehicle();
    const successTexts = this.models.findCommand(model, 'immobilizeSuccess') ?? [];
    return findReplyError(reply, model, Array.isArray(successTexts) ? successTexts : [successTexts]);
  }

  private storeLockStatus(isImmobilized: boolean) {
    this.selectedVehicle.update(this.vehicle().vin, { lockstatus: isImmobilized ? 1 : 0 });
  }

  private getSuccessMessage(isImmobilized: boolean) {
    if (this.vehicle().model === modelWithoutSuccessTexts) return 'Status of immobilize changed';
    return isImmobilized ? 'Vehicle immobilized sucessfully' : 'Vehicle immobilize off';
  }
}
