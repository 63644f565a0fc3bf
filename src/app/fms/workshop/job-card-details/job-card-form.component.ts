import { Component, effect, inject, input, viewChild } from '@angular/core';
import { readonly } from '@angular/forms/signals';
import { toNumberText } from '@app/blocks/form/numbers';
import { Editable, ifExisting, recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toSortableDate } from '@app/services/dates';
import { serverResource } from '@app/services/server-resource';
import { serverUrl, post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { buildAuthorFields } from '../../shared/record-fields';
import { FleetLists } from '../../shared/fleet-lists';
import { JobCard, SparePartLine, calculateTotal } from '../job-card';
import { FormLine, SparePartsComponent } from './spare-parts.component';

/**
 * Form for adding and editing job cards. Saving replaces the whole card, so the server deletes any spare parts that are
 * missing from the request.
 */
@Component({
  selector: 'app-job-card-form',
  imports: [recordParts, SparePartsComponent],
  template: `
    @let fields = cardForm.entries;
    <app-record-form popup size="large" noun="job card" [record]="cardForm">
      <app-field-group heading="Job">
        <app-choice-field label="Company" [choices]="[fields.companyid().value()]" [formField]="fields.companyid" />
        <app-choice-field
          label="Vehicle"
          [choices]="value() ? [value()!.vin] : plateNumbers"
          [formField]="fields.vin"
        />
        <app-input label="Work location" [formField]="fields.worklocation" />
        <app-input label="Received by" [formField]="fields.jobreceivedby" />
        <app-input label="Ordered" type="datetime-local" [formField]="fields.jobdatetime" />
        <app-input label="Expected start" type="datetime-local" [formField]="fields.expectedstartdatetime" />
        <app-input label="Expected end" type="datetime-local" [formField]="fields.expectedenddatetime" />
        <app-input label="Terms of service" [formField]="fields.termsofservice" />
        <app-input label="Work description" [lines]="2" [formField]="fields.workdescription" />
        <app-input label="Remarks" [lines]="2" [formField]="fields.remarks" />
      </app-field-group>
      <app-field-group heading="Customer">
        <app-input label="Customer name" [formField]="fields.clientname" />
        <app-input label="Customer phone" type="tel" [formField]="fields.clientphoneno" />
        <app-input label="Customer e-mail" autocapitalize="none" inputmode="email" [formField]="fields.clientemail" />
      </app-field-group>
      <app-field-group heading="Service">
        <app-input label="Service person" [formField]="fields.servicepersonname" />
        <app-input label="Service person’s phone" type="tel" [formField]="fields.servicepersonphoneno" />
        <app-input label="Completed by" [formField]="fields.jobcompletedby" />
        <app-input label="Completed" type="datetime-local" [formField]="fields.jobcompleteddatetime" />
        <app-input label="Labour cost" inputmode="decimal" [formField]="fields.labourcost" />
      </app-field-group>
      <app-field-group heading="Spare parts">
        <app-spare-parts [formField]="fields.lines" />
      </app-field-group>
    </app-record-form>
  `,
  styles: `
    app-spare-parts {
      grid-column: 1 / -1;
    }
  `,
})
export class JobCardFormComponent {
  private readonly fleetLists = inject(FleetLists);
  private readonly session = inject(Session);
  private readonly sparePartsField = viewChild.required(SparePartsComponent);

  /** The job card to edit, or `undefined` when adding a new one. */
  readonly value = input<Editable<JobCard>>();

  protected readonly cardForm = recordForm({
    editedRecord: () => ifExisting(this.value()),
    defaults: () => ({
      companyid: this.session.user().companyId,
      vin: '',
      clientname: '',
      clientphoneno: '',
      clientemail: '',
      jobreceivedby: '',
      worklocation: '',
      jobdatetime: '',
      expectedstartdatetime: '',
      expectedenddatetime: '',
      termsofservice: '',
      workdescription: '',
      remarks: '',
      servicepersonname: '',
      servicepersonphoneno: '',
      jobcompletedby: '',
      jobcompleteddatetime: '',
      labourcost: '',
      lines: [] as readonly FormLine[],
    }),
    fromRecord: ({ fmsJobInventory, ...card }) => ({
      companyid: this.session.user().companyId,
      ...convertDateTimes(card, toDateTimeFieldValue),
      lines: (fmsJobInventory ?? []).map(toFormLine),
    }),
    optionalFields: ['remarks', 'lines'],
    numberFields: ['labourcost'],
    allowMissingStoredValues: true,
    rules: fields => {
      readonly(fields.companyid);
      readonly(fields.vin, () => !!this.value());
    },
    request: ({ lines, companyid: _, vin, ...fields }, editedCard?: JobCard) => {
      const user = this.session.user();
      return post(serverUrl('fmsUrl', '/jobcard/fmsSaveJobCard'), {
        companyid: user.companyId,
        jobno: String(editedCard?.jobno ?? ''),
        vin,
        branchid: user.companyId,
        userid: '',
        fmsJobInventory: lines.map(line => this.buildLineBody(line, vin, editedCard)),
        ...fields,
        ...convertDateTimes(fields, toServerDateTime),
        totalcost: calculateTotal(lines),
        ...buildAuthorFields(user, editedCard ? 'updated' : 'created'),
      });
    },
    successResponse: 'Job Card Saved Successfully',
    optionsWhenEditing: { successResponse: 'Job Card Updated Successfully' },
    refusalMessages: 'Please Contact Support Team',
    showMessageAs: 'toast',
  });

  protected readonly plateNumbers = serverResource(() => {
    const companyId = this.cardForm.entries.companyid().value();
    return companyId ? this.fleetLists.loadCompanyPlateNumbers(companyId) : undefined;
  }, []);

  constructor() {
    // Block saving while the user has typed in a spare part but not added it.
    effect(() => this.cardForm.collections.add(this.sparePartsField()));
  }

  /** Converts a spare part to the format that the server expects. New parts have an empty id. */
  private buildLineBody({ storedLine, changedAt, ...line }: FormLine, vin: string, editedCard?: JobCard) {
    const user = this.session.user();
    const authorFields = buildAuthorFields(user, editedCard ? 'updated' : 'created', changedAt);
    // For an existing part, the server expects `updatedby` to be the user who added it, not the one editing it.
    const expectedUpdater = storedLine ? storedLine.createdby : authorFields.updatedby;
    return {
      companyid: storedLine?.companyid ?? user.companyId,
      id: String(storedLine?.id ?? ''),
      jobno: String(editedCard?.jobno ?? ''),
      vin: storedLine?.vin ?? vin,
      // The server sends this field as `branchid`, but expects it back as `branch_id`.
      branch_id: storedLine?.branchid ?? user.companyId,
      userid: storedLine?.userid ?? '',
      ...line,
      ...authorFields,
      updatedby: expectedUpdater,
    };
  }
}

function toFormLine(storedLine: SparePartLine): FormLine {
  return {
    spareparts: storedLine.spareparts,
    rate: toNumberText(storedLine.rate),
    quantity: toNumberText(storedLine.quantity),
    totalamount: toNumberText(storedLine.totalamount),
    changedAt: new Date().toISOString(),
    storedLine,
  };
}

type CardDateTimes = Pick<
  JobCard,
  'jobdatetime' | 'expectedstartdatetime' | 'expectedenddatetime' | 'jobcompleteddatetime'
>;

const convertDateTimes = (card: CardDateTimes, convert: (dateTime: string) => string): CardDateTimes => ({
  jobdatetime: convert(card.jobdatetime),
  expectedstartdatetime: convert(card.expectedstartdatetime),
  expectedenddatetime: convert(card.expectedenddatetime),
  jobcompleteddatetime: convert(card.jobcompleteddatetime),
});

/**
 * Converts a date from the server to the format of a `datetime-local` field, e.g. "2026-03-25T18:30". Only keeps the
 * seconds if the server sent them, so that saving an unedited value doesn't change it.
 */
function toDateTimeFieldValue(text: string) {
  const fieldValue = toSortableDate(text).replace(/ (?=\d\d:)/, 'T');
  const hasSeconds = /:\d\d?:\d/.test(text);
  return hasSeconds ? fieldValue : fieldValue.replace(/:00$/, '');
}

const toServerDateTime = (fieldValue: string) => fieldValue.replace('T', ' ');
