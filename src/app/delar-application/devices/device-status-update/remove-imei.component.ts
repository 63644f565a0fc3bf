/*
 * Asks for a password, then takes one device out of its activation or renewal request. The
 * password goes to the server twice: `beforeSaving` has it checked, and the removal request
 * carries it again. The page that opened the popup waits for its result and clears the list if it
 * gets a success text.
 */
import { Component, inject, input } from '@angular/core';
import { removalOptions } from '@app/blocks/server-actions';
import { Popup } from '@app/blocks/popup/popup';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { get } from '@app/services/server/request';
import { activationStage, CardStage, StagedDevice } from '../../shared/cards/card-stages';
import { createCardPasswordCheck } from './card-password';

/** Removes a device from its activation or renewal request. Requires a password. */
@Component({
  selector: 'app-remove-imei',
  imports: [recordParts],
  template: `
    <app-record-form
      popup
      destructive
      size="small"
      submitLabel="Remove"
      heading="Remove IMEI"
      [subject]="device().imei"
      [record]="removalForm"
    >
      <app-input label="Password" type="password" autocomplete="off" [formField]="removalForm.entries.password" />
    </app-record-form>
  `,
})
export class RemoveImeiComponent {
  private readonly checkPassword = createCardPasswordCheck();
  /**
   * The type argument is written out because the class used as the token says nothing about the
   * type of the result.
   */
  readonly popup = inject<Popup<string>>(Popup);

  readonly value = input.required<StagedDevice>();
  protected readonly device = this.value;
  readonly selected = input.required<CardStage>();
  private readonly stage = this.selected;

  protected readonly removalForm = recordForm({
    defaults: () => ({ password: '' }),
    beforeSaving: ({ password }) => this.checkPassword(password),
    request: ({ password }) => {
      const { imei, carequestid, renewalrequestid } = this.device();
      // Despite its name, the `removedby` parameter contains the password, not a user ID.
      const misnamedPassword = { removedby: password };
      // An activation request is identified by `carequestid` and a renewal request by
      // `renewalrequestid`. The stage only decides which of them to use; its number isn't sent.
      return this.stage() === activationStage
        ? get('/esim/deleteEsimCARequestimei', { carequestno: carequestid, imei, ...misnamedPassword })
        : get('/esim/deleteEsimRenewalRequestimei', { renewalrequestno: renewalrequestid, imei, ...misnamedPassword });
    },
    successResponse: {
      'CA Request Deleted Successfully': 'CA Requested IMEI Removed Successfully',
      'Renewal Request IMEI Deleted Successfully': 'Renewal Request IMEI Removed Successfully',
    },
    // Closes without a result, so the page gets no success text and keeps its rows.
    afterRefusal: () => this.popup.close(),
    ...removalOptions,
  });
}
