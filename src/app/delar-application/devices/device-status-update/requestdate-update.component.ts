/*
 * Offers a single date and posts it for one device, to one of two endpoints chosen by the stage.
 * The page passes the device and the stage when it opens the popup, and both are read when the
 * request is built. The success texts are exported because the form that changes an entire request
 * uses them too.
 */
import { Component, inject, input } from '@angular/core';
import { upToToday } from '@app/blocks/form/days';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toIsoDate } from '@app/services/dates';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { activationStage, CardStage, StagedDevice } from '../../shared/cards/card-stages';
import { showAsReceived } from '../../shared/show-as-received';

/**
 * Covers activations and renewals together, so neither form has to choose a text by stage.
 */
export const requestDateSuccessTexts = showAsReceived(
  'Esim CA Requested Date Saved Successfully',
  'Esim Renewal Requested Date Saved Successfully',
);

/** Changes the request date for a single device. */
@Component({
  selector: 'app-requestdate-update',
  imports: [recordParts],
  template: `
    <app-record-form popup heading="Request date" [subject]="device().imei" [record]="requestDateForm">
      <app-input label="Request date" type="date" [formField]="requestDateForm.entries.requestdate" />
    </app-record-form>
  `,
})
export class RequestdateUpdateComponent {
  private readonly userId = inject(DealerSession).dealer.userId;

  /**
   * Angular throws if a required input is read before it's set. Read `device()` and `stage()` in
   * functions that run later, as `request` does, not directly in a field initializer.
   */
  readonly value = input.required<StagedDevice>();
  protected readonly device = this.value;
  readonly selected = input.required<CardStage>();
  private readonly stage = this.selected;

  protected readonly requestDateForm = recordForm({
    defaults: () => ({ requestdate: toIsoDate() }),
    rules: ({ requestdate }) => upToToday(requestdate),
    request: ({ requestdate }) => {
      const { imei } = this.device();
      const createdby = this.userId;
      const stage = this.stage();
      if (stage === activationStage) return post('/esim/saveEsimCARequestDate', { imei, requestdate, createdby });
      // Every other stage is a renewal, and its value (1 to 5) is the renewal number.
      const renewalNumber = stage;
      // A device at stage 2 is sent with `renewalno` 2, unconverted, whereas the end date form
      // turns it into text.
      return post('/esim/saveEsimRenewalRequestDate', { imei, renewalno: renewalNumber, requestdate, createdby });
    },
    successResponse: requestDateSuccessTexts,
    isIdempotent: true,
  });
}
