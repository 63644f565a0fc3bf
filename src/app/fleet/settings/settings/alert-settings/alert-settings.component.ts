import { Component, computed, inject, input, linkedSignal, untracked } from '@angular/core';
import { NEVER, of } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { anyNonError, noMessage, ServerActions } from '@app/blocks/server-actions';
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
import {
  AlertConfig,
  alertGroups,
  AlertSetting,
  AlertSwitch,
  findInvalidValue,
  toAlertSettings,
} from './alert-switches';

interface UserDetails {
  /** The e-mail address, despite the name. */
  fax?: string | null;
}

/**
 * Lets users turn alerts on and off, for one vehicle or for all. There's no "Save" button: each switch is saved as soon
 * as the user confirms the change.
 */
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

  private readonly isForAllVehicles = computed(() => this.scope() === 'All');
  /**
   * The vehicle whose settings we show. The server has no company-wide settings, so for "All" we show those of the
   * first vehicle, because all vehicles usually have the same ones. For "All", this is `undefined` until the fleet has
   * loaded.
   */
  private readonly shownVehicle = computed(() => {
    if (!this.isForAllVehicles()) return { vin: this.selectedVehicle.vin() };
    if (!this.fleet.loaded()) return undefined;
    const [firstVehicle] = untracked(this.fleet.records);
    return { vin: firstVehicle?.vin };
  });

  protected readonly alertConfigs = serverResource<AlertConfig[]>(() => {
    const vehicle = this.shownVehicle();
    if (!vehicle) return this.snapshot.failed() ? loadingFailed : stillLoading;
    if (!vehicle.vin) return undefined;
    const { companyId, userId } = this.session.user();
    return this.server.loadList(get('/device/bikeappalerts', { vin: vehicle.vin, compId: companyId, userId }));
  }, []);

  private readonly loadedSettings = computed(() => {
    // Read the vehicle too, so that switching vehicles resets the settings even if `alertConfigs` stays empty.
    this.shownVehicle();
    return toAlertSettings(this.alertConfigs.value());
  });
  protected readonly settings = linkedSignal(this.loadedSettings);
  /**
   * The settings as stored on the server. If the user edits a limit or time, it isn't saved until they next turn that
   * alert on or off.
   */
  private readonly savedSettings = linkedSignal(this.loadedSettings);

  private readonly profile = serverResource<UserDetails>(() => {
    const { companyId, userId: userName } = this.session.user();
    return this.server.loadRecordOrEmpty<UserDetails>(post('/user/getUserDetails', { companyId, userName }));
  }, {});

  /** Whether to show every type of alert. If the user has rights to specific types, we only show those. */
  private readonly showsAllAlerts = !alertGroups.some(({ switches }) =>
    switches.some(({ key }) => this.rights.can(key)),
  );

  protected readonly groups = alertGroups
    .map(group => ({
      ...group,
      switches: group.switches
        .filter(({ key }) => this.showsAllAlerts || this.rights.can(key))
        .map(alert => ({ ...alert, save: (on: boolean) => this.switchAlert(alert, on) })),
    }))
    .filter(({ switches }) => switches.length);

  protected readonly toNumberText = toNumberText;

  constructor() {
    guardUnsavedChanges({
      hasUnsavedChanges: () => JSON.stringify(this.settings()) !== JSON.stringify(this.savedSettings()),
    });
  }

  protected updateShownSetting(alertKey: string, changes: Partial<AlertSetting>) {
    this.settings.update(settings => ({ ...settings, [alertKey]: { ...settings[alertKey], ...changes } }));
  }

  private async switchAlert(alert: AlertSwitch, on: boolean) {
    const vehicles = this.isForAllVehicles() ? this.fleet.records() : [this.selectedVehicle.record()!];
    const errorMessage = this.findSwitchError(alert, on, vehicles);
    if (errorMessage) return this.dialogs.presentToast(errorMessage);

    const notificationChoice = await this.confirmSwitch(alert, on, vehicles[0].plateNo);
    if (!notificationChoice) return;
    const { wantsEmail, phoneNumber } = notificationChoice;
    // The e-mail address comes from the user's profile, so we can't go on until that has loaded.
    if (wantsEmail && !this.profile.loaded()) {
      this.profile.reload();
      return this.dialogs.presentNoResponse();
    }
    const email = wantsEmail ? this.profile.value().fax : undefined;
    // If the profile has no e-mail address, we still turn the alert on, but without e-mail notifications.
    const isEmailMissing = wantsEmail && !email;
    if (isEmailMissing) await this.dialogs.presentToast('Email Id not known add your email in your profile');
    const emailHintClosed = isEmailMissing ? this.dialogs.toastDismissed : Promise.resolve();

    const setting = { ...this.settings()[alert.key], on };
    const isSaved = await this.saveSetting({ alertKey: alert.key, setting, vehicles, email, phoneNumber });
    if (!isSaved) return;
    // A new toast would replace the one about the missing e-mail address, so wait until that one has closed.
    void emailHintClosed.then(() => this.dialogs.presentToast('Settings changed successfully', 'success'));
  }

  private findSwitchError(alert: AlertSwitch, on: boolean, vehicles: readonly LiveRecord[]) {
    if (!vehicles.length) {
      return this.fleet.loaded()
        ? 'There are no vehicles yet.'
        : 'Your vehicles have not been loaded yet. Please try again in a moment.';
    }

    const invalidValue = findInvalidValue(alert, { ...this.settings()[alert.key], on });
    if (!invalidValue) return undefined;
    return `Please enter the ${invalidValue === 'limit' ? 'limit' : 'time'} for "${alert.label}" first.`;
  }

  /**
   * Asks the user to confirm the change. When turning an alert on, the prompt also offers e-mail or SMS notifications.
   * Returns `undefined` if the user cancels.
   */
  private async confirmSwitch(alert: AlertSwitch, on: boolean, plateNo: string) {
    const canSendSms = alert.key === 'SOS' && !this.isForAllVehicles();
    const notificationInput = canSendSms ? phoneNumberInput : emailCheckbox;
    const inputValues = await this.questions.ask({
      ...buildChangeWarning(this.scope(), plateNo),
      inputs: on ? [notificationInput] : [],
    });
    if (!inputValues) return undefined;
    return {
      wantsEmail: isTicked(inputValues, emailCheckbox),
      phoneNumber: inputValues[phoneNumberInput.name]?.trim(),
    };
  }

  /**
   * Saves the setting and makes the server apply it. Returns whether the server confirmed both. If not, the user has
   * already seen an error message.
   */
  private async saveSetting(change: SettingChange) {
    const { alertKey, setting, vehicles } = change;
    const changesAllVehicles = this.isForAllVehicles();
    const request = post('/alert/automate/alertconfig', this.buildAlertConfig(change));
    const isSaved = await this.serverActions.submit(request, {
      successResponse: anyNonError(),
      noResponseMessage,
      showMessageAs: 'toast',
      isIdempotent: true,
    });
    const isApplied = isSaved && (await this.refreshServerCache(vehicles));
    if (!isApplied) return false;
    // The page may already show the settings of the next vehicle.
    const isShown = changesAllVehicles || vehicles[0].vin === this.shownVehicle()?.vin;
    if (!isShown) return true;

    this.updateShownSetting(alertKey, { on: setting.on });
    this.savedSettings.update(savedSettings => ({ ...savedSettings, [alertKey]: setting }));
    return true;
  }

  private buildAlertConfig({ alertKey, setting, vehicles, email, phoneNumber }: SettingChange) {
    const user = this.session.user();
    return {
      ...commonAlertConfig,
      ...user,
      branchId: user.companyId,
      vehicleDatas: vehicles.map(({ vin, plateNo }) => ({ vin, plateNo })),
      alerttype: alertKey,
      status: toFlag(setting.on),
      range: setting.limit || '0',
      interval: `${Math.trunc(Number(setting.interval))}#Minutes`,
      throughEmail: toFlag(!!email),
      email: email || undefined,
      throughSMS: toFlag(!!phoneNumber),
      mobile: phoneNumber || undefined,
    };
  }

  /** Makes the server reload the alert settings. Until then, it keeps using its cached copy. */
  private refreshServerCache(vehicles: readonly LiveRecord[]) {
    const request = post(serverUrl('Admin', '/api/alerts/config'), this.buildCacheCommand(vehicles));
    return this.serverActions.submit(request, {
      successResponse: { Done: noMessage },
      refusalMessages: 'The alert may not have been changed. Please try again.',
      noResponseMessage,
      showMessageAs: 'toast',
      loader: false,
      isIdempotent: true,
    });
  }

  private buildCacheCommand(vehicles: readonly LiveRecord[]) {
    if (this.isForAllVehicles()) return { vin: '', method: 'alertconfigCompanyCache', ...this.session.user() };
    const [onlyVehicle] = vehicles;
    return { vin: onlyVehicle.vin, method: 'alertconfigCache' };
  }
}

interface SettingChange {
  alertKey: string;
  setting: AlertSetting;
  vehicles: readonly LiveRecord[];
  /** Address for e-mail notifications. Without one, none are sent. */
  email?: string | null;
  /** Phone number for SMS notifications. Without one, none are sent. */
  phoneNumber?: string;
}

/**
 * Values that are the same for every alert. Alerts are active around the clock, every day of the week, and send a push
 * notification to the app.
 */
const commonAlertConfig = {
  validity: '2',
  time: '0:00_23:59',
  days: 'Sun#Mon#Tue#Wed#Thu#Fri#Sat',
  push: '1',
  throughSMS1: '0',
  throughEmail1: '0',
};
const toFlag = (isOn: boolean) => (isOn ? '1' : '0');

/** Emits `null`, which puts a resource into its failed state. */
const loadingFailed = of(null);
/** Never emits, which keeps a resource in its loading state. */
const stillLoading = NEVER;

const noResponseMessage = 'The alert may not have been changed: the server did not answer. Please try again.';

const emailCheckbox = {
  type: 'checkbox',
  name: 'email notification',
  label: 'Email notification',
  value: 'emailEnable',
} as const;

/**
 * Whether the user has ticked a checkbox. We look for its value, because `inputValues` isn't keyed by checkbox name.
 */
const isTicked = (inputValues: Record<string, string>, checkbox: { value: string }) =>
  Object.values(inputValues).includes(checkbox.value);

const phoneNumberInput = {
  type: 'tel',
  name: 'Phone number',
  label: 'Phone number',
  placeholder: 'Enter Phone number to get SMS',
} as const;
