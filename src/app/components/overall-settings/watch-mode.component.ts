import { Component, computed, inject, signal } from '@angular/core';
import { firstValueFrom, from } from 'rxjs';
import { Answers } from '@app/blocks/answers';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { SwitchComponent } from '@app/blocks/settings/switch.component';
import { ChosenVehicle } from '@app/services/chosen-vehicle';
import { CommonService } from '@app/services/common.service';
import { LiveRecord } from '@app/services/live-record';
import { SettingsWay } from './settings-way';
import { readWatchmode, watchKinds, Watched, writeWatchmode } from './watchmode';

/** Which events of the chosen vehicle raise an alarm. */
@Component({
  selector: 'app-watch-mode',
  imports: [SettingGroupComponent, SwitchComponent],
  template: `
    <app-setting-group heading="Watch mode" note="Raises an alarm when one of these happens to the vehicle.">
      <app-switch label="Watch this vehicle" [on]="state().isOn" [change]="toggleWatchmode" />
      @for (kind of kinds; track kind.key) {
        <app-switch tick [label]="kind.label" [on]="state().watched[kind.key]" [change]="kind.change" />
      }
    </app-setting-group>
  `,
})
export class WatchModeComponent {
  private readonly answers = inject(Answers);
  private readonly chosen = inject(ChosenVehicle);
  private readonly common = inject(CommonService);
  private readonly way = inject(SettingsWay);

  protected readonly kinds = watchKinds.map(kind => ({
    ...kind,
    change: (on: boolean) => this.watchModeNeed({ [kind.key]: on }),
  }));

  /** The newest wish, until the server has answered it. */
  private readonly wish = signal<Pick<LiveRecord, 'vin' | 'watchmode'> | undefined>(undefined);
  private lastAnswer: Promise<unknown> = Promise.resolve();

  protected readonly state = computed(() => {
    const vehicle = this.chosen.now();
    const wish = this.wish();
    return readWatchmode(wish && wish.vin === vehicle?.vin ? wish.watchmode : vehicle?.watchmode);
  });

  protected readonly toggleWatchmode = (on: boolean) => {
    const isAccepted = (answer: string | null) => (answer?.length ?? 0) >= 2;
    return this.answers.behindLoader(from(this.change(on ? 1 : 0, on ? '1' : '0', isAccepted)));
  };

  private watchModeNeed(ticked: Partial<Watched>) {
    const digits = writeWatchmode({ ...this.state().watched, ...ticked });
    return this.change(digits, Number(digits), answer => answer !== null);
  }

  /** One request after another, so that the server ends with the newest wish. */
  private async change(
    watchmode: number | string,
    sent: number | '1' | '0',
    isAccepted: (answer: string | null) => boolean,
  ) {
    const vin = this.chosen.vin();
    if (!vin) return;
    const wish = { vin, watchmode };
    this.wish.set(wish);
    const answer = this.lastAnswer.then(() => firstValueFrom(this.way.updateWatchmode(vin, sent)));
    this.lastAnswer = answer;
    const accepted = isAccepted(await answer);
    if (accepted) this.chosen.change(vin, { watchmode });
    if (this.wish() === wish) this.wish.set(undefined);
    if (!accepted) await this.common.presentToast('Invalid credential');
  }
}
