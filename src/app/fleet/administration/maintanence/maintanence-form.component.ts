import { Component, computed, inject, input, untracked } from '@angular/core';
import { from, map, of } from 'rxjs';
import { Editable, ifExisting, recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toDateFieldValue } from '@app/services/dates';
import { serverResource, mapResource } from '@app/services/server-resource';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { LiveFleet } from '@app/services/live/live-fleet';
import { Preferences } from '@app/services/server/preferences';
import { post } from '@app/services/server/request';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import {
  alertTypes,
  createReminderDeletion,
  deletionQuestion,
  hasProvider,
  includesEmail,
  isRenewalType,
  joinEmails,
  Reminder,
  splitEmails,
} from './reminder';

/** Form to add or edit a reminder for a vehicle. */
@Component({
  selector: 'app-maintanence-form',
  imports: [recordParts],
  template: `
    @let entries = reminder.entries;
    <app-record-form popup noun="reminder" [subject]="reminder.editedRecord()?.plateNo" [record]="reminder">
      <app-choice-field label="Vehicle" [choices]="plateNumbers" [formField]="entries.plateNo" />
      <app-choice-field label="Alert type" [choices]="availableTypes()" [formField]="entries.alertType" />
      <app-input label="ID number" [formField]="entries.idNumber" />
      @if (hasProvider(entries.alertType().value())) {
        <app-input label="Provider" [formField]="entries.provider" />
      }
      <app-input label="Valid from" type="date" [formField]="entries.validFrom" />
      <app-input label="Valid till" type="date" [formField]="entries.validTill" />
      <app-input label="First e-mail" type="email" [formField]="entries.email1" (input)="updateEmailNotification()" />
      <app-input label="Second e-mail" type="email" [formField]="entries.email2" (input)="updateEmailNotification()" />
      <app-input label="Description" [lines]="2" [formField]="entries.description" />
      @if (canSendEmail() && !notificationChannels.loading()) {
        <label><input type="checkbox" [formField]="entries.notifyByEmail" /> Notify by e-mail too</label>
      }
    </app-record-form>
  `,
})
export class MaintanenceFormComponent {
  private readonly fleet = inject(LiveFleet);
  private readonly preferences = inject(Preferences);
  private readonly rights = inject(Rights);
  private readonly session = inject(Session);
  private readonly snapshot = inject(FleetSnapshot);

  /** The reminder to edit. Not set when adding a new one. */
  readonly value = input<Editable<Reminder>>();

  /**
   * Loads the fleet if it's missing, e.g. after a page reload. The form needs it for the list of vehicles, and to look
   * up the selected vehicle's VIN when saving.
   */
  private readonly fleetResource = serverResource(() => {
    if (untracked(this.fleet.loaded)) return of(true);
    // Emitting `null` marks the resource as failed.
    return from(this.snapshot.refresh()).pipe(map(isRefreshed => isRefreshed || null));
  }, false);
  protected readonly plateNumbers = mapResource(this.fleetResource, () =>
    untracked(this.fleet.records).map(({ plateNo }) => plateNo),
  );

  protected readonly reminder = recordForm({
    waitFor: this.fleetResource,
    editedRecord: () => ifExisting(this.value()),
    defaults: () => ({
      plateNo: '',
      alertType: '',
      idNumber: '',
      provider: '',
      validFrom: '',
      validTill: '',
      description: '',
      email1: '',
      email2: '',
      notifyByEmail: false,
    }),
    fromRecord: ({ type, subject, content, fromDate, toDate, emailId, notificationType }) => ({
      alertType: type,
      idNumber: subject,
      provider: content,
      validFrom: toDateFieldValue(fromDate),
      validTill: toDateFieldValue(toDate),
      ...splitEmails(emailId),
      notifyByEmail: notificationType?.split('#').includes('email') ?? false,
    }),
    optionalFields: [
      'idNumber',
      'provider',
      'validFrom',
      'validTill',
      'description',
      'email1',
      'email2',
      'notifyByEmail',
    ],
    request: (formValue, editedReminder) => {
      const { companyId, userId } = this.session.user();
      const record = {
        eventId: String(editedReminder?.eventId ?? ''),
        methodOf: editedReminder ? 'edit' : 'new',
        companyID: companyId,
        branchID: userId,
        // When editing, fall back to the reminder's own VIN, in case its vehicle is temporarily missing from the fleet.
        vin: this.fleet.findByPlate(formValue.plateNo)?.vin ?? editedReminder?.vin,
        type: formValue.alertType,
        subject: formValue.idNumber,
        content: formValue.provider,
        fromDate: formValue.validFrom,
        toDate: formValue.validTill,
        description: formValue.description,
        // We send the same value for every reminder.
        alertBy: '7',
        emailId: joinEmails(formValue.email1, formValue.email2),
        noficationBy: formValue.notifyByEmail ? 'push#email' : 'push',
      };
      return post('/device/maintenance', record, { type: isRenewalType(formValue.alertType) ? 'renewal' : 'service' });
    },
    successResponse: {
      success: 'Added successfully',
      update: 'Updated successfully',
      updated: 'Updated successfully',
    },
    refusalMessages: 'Check the values',
    showMessageAs: 'toast',
    removal: {
      when: () => this.rights.can('Delete'),
      confirmation: deletionQuestion,
      deletion: createReminderDeletion(),
    },
  });
  protected readonly hasProvider = hasProvider;
  /** The type of an existing reminder can't be changed. */
  protected readonly availableTypes = computed(() => {
    const editedReminder = this.reminder.editedRecord();
    return editedReminder ? [editedReminder.type] : alertTypes;
  });

  protected readonly notificationChannels = serverResource(() => this.preferences.loadChoices('Notification1'), []);
  protected readonly canSendEmail = computed(() => includesEmail(this.notificationChannels.value()));

  /**
   * Ticks "Notify by e-mail too" when the user enters an address, provided the company has e-mail notifications.
   * Unticks it once both address fields are empty.
   */
  protected updateEmailNotification() {
    const { notifyByEmail, email1, email2 } = this.reminder.entries;
    const hasAddress = !!email1().value() || !!email2().value();
    notifyByEmail().value.set(this.canSendEmail() && hasAddress);
  }
}
