import { Component, inject, input } from '@angular/core';
import { hidden } from '@angular/forms/signals';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { choicesResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { environment } from '@env/environment';
import { getCompanyIds } from '../../school';

interface Broadcast {
  routename?: string;
  triptype?: string;
  message?: string;
}

/** Keys that the server requires in the request, even though we always leave them empty. */
const emptyRequiredKeys = { SKTSMSGadget: '', 'Route Alert': '', 'SKT Alert': '' };

/** Form to send a text message to the parents of students on one route or on all routes. */
@Component({
  selector: 'app-broadcast-additional',
  imports: [recordParts],
  template: `
    @let entries = messageForm.entries;
    <app-record-form popup heading="Message to parents" [submitLabel]="submitLabel()" [record]="messageForm">
      <app-field label="To parents on">
        <select [formField]="entries.recipients">
          <option value="Route">one route</option>
          <option value="All">all routes</option>
        </select>
      </app-field>
      @if (!entries.routename().hidden()) {
        <app-choice-field label="Route" [choices]="routes" [formField]="entries.routename" />
      }
      <app-choice-field label="Trip type" [choices]="tripTypes" [formField]="entries.triptype" />
      <app-input label="Message" [lines]="4" [formField]="entries.message" />
    </app-record-form>
  `,
})
export class BroadcastAdditionalComponent {
  private readonly user = inject(Session).user();

  /** If set, the form is prefilled with this message. */
  readonly value = input<Broadcast>();

  protected readonly tripTypes = choicesResource(() => {
    const { companyId } = this.user;
    return get('/student/getPreferences', { key: 'Triptype', companyId });
  });
  protected readonly routes = choicesResource(() => {
    const { companyId, branchId } = getCompanyIds(this.user);
    return get('/routetrip/getRoutename', { compId: companyId, branchId });
  });

  protected readonly messageForm = recordForm({
    prefillFrom: this.value,
    defaults: () => ({ recipients: 'Route', routename: '', triptype: '', message: '' }),
    optionalFields: ['triptype'],
    rules: ({ recipients, routename }) => hidden(routename, ({ valueOf }) => valueOf(recipients) === 'All'),
    request: ({ recipients, routename, triptype, message }) =>
      post('/report/broadcastsms', {
        ...getCompanyIds(this.user),
        ...emptyRequiredKeys,
        // The user may have picked a route before switching to "all routes", so don't send it.
        routeName: recipients === 'All' ? '' : routename,
        message,
        tripType: triptype,
        // The server requires a phone number here, even though it's the same for every message.
        toMobile: environment.broadcastMobile,
      }),
    successResponse: { Success: 'Data added succesfully' },
    refusalMessages: 'Contact support team.',
    noResponseHint: 'Please check the list to see whether it was sent.',
    showMessageAs: 'toast',
  });

  protected submitLabel() {
    const { recipients, routename } = this.messageForm.entries;
    if (recipients().value() === 'All') return 'Send to all';
    return `Send to ${routename().value() || 'the route'}`;
  }
}
