/*
 * Popup form that adds one validity period to all the activation lines it's given and posts them
 * in a single request. The opener prepares the lines and passes them as `value`; the form itself
 * only holds the period.
 */
import { Component, inject, input } from '@angular/core';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { formatDeviceCount } from '../../shared/cards/device-count';
import { buildActivationLine, manufacturerCompanyId } from '../../shared/service-requests/request-lines';

/** Requests the activation of one or more devices, for the validity period that the user picks. */
@Component({
  selector: 'app-request-details',
  imports: [recordParts],
  template: `
    <app-record-form popup noun="CA request" [subject]="formatDeviceCount(requestLines())" [record]="requestForm">
      <app-choice-field label="Validity" [choices]="validities" [formField]="requestForm.entries.validityperiod" />
    </app-record-form>
  `,
})
export class RequestDetailsComponent {
  private readonly userId = inject(DealerSession).dealer.userId;

  /**
   * Typed by what `buildActivationLine` returns, so a change to its result carries over to this
   * input.
   */
  readonly value = input.required<readonly ReturnType<typeof buildActivationLine>[]>();
  protected readonly requestLines = this.value;

  /**
   * Templates can only reach members of the class, so the imported function needs a field.
   */
  protected readonly formatDeviceCount = formatDeviceCount;
  protected readonly validities = ['1 Year', '2 Year'];
  protected readonly requestForm = recordForm({
    defaults: () => ({ validityperiod: '' }),
    disableUntilValid: true,
    // The lines are read when the request is built. For three devices and '1 Year', the body is an
    // array of three objects, each with `validityperiod: '1 Year'`.
    request: ({ validityperiod }) =>
      post(
        '/esim/saveEsimCARequest',
        this.requestLines().map(line => ({ ...line, validityperiod })),
        { companyid: manufacturerCompanyId, branchid: manufacturerCompanyId, dealerid: this.userId },
      ),
    successResponse: 'CA Request Saved Successfully',
    noResponseHint: 'Please check the list: devices that are no longer in it have been requested.',
  });
}
