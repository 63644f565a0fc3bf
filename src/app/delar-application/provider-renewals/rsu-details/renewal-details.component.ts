import { Component, inject, input } from '@angular/core';
import { required } from '@angular/forms/signals';
import { Questions } from '@app/blocks/questions';
import { ServerActions } from '@app/blocks/server-actions';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { serverResource, choicesResource, isKnownToBeEmpty } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { manufacturer } from '@app/services/session/manufacturer';

const emptyDetails = {
  iccid: '',
  imeino: '',
  srno: '',
  engineno: '',
  chassisno: '',
  registerno: '',
  customername: '',
  customerphoneno: '',
  customeraddress: '',
  proofofaddress: '',
  addressdocumentno: '',
  proofofidentity: '',
  identitydocumentno: '',
};

type Details = typeof emptyDetails;

/**
 * The owner of the vehicle that a card is in, with proof of identity and address. The server returns the ICCID as
 * `iccidno`, but expects it as `iccid` when we save the owner.
 */
export type CardHolder = Omit<Details, 'iccid'> & { iccidno: string };

/**
 * Returns the response if it has at least one of the expected fields, and `undefined` otherwise. Without this check, an
 * unexpected response would leave the form empty, and saving it would overwrite the stored record.
 */
function readCardHolder(response: CardHolder) {
  const knownKeys = [...Object.keys(emptyDetails), 'iccidno'];
  return knownKeys.some(key => key in response) ? response : undefined;
}

export type SavedCardHolder = Details & Record<'companyid' | 'branchid' | 'userid' | 'createdby' | 'updatedby', string>;

/** Form for the owner of the vehicle whose card is up for renewal. */
@Component({
  selector: 'app-renewal-details',
  imports: [recordParts],
  template: `
    <app-record-form popup size="large" heading="Customer details" [subject]="iccid()" [record]="customerForm">
      @let entries = customerForm.entries;
      <app-field-group heading="Device">
        <app-input label="ICCID" inputmode="numeric" [formField]="entries.iccid" />
        <app-input label="IMEI" inputmode="numeric" [formField]="entries.imeino" />
        <app-input label="SR number" [formField]="entries.srno" />
      </app-field-group>
      <app-field-group heading="Vehicle">
        <app-input label="Engine number" [formField]="entries.engineno" />
        <app-input label="Chassis number" [formField]="entries.chassisno" />
        <app-input label="Registration number" autocapitalize="characters" [formField]="entries.registerno" />
      </app-field-group>
      <app-field-group heading="Customer">
        <app-input label="Name" [formField]="entries.customername" />
        <app-input label="Mobile number" type="tel" [formField]="entries.customerphoneno" />
        <app-input label="Address" [lines]="2" [formField]="entries.customeraddress" />
      </app-field-group>
      <app-field-group heading="Documents">
        <app-choice-field label="Proof of identity" [choices]="documents" [formField]="entries.proofofidentity" />
        <app-input label="Identity proof number" [formField]="entries.identitydocumentno" />
        <app-choice-field label="Proof of address" [choices]="documents" [formField]="entries.proofofaddress" />
        <app-input label="Address proof number" [formField]="entries.addressdocumentno" />
      </app-field-group>
    </app-record-form>
  `,
})
export class RenewalDetailsComponent {
  private readonly questions = inject(Questions);
  private readonly serverActions = inject(ServerActions);
  private readonly dealer = inject(DealerSession).dealer;

  readonly value = input<string>();
  protected readonly iccid = this.value;

  protected readonly documents = choicesResource(() => get('/sensorise/getDocument'));

  private readonly storedCustomer = serverResource(() => {
    const iccid = this.iccid();
    if (!iccid) return undefined;
    const request = get('/sensorise/getSensoriseICCIDDetail', { companyid: manufacturer.companyId, iccid });
    return this.serverActions.loadRecordToReplace(request, { unwrapRecord: readCardHolder });
  }, undefined);

  protected readonly customerForm = recordForm({
    defaults: () => emptyDetails,
    fromRecord: ({ iccidno }: Partial<CardHolder>) => ({ iccid: iccidno }),
    optionalFields: [
      'chassisno',
      'customeraddress',
      'proofofaddress',
      'addressdocumentno',
      'identitydocumentno',
      'proofofidentity',
    ],
    rules: ({ proofofidentity }) => required(proofofidentity, { when: () => !isKnownToBeEmpty(this.documents) }),
    editedRecord: this.storedCustomer,
    validate: () => {
      // There's no card if the user opened the form by its URL.
      const hasCard = !!this.iccid();
      return hasCard ? undefined : 'Please Fill the correct Details';
    },
    // Users type the ICCID of a new record. If it's another card's, the record may replace that card's customer. Don't
    // refuse it, though, because servers may write the same ICCID with or without its last character.
    beforeSaving: async ({ iccid }) => {
      const isForThisCard = [this.iccid(), this.storedCustomer.value()?.iccidno].includes(iccid);
      if (isForThisCard) return true;
      return this.questions.ask({
        header: 'Save for another card?',
        message: `The ICCID of this card is ${this.iccid()}.`,
        okLabel: 'Save',
      });
    },
    request: details =>
      post('/sensorise/SensoriseICCIDDetailSave', {
        companyid: this.dealer.companyId,
        branchid: this.dealer.companyId,
        userid: '',
        ...details,
        createdby: this.dealer.userId,
        updatedby: this.dealer.userId,
        createddate: null,
        updateddate: null,
      }),
    successResponse: 'ICCID Detail Saved Successfully',
    noResponseHint: 'Please open the details again to see whether your changes were saved.',
  });
}
