import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { firstValueFrom, from, map, race, timer } from 'rxjs';
import { Answers } from '@app/blocks/answers';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popups } from '@app/blocks/popup/popups';
import { Questions } from '@app/blocks/questions';
import { AjaxService } from '@app/services/server/ajax.service';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { CommonService } from '@app/services/common.service';
import { FleetSession } from '@app/services/session/fleet-session';
import { LiveFleet } from '@app/services/live/live-fleet';
import { LiveRecord } from '@app/services/live/live-record';
import { WatchChanges } from '@app/services/live/watch-changes';
import { environment } from '@env/environment';
import { refusalOf } from './device-reply';

const deviceLimit = 60_000;
const late = Symbol('late');

/** Immobilizes or releases one vehicle, or switches its watch mode. */
@Component({
  selector: 'app-action-mode',
  imports: [IonToggle, PopupComponent],
  template: `
    <app-popup narrow [heading]="mode() === 'Immobilize' ? 'Immobilize' : 'Watch mode'">
      <div>
        <h3>{{ vin().plateNo }}</h3>
        <p>{{ vin().make }} {{ vin().model }}</p>
      </div>
      @if (mode() === 'Immobilize') {
        <ion-toggle
          justify="space-between"
          [checked]="immobilizeStatus()"
          [disabled]="isBusy()"
          (ionChange)="presentAlertPrompt($event.detail.checked)"
        >
          Engine immobilized
        </ion-toggle>
      } @else {
        <ion-toggle
          justify="space-between"
          [checked]="watchStatus()"
          [disabled]="isBusy()"
          (ionChange)="toggleWatchmode($event.detail.checked)"
        >
          Watch this vehicle
        </ion-toggle>
      }
    </app-popup>
  `,
  styles: `
    h3 {
      font-size: 20px;
      line-height: 28px;
      overflow-wrap: anywhere;
    }
    p {
      color: var(--ink-soft);
    }
    ion-toggle {
      padding: 8px 0;
    }
  `,
})
export class ActionModePage {
  private readonly ajax = inject(AjaxService);
  private readonly answers = inject(Answers);
  private readonly chosen = inject(ChosenVehicle);
  private readonly common = inject(CommonService);
  private readonly fleet = inject(LiveFleet);
  private readonly fleetSession = inject(FleetSession);
  private readonly popups = inject(Popups);
  private readonly questions = inject(Questions);
  private readonly watchChanges = inject(WatchChanges);

  /** "Immobilize", or any other word for the watch mode. */
  readonly mode = input('Immobilize');
  /** The vehicle that is shown and acted on, whatever is chosen elsewhere meanwhile. */
  readonly vin = input.required<LiveRecord>();

  /** The vehicle may have been chosen long ago. */
  private readonly now = computed(() => this.fleet.record(this.vin().vin) ?? this.vin());
  private readonly isImmobilized = computed(() => Number(this.now().lockstatus) === 1);
  /** Several watched kinds, such as "13", are the settings' business and show as off here. */
  private readonly isWatched = computed(() => Number(this.now().watchmode) === 1);

  /** The switches: what holds, or what is wanted until it is refused. */
  protected readonly immobilizeStatus = linkedSignal(this.isImmobilized);
  protected readonly watchStatus = linkedSignal(this.isWatched);
  protected readonly isBusy = signal(false);

  private sent = 0;

  protected async presentAlertPrompt(immobilize: boolean) {
    this.immobilizeStatus.set(immobilize);
    this.isBusy.set(true);
    const typed = await this.questions.ask({
      header: 'Enter Password!',
      message: `${immobilize ? 'Immobilize' : 'Release'} ${this.vin().plateNo}`,
      inputs: [{ name: 'Password', type: 'password', placeholder: 'Password' }],
    });
    const pass = typed?.['Password'] ?? '';
    const isDone =
      typed && (await this.fleetSession.verifyPassword(pass)) && (await this.conformPass(immobilize, pass));
    if (!isDone) this.immobilizeStatus.set(this.isImmobilized());
    this.isBusy.set(false);
  }

  protected async toggleWatchmode(watch: boolean) {
    this.watchStatus.set(watch);
    this.isBusy.set(true);
    const { vin } = this.vin();
    const watchmode = watch ? 1 : 0;
    const query = `vin=${encodeURIComponent(vin)}&value=${watchmode}`;
    const request = () =>
      this.ajax.ajaxPostMethodWithoutData(`${environment.serverUrl.web}/device/updatewatchmode?${query}`);
    const isDone = await this.answers.behindLoader(from(this.watchChanges.change(vin, watchmode, request)));
    if (!isDone) this.watchStatus.set(this.isWatched());
    this.isBusy.set(false);
  }

  /** Sends the command and tells whether the device has obeyed; the user has seen the outcome by then. */
  private async conformPass(immobilize: boolean, pass: string) {
    const { imeiNo, make, model } = this.vin();
    const command = this.common.commandsBasedOnModel(model, immobilize ? 'immobilizeOn' : 'immobilizeOff');
    if (!command) {
      await this.common.presentAlert('Alert', `${model} doesn't have immobilize option`);
      return false;
    }
    const sent = ++this.sent;
    const reply = firstValueFrom(
      this.ajax.ajaxPostWithString(`${environment.serverUrl.Admin}/api/device/command`, {
        imeiNo,
        manufacturer: make,
        model,
        command,
        pass,
      }),
    );
    const inTime = await this.answers.behindLoader(race(from(reply), timer(deviceLimit).pipe(map(() => late))));
    if (inTime === late) {
      void reply.then(answer => this.takeLate(answer, immobilize, sent));
      await this.common.presentAlert('No Reply', 'Please try after sometime.');
      return false;
    }
    const refusal = this.judge(inTime as string | null);
    if (refusal) await this.common.presentAlert('Error', refusal);
    else await this.common.presentToast(this.obeyed(immobilize));
    await this.popups.close();
    return !refusal;
  }

  /** The engine may be blocked although nobody waits for the reply any more. */
  private async takeLate(reply: string | null, immobilize: boolean, sent: number) {
    if (sent !== this.sent || this.judge(reply)) return;
    const text = this.obeyed(immobilize);
    this.immobilizeStatus.set(immobilize);
    await this.common.presentToastwithmoretime(`${this.vin().plateNo} has replied late. ${text}`);
  }

  private judge(reply: string | null) {
    const { model } = this.vin();
    const successes = this.common.commandsBasedOnModel(model, 'immobilizeSuccess') ?? [];
    return refusalOf(reply, model, [successes].flat());
  }

  private obeyed(immobilize: boolean) {
    this.chosen.change(this.vin().vin, { lockstatus: immobilize ? 1 : 0 });
    if (this.vin().model === 'TK003') return 'Status of immobilize changed';
    return immobilize ? 'Vehicle immobilized sucessfully' : 'Vehicle immobilize off';
  }
}
