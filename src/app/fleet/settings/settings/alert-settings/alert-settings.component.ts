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
  /** The e-mail address. */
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

  private readonly isForAllVehicles = computed(() => this.scope() === 'All');
  /**
   * The vehicle whose settings are shown, or `undefined` while the fleet loads. The server has no settings for a
   * company, so the settings of its first vehicle are shown: usually, all vehicles have the same.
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
    // Depend on the vehicle too, so that the settings are reset even if the next vehicle has the same (empty) list.
    this.shownVehicle();
    return toAlertSettings(this.alertConfigs.value());
  });
  protected readonly settings = linkedSignal(this.loadedSettings);
  /** The settings on the server. A new limit or time is saved only when the user next turns its alert on or off. */
  private readonly savedSettings = linkedSignal(this.loadedSettings);

  private readonly profile = serverResource<UserDetails>(() => {
    const { companyId, userId: userName } = this.session.user();
    return this.server.loadRecordOrEmpty<UserDetails>(post('/user/getUserDetails', { companyId, userName }));
  }, {});

  /** Whether to show all types of alerts. If the user's rights contain any of them, only those are shown. */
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
    // Without the profile, the user's e-mail address is unknown.
    if (wantsEmail && !this.profile.loaded()) {
      this.profile.reload();
      return this.dialogs.presentNoResponse();
    }
    const email = wantsEmail ? this.profile.value().fax : undefined;
    // Without an address, the alert is still switched on, but doesn't send e-mails.
    const isEmailMissing = wantsEmail && !email;
    if (isEmailMissing) await this.dialogs.presentToast('Email Id not known add your email in your profile');
    const emailHintClosed = isEmailMissing ? this.dialogs.toastDismissed : Promise.resolve();

    const setting = { ...this.settings()[alert.key], on };
    const isSaved = await this.saveSetting({ alertKey: alert.key, setting, vehicles, email, phoneNumber });
    if (!isSaved) return;
    // Wait for the hint about the missing e-mail address to close, because a new toast would replace it.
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
   * Asks for confirmation, and if the alert is switched on, also how to notify the user. Returns `undefined` if the
   * user cancels.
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

  /** Returns whether the server has saved the setting and applies it. If not, a message has already been shown. */
  private async saveSetting(change: SettingChange) {
    const { alertKey, setting, vehicles } = change;
    const request = post('/alert/automate/alertconfig', this.buildAlertConfig(change));
    const isSaved = await this.serverActions.submit(request, {
      successResponse: anyNonError(),
      noResponseMessage,
      showMessageAs: 'toast',
      isIdempotent: true,
    });
    const isApplied = isSaved && (await this.refreshServerCache(vehicles));
    if (!isApplied) return false;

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

  /** Makes the server apply the new configuration. Until then, it uses the cached one. */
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
  /** Address for notifications by e-mail. Without it, none are sent. */
  email?: string | null;
  /** Number for notifications by SMS. Without it, none are sent. */
  phoneNumber?: string;
}

/**
 * Values that are the same for all alerts. Every alert works at any time of every day, and sends a notification to the
 * app.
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

/** A resource shows an error if its request emits `null`. */
const loadingFailed = of(null);
/** A resource shows its loading indicator until its request emits something. */
const stillLoading = NEVER;

const noResponseMessage = 'The alert may not have been changed: the server did not answer. Please try again.';

const emailCheckbox = {
  type: 'checkbox',
  name: 'email notification',
  label: 'Email notification',
  value: 'emailEnable',
} as const;

/**
 * Whether the user has ticked a checkbox. Looks for the checkbox's value, because the keys of `inputValues` aren't the
 * names of the checkboxes.
 */
const isTicked = (inputValues: Record<string, string>, checkbox: { value: string }) =>
  Object.values(inputValues).includes(checkbox.value);

const phoneNumberInput = {
  type: 'tel',
  name: 'Phone number',
  label: 'Phone number',
  placeholder: 'Enter Phone number to get SMS',
} as const;
