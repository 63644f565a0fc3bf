import { Component, computed, inject, input } from '@angular/core';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { listResource, mapResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { splitList, findChoiceText } from '@app/services/server/choices';
import { Session } from '@app/services/session/session';
import { getSchoolIds } from '../../school';
import { AlertSubscription, AlertType } from '../student';
import { refusalOptions } from '../refusal-options';
import { createAlertModeChoices, studentDetailsResource, createNamedChoices, getStudentName } from '../student-choices';
import { TickListComponent } from '../tick-list.component';

/** Form for choosing which alerts a student's parent receives, and how they're sent. */
@Component({
  selector: 'app-add-alerts',
  imports: [recordParts, TickListComponent],
  template: `
    @let entries = subscriptionForm.entries;
    <app-record-form popup [heading]="'Alerts about ' + name()" [record]="subscriptionForm">
      <app-choice-field
        label="Alert mode"
        [choices]="alertModes.ids"
        [textOf]="alertModes.getName"
        [formField]="entries.alertMode"
      />
      <app-tick-list
        label="Alerts"
        [choices]="alertTypes.ids.value()"
        [textOf]="alertTypes.getName"
        [formField]="entries.alertList"
      />
    </app-record-form>
  `,
})
export class AddAlertsComponent {
  private readonly schoolIds = getSchoolIds(inject(Session).user());

  /** The student's ID. */
  readonly value = input.required<string>();

  protected readonly alertModes = createAlertModeChoices();
  private readonly listedAlertTypes = listResource<AlertType>(() => get('/report/getAlerttype'));
  protected readonly alertTypes = createNamedChoices(this.listedAlertTypes, ({ key, ...otherFields }) => ({
    id: key,
    name: findChoiceText(otherFields),
  }));

  private readonly details = studentDetailsResource(this.value);
  protected readonly name = computed(() => getStudentName(this.details.value()));
  /**
   * The student's stored subscription, or a blank one if they've never had any. `undefined` until the details have
   * loaded.
   */
  private readonly storedSubscription = mapResource(this.details, (details): Partial<AlertSubscription> | undefined =>
    details ? { alertmode: '', ...details.alertinfo } : undefined,
  );

  protected readonly subscriptionForm = recordForm({
    editedRecord: this.storedSubscription,
    waitFor: this.alertTypes.ids,
    defaults: () => ({ alertMode: '', alertList: [] as readonly string[] }),
    fromRecord: ({ alertmode, alerts }) => {
      const subscribedIds = splitList(alerts);
      const availableIds = this.alertTypes.ids.value();
      return {
        alertMode: String(alertmode ?? ''),
        alertList: availableIds.filter(id => subscribedIds.includes(id)),
      };
    },
    optionalFields: 'all',
    request: ({ alertMode, alertList }) => {
      const studentId = this.value();
      return post('/student/config/studentalert', {
        ...this.schoolIds,
        stin: studentId,
        alertMode,
        alertList: alertList.map(id => this.toServerId(id)),
      });
    },
    successResponse: { success: 'Student Details Alert Info Updated Sucessfully' },
    ...refusalOptions,
    isIdempotent: true,
  });

  /**
   * Converts an alert type's ID back to a number if that's how the server sent it. In the form, all IDs are strings.
   */
  private toServerId(alertId: string) {
    return this.listedAlertTypes.value().find(({ key }) => String(key) === alertId)!.key;
  }
}
