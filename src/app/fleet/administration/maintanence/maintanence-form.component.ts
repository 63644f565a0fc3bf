import { Component, computed, inject, input, untracked } from '@angular/core';
import { from, map, of } from 'rxjs';
import { Editable, ifEditable, recordForm } from '@app/blocks/record-form/record-form';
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
  deletionQuestion,
  hasProvider,
  haveEmail,
  isRenewal,
  joinEmails,
  Reminder,
  reminderDeletion,
  splitEmails,
} from './reminder';

/** Form to add or edit a reminder for a vehicle. */
@Component({
  selector: 'app-maintanence-form',
  imports: [recordParts],
  template: `
    @let entries = reminder.entries;
    <app-record-form popup noun="reminder" [subject]="reminder.editedRecord()?.plateNo" [record]="reminder">
      <app-choice-field label="Vehicle" [choices]="plates" [formField]="entries.plateNo" />
      <app-choice-field label="Alert type" [choices]="types()" [formField]="entries.alertType" />
      <app-input label="ID number" [formField]="entries.idNumber" />
      @if (hasProvider(entries.alertType().value())) {
        <app-input label="Provider" [formField]="entries.provider" />
      }
      <app-input label="Valid from" type="date" [formField]="entries.validFrom" />
      <app-input label="Valid till" type="date" [formField]="entries.validTill" />
      <app-input label="First e-mail" type="email" [formField]="entries.email1" (input)="notifyByEmail()" />
      <app-input label="Second e-mail" type="email" [formField]="entries.email2" (input)="notifyByEmail()" />
      <app-input label="Description" [lines]="2" [formField]="entries.description" />
      @if (canSendEmail() && !channels.loading()) {
        <label><input type="checkbox" [formField]="entries.email" /> Notify by e-mail too</label>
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

  readonly value = input<Editable<Reminder>>();

  /** After a reload, the fleet has to load first. Without it, an edited reminder would lose its vehicle. */
  private readonly vehicles = serverResource(
    () =>
      untracked(this.fleet.loaded)
        ? of(true)
        : from(this.snapshot.refresh()).pipe(map(isAnswered => isAnswered || null)),
    false,
  );
  protected readonly plates = mapResource(this.vehicles, () =>
    untracked(this.fleet.records).map(({ plateNo }) => plateNo),
  );

  protected readonly reminder = recordForm({
    waitFor: this.vehicles,
    record: () => ifEditable(this.value()),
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
      email: false,
    }),
    fromRecord: ({ type, subject, content, fromDate, toDate, emailId, notificationType }) => ({
      alertType: type,
      idNumber: subject,
      provider: content,
      validFrom: toDateFieldValue(fromDate),
      validTill: toDateFieldValue(toDate),
      ...splitEmails(emailId),
      email: notificationType?.split('#').includes('email') ?? false,
    }),
    optional: ['idNumber', 'provider', 'validFrom', 'validTill', 'description', 'email1', 'email2', 'email'],
    request: (entries, edited) => {
      const { companyId, userId } = this.session.user();
      const record = {
        eventId: String(edited?.eventId ?? ''),
        methodOf: edited ? 'edit' : 'new',
        companyID: companyId,
        branchID: userId,
        // The reminder's vehicle may be temporarily missing in the fleet.
        vin: this.fleet.findByPlate(entries.plateNo)?.vin ?? edited?.vin,
        type: entries.alertType,
        subject: entries.idNumber,
        content: entries.provider,
        fromDate: entries.validFrom,
        toDate: entries.validTill,
        description: entries.description,
        alertBy: '7',
        emailId: joinEmails(entries.email1, entries.email2),
        noficationBy: entries.email ? 'push#email' : 'push',
      };
      return post('/device/maintenance', record, { type: isRenewal(entries.alertType) ? 'renewal' : 'service' });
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
      deletion: reminderDeletion(),
    },
  });
  protected readonly hasProvider = hasProvider;
  protected readonly types = computed(() => {
    const edited = this.reminder.editedRecord();
    return edited ? [edited.type] : alertTypes;
  });

  protected readonly channels = serverResource(() => this.preferences.loadChoices('Notification1'), []);
  protected readonly canSendEmail = computed(() => haveEmail(this.channels.value()));

  /** Typing an e-mail address also turns on notifications by e-mail. */
  protected notifyByEmail() {
    const { email, email1, email2 } = this.reminder.entries;
    email().value.set(this.canSendEmail() && !!(email1().value() || email2().value()));
  }
}
