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
import { readWatchmode, watchKinds } from '../overall-settings/watchmode';
import { refusalOf } from './device-reply';

const deviceLimit = 60_000;
const late = Symbol('late');

/** Immobilizes or releases one vehicle, or switches its watch mode. */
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
            [checked]="immobilized()"
            [attr.aria-disabled]="isBusy()"
            (click)="!isBusy() || $event.preventDefault()"
            (change)="immobilize(switch.checked)"
          />
          Engine immobilized
        </label>
      } @else {
        <label class="tick">
          <input
            #switch
            type="checkbox"
            role="switch"
            [checked]="watched()"
            [attr.aria-disabled]="isBusy()"
            (click)="!isBusy() || $event.preventDefault()"
            (change)="watch(switch.checked)"
          />
          Watch this vehicle
        </label>
        @if (watchedFor(); as kinds) {
          <p>This vehicle is already watched for: {{ kinds }}. This switch replaces those settings.</p>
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

  /** "Immobilize", or any other word for the watch mode. */
  readonly mode = input('Immobilize');
  /** The vehicle that is shown and acted on, whatever is chosen elsewhere meanwhile. */
  readonly vin = input.required<LiveRecord>();

  /** The same vehicle as it is now: it may have been chosen long ago. */
  protected readonly vehicle = computed(() => this.fleet.record(this.vin().vin) ?? this.vin());
  private readonly isImmobilized = computed(() => Number(this.vehicle().lockstatus) === 1);
  /** Several watched kinds, such as "13", are the settings' business and show as off here. */
  private readonly isWatched = computed(() => Number(this.vehicle().watchmode) === 1);

  protected readonly watchedFor = computed(() => {
    const { watched } = readWatchmode(this.vehicle().watchmode);
    // While it is being switched off, this switch still counts.
    const isOn = this.watched() || this.isWatched();
    const kinds = watchKinds.filter(({ key }) => !isOn && watched[key]);
    return kinds.map(({ label }) => label).join(', ');
  });

  /** The switches: what holds, or what is wanted until it is refused. */
  protected readonly immobilized = linkedSignal(this.isImmobilized);
  protected readonly watched = linkedSignal(this.isWatched);
  /** The switch keeps the keyboard meanwhile, which a disabled one would lose. */
  protected readonly isBusy = signal(false);

  private sent = 0;

  protected async immobilize(on: boolean) {
    this.immobilized.set(on);
    this.isBusy.set(true);
    const pass = await this.confirm(on ? 'Immobilize' : 'Release');
    const isDone = pass !== undefined && (await this.command(on, pass));
    if (!isDone) this.immobilized.set(this.isImmobilized());
    this.isBusy.set(false);
  }

  protected async watch(on: boolean) {
    this.watched.set(on);
    this.isBusy.set(true);
    const { vin } = this.vehicle();
    const watchmode = on ? 1 : 0;
    const request = () => this.server.reply(post('/device/updatewatchmode', undefined, { vin, value: watchmode }));
    const isDone = await this.serverActions.withLoader(from(this.watchChanges.change(vin, watchmode, request)));
    if (!isDone) this.watched.set(this.isWatched());
    this.isBusy.set(false);
  }

  /** Asks first, and tells the password that the command needs. */
  private async confirm(verb: string) {
    const what = `${verb} ${this.vehicle().plateNo}`;
    const standIn = this.session.passwordSubstitute();
    if (standIn) return (await this.questions.ask({ header: verb, message: `${what}?`, ok: verb })) && standIn;
    const typed = await this.questions.ask({
      header: 'Enter Password!',
      message: what,
      password: { isRight: password => this.fleetSession.verifyPassword(password) },
    });
    return typed?.['password'];
  }

  /** Sends the command and tells whether the device has obeyed; the user has seen the outcome by then. */
  private async command(immobilize: boolean, pass: string) {
    const { imeiNo, make, model } = this.vehicle();
    const command = this.models.command(model, immobilize ? 'immobilizeOn' : 'immobilizeOff');
    if (!command) {
      await this.dialogs.presentAlert('Alert', `${model ?? 'This device'} doesn't have immobilize option`, 'refusal');
      return false;
    }
    const sent = ++this.sent;
    const reply = firstValueFrom(
      this.server.text(
        post(serverUrl('Admin', '/api/device/command'), {
          imeiNo,
          manufacturer: make,
          model,
          command,
          pass,
        }),
      ),
    );
    const inTime = await this.serverActions.withLoader(
      race(reply, timer(deviceLimit).pipe(map((): typeof late => late))),
    );
    if (inTime === late) {
      void reply.then(answer => this.takeLate(answer, immobilize, sent));
      await this.dialogs.presentAlert('No Reply', 'Please try after sometime.', 'refusal');
      return false;
    }
    const refusal = this.judge(inTime);
    if (refusal) await this.dialogs.presentAlert('Error', refusal, 'refusal');
    else await this.dialogs.presentToast(this.obeyed(immobilize), 'success');
    await this.popup.close();
    return !refusal;
  }

  /** The engine may be blocked although nobody waits for the reply any more. */
  private async takeLate(reply: string | null, immobilize: boolean, sent: number) {
    if (sent !== this.sent || this.judge(reply)) return;
    const text = this.obeyed(immobilize);
    this.immobilized.set(immobilize);
    await this.dialogs.presentToastwithmoretime(`${this.vehicle().plateNo} has replied late. ${text}`, 'success');
  }

  private judge(reply: string | null) {
    const { model } = this.vehicle();
    const successes = this.models.command(model, 'immobilizeSuccess') ?? [];
    return refusalOf(reply, model, [successes].flat());
  }

  private obeyed(immobilize: boolean) {
    this.selectedVehicle.update(this.vehicle().vin, { lockstatus: immobilize ? 1 : 0 });
    if (this.vehicle().model === 'TK003') return 'Status of immobilize changed';
    return immobilize ? 'Vehicle immobilized sucessfully' : 'Vehicle immobilize off';
  }
}
