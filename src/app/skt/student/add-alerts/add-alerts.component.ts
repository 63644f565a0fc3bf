import { Component, inject, input } from '@angular/core';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { listResource, mapResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { splitNames, findChoiceText } from '@app/services/server/choices';
import { Session } from '@app/services/session/session';
import { getSchoolIds } from '../../school';
import { AlertSubscription, AlertType } from '../student';
import { refusalOptions } from '../student-answers';
import { createAlertModeChoices, studentDetailsResource, createNamedChoices, nameIn } from '../student-choices';
import { TickListComponent } from '../tick-list.component';

/** Form to choose which alerts a student's parent receives, and how they are sent. */
@Component({
  selector: 'app-add-alerts',
  imports: [recordParts, TickListComponent],
  template: `
    @let entries = subscription.entries;
    <app-record-form popup [heading]="'Alerts subject ' + name()" [record]="subscription">
      <app-choice-field
        label="Alert mode"
        [choices]="modes.ids"
        [textOf]="modes.nameOf"
        [formField]="entries.alertMode"
      />
      <app-tick-list
        label="Alerts"
        [choices]="types.ids.value()"
        [textOf]="types.nameOf"
        [formField]="entries.alertList"
      />
    </app-record-form>
  `,
})
export class AddAlertsComponent {
  private readonly schoolIds = getSchoolIds(inject(Session).user());

  /** Id of the student. */
  readonly value = input.required<string>();

  protected readonly modes = createAlertModeChoices();
  private readonly listedTypes = listResource<AlertType>(() => get('/report/getAlerttype'));
  protected readonly types = createNamedChoices(this.listedTypes, ({ key, ...texts }) => [key, findChoiceText(texts)]);

  private readonly details = studentDetailsResource(this.value);
  protected readonly name = nameIn(this.details);
  /** The stored subscription. Students who never had one get an empty record, so that the form can be filled in. */
  private readonly stored = mapResource(
    this.details,
    (details): Partial<AlertSubscription> | undefined => details && { alertmode: '', ...details.alertinfo },
  );

  protected readonly subscription = recordForm({
    record: this.stored,
    waitFor: this.types.ids,
    defaults: () => ({ alertMode: '', alertList: [] as readonly string[] }),
    fromRecord: ({ alertmode, alerts }) => ({
      alertMode: String(alertmode ?? ''),
      alertList: this.types.ids.value().filter(key => splitNames(alerts).includes(key)),
    }),
    optional: 'all',
    request: ({ alertMode, alertList }) =>
      post('/student/config/studentalert', {
        ...this.schoolIds,
        stin: this.value(),
        alertMode,
        alertList: alertList.map(id => this.keyOf(id)),
      }),
    successResponse: { success: 'Student Details Alert Info Updated Sucessfully' },
    ...refusalOptions,
    safeToRepeat: true,
  });

  /** Returns the key of an alert type as the server sent it, which may be a string or a number. */
  private keyOf(id: string) {
    return this.listedTypes.value().find(({ key }) => String(key) === id)!.key;
  }
}
