import { Component, computed, inject, input, linkedSignal, untracked } from '@angular/core';
import { NEVER, of } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions, anyNonError } from '@app/blocks/server-actions';
import { toNumberText } from '@app/blocks/form/numbers';
import { guardUnsavedChanges } from '@app/blocks/unsaved-page-changes';
import { Questions } from '@app/blocks/questions';
import { SettingGroupComponent } from '@app/blocks/settings/setting-group.component';
import { SwitchComponent } from '@app/blocks/settings/switch.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { Dialogs } from '@app/services/dialogs';
import { serverResource } from '@app/services/server-resource';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { LiveFleet } from '@app/services/live/live-fleet';
import { LiveRecord } from '@app/services/live/live-record';
import { get, serverUrl, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { buildChangeWarning } from '@app/components/change-warning';
import { AlertConfig, alertGroups, AlertSetting, AlertSwitch, missingValue, readAlertConfig } from './alert-switches';

/** The server stores the user's e-mail address in the field `fax`. */
interface UserDetails {
  fax?: string | null;
}

/** Turns types of alerts on and off, for one vehicle or for all. Every switch is saved immediately. */
@Component({
  selector: 'app-alert-settings',
  imports: [ResourceStatusComponent, SettingGroupComponent, SwitchComponent],
  templateUrl: './alert-settings.component.html',
  styleUrl: './alert-settings.component.css',
})
export class AlertSettingsComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly questions = inject(Questions);
  private readonly rights = inject(Rights);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly snapshot = inject(FleetSnapshot);

  /** "All" for the whole company. Any other value means the selected vehicle. */
  readonly scope = input.required<string>();

  private readonly isCompany = computed(() => this.scope() === 'All');
  /**
   * The vehicle whose settings are shown, or `undefined` while the fleet loads. The server has no settings for a
   * company, so the settings of its first vehicle are shown: usually, all vehicles have the same.
   */
  private readonly shown = computed(() => {
    if (!this.isCompany()) return { vin: this.selectedVehicle.vin() };
    return this.fleet.loaded() ? { vin: untracked(this.fleet.records)[0]?.vin } : undefined;
  });

  protected readonly configured = serverResource<AlertConfig[]>(() => {
    const shown = this.shown();
    if (!shown) return this.snapshot.failed() ? of(null) : NEVER;
    const { companyId: compId, userId } = this.session.user();
    const query = { vin: shown.vin, compId, userId };
    return shown.vin ? this.server.loadList(get('/device/bikeappalerts', query)) : undefined;
  }, []);

  private readonly loaded = computed(() => {
    // Depend on the vehicle too, so that the settings are reset even if the next vehicle has the same (empty) list.
    this.shown();
    return readAlertConfig(this.configured.value());
  });
  protected readonly settings = linkedSignal(this.loaded);
  /** The settings on the server. A limit or time that the user enters is saved with the next use of its switch. */
  private readonly saved = linkedSignal(this.loaded);

  private readonly profile = serverResource<UserDetails>(() => {
    const { companyId, userId: userName } = this.session.user();
    return this.server.loadRecordOrEmpty<UserDetails>(post('/user/getUserDetails', { companyId, userName }));
  }, {});

  /** Whether to show all types of alerts. If the user's rights contain any of them, only those are shown. */
  private readonly offersAll = !alertGroups.some(({ switches }) => switches.some(({ key }) => this.rights.can(key)));

  protected readonly groups = alertGroups
    .map(group => ({
      ...group,
      switches: group.switches
        .filter(({ key }) => this.offersAll || this.rights.can(key))
        .map(alert => ({ ...alert, change: (on: boolean) => this.change(alert, on) })),
    }))
    .filter(({ switches }) => switches.length);

  protected readonly numberText = toNumberText;

  constructor() {
    guardUnsavedChanges({ hasUnsavedChanges: () => JSON.stringify(this.settings()) !== JSON.stringify(this.saved()) });
  }

  protected enter(key: string, value: Partial<AlertSetting>) {
    this.settings.update(settings => ({ ...settings, [key]: { ...settings[key], ...value } }));
  }

  private async change(alert: AlertSwitch, on: boolean) {
    const vehicles = this.isCompany() ? this.fleet.records() : [this.selectedVehicle.record()!];
    if (!vehicles.length) {
      return this.dialogs.presentToast(
        this.fleet.loaded()
          ? 'There are no vehicles yet.'
          : 'Your vehicles have not been loaded yet. Please try again in a moment.',
      );
    }
    const missing = missingValue(alert, { ...this.settings()[alert.key], on });
    if (missing) {
      return this.dialogs.presentToast(
        `Please enter the ${missing === 'limit' ? 'limit' : 'time'} for "${alert.label}" first.`,
      );
    }
    const answer = await this.questions.ask({
      ...buildChangeWarning(this.scope(), vehicles[0].plateNo),
      inputs: on ? [alert.key === 'SOS' && !this.isCompany() ? phoneNumber : emailNotification] : [],
    });
    if (!answer) return;
    const wantsEmail = Object.values(answer).includes(emailNotification.value);
    if (wantsEmail && !this.profile.loaded()) {
      this.profile.reload();
      return this.dialogs.presentNoResponse();
    }
    const email = wantsEmail ? this.profile.value().fax : undefined;
    let hintDismissed: Promise<unknown> = Promise.resolve();
    if (wantsEmail && !email) {
      await this.dialogs.presentToast('Email Id not known add your email in your profile');
      hintDismissed = this.dialogs.toastDismissed;
    }
    const sent = { ...this.settings()[alert.key], on };
    const config = this.buildConfig(alert.key, on, vehicles, email, answer[phoneNumber.name]?.trim());
    const isSaved = await this.serverActions.submit(post('/alert/automate/alertconfig', config), {
      successResponse: anyNonError(),
      noResponseMessage: noResponseMessage,
      showMessageAs: 'toast',
      safeToRepeat: true,
    });
    if (!isSaved || !(await this.refreshCache(vehicles[0].vin))) return;
    this.enter(alert.key, { on });
    this.saved.update(saved => ({ ...saved, [alert.key]: sent }));
    // Wait until the toast about the missing e-mail address has closed, because a new toast would replace it.
    void hintDismissed.then(() => this.dialogs.presentToast('Settings changed successfully', 'success'));
  }

  private buildConfig(type: string, on: boolean, vehicles: LiveRecord[], email?: string | null, mobile?: string) {
    const { limit, interval } = this.settings()[type];
    return {
      validity: '2',
      time: '0:00_23:59',
      ...this.session.user(),
      branchId: this.session.user().companyId,
      status: on ? '1' : '0',
      alerttype: type,
      push: '1',
      interval: `${Math.trunc(Number(interval))}#Minutes`,
      range: limit || '0',
      throughSMS: mobile ? '1' : '0',
      throughSMS1: '0',
      throughEmail: email ? '1' : '0',
      throughEmail1: '0',
      days: 'Sun#Mon#Tue#Wed#Thu#Fri#Sat',
      ...(email && { email }),
      ...(mobile && { mobile }),
      vehicleDatas: vehicles.map(({ vin, plateNo }) => ({ vin, plateNo })),
    };
  }

  /** Makes the server apply the new configuration. Until then, it uses the cached one. */
  private refreshCache(vin: string) {
    const body = this.isCompany()
      ? { vin: '', method: 'alertconfigCompanyCache', ...this.session.user() }
      : { vin, method: 'alertconfigCache' };
    return this.serverActions.submit(post(serverUrl('Admin', '/api/alerts/config'), body), {
      successResponse: { Done: '' },
      refusalMessages: notChangedText,
      noResponseMessage: noResponseMessage,
      showMessageAs: 'toast',
      loader: false,
      safeToRepeat: true,
    });
  }
}

const noResponseMessage = 'The alert may not have been changed: the server did not answer. Please try again.';
const notChangedText = 'The alert may not have been changed. Please try again.';

const emailNotification = {
  type: 'checkbox',
  name: 'email notification',
  label: 'Email notification',
  value: 'emailEnable',
} as const;

const phoneNumber = {
  type: 'tel',
  name: 'Phone number',
  label: 'Phone number',
  placeholder: 'Enter Phone number to get SMS',
} as const;
