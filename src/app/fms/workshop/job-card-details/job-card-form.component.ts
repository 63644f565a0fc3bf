import { Component, effect, inject, input, viewChild } from '@angular/core';
import { readonly } from '@angular/forms/signals';
import { toNumberText } from '@app/blocks/form/numbers';
import { Editable, ifEditable, recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toSortableDate } from '@app/services/dates';
import { serverResource } from '@app/services/server-resource';
import { serverUrl, post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { authorOf } from '../../shared/authorship';
import { FleetLists } from '../../shared/fleet-lists';
import { JobCard, totalOf } from '../job-card';
import { Line, SparePartsComponent } from './spare-parts.component';

/**
 * Form for a job card. The request replaces the whole card, so the server deletes spare parts that are missing in it.
 */
@Component({
  selector: 'app-job-card-form',
  imports: [recordParts, SparePartsComponent],
  template: `
    @let entries = card.entries;
    <app-record-form popup size="large" noun="job card" [record]="card">
      <app-field-group heading="Job">
        <app-choice-field label="Company" [choices]="[entries.companyid().value()]" [formField]="entries.companyid" />
        <app-choice-field label="Vehicle" [choices]="value() ? [value()!.vin] : vehicles" [formField]="entries.vin" />
        <app-input label="Work location" [formField]="entries.worklocation" />
        <app-input label="Received by" [formField]="entries.jobreceivedby" />
        <app-input label="Ordered" type="datetime-local" [formField]="entries.jobdatetime" />
        <app-input label="Expected start" type="datetime-local" [formField]="entries.expectedstartdatetime" />
        <app-input label="Expected end" type="datetime-local" [formField]="entries.expectedenddatetime" />
        <app-input label="Terms of service" [formField]="entries.termsofservice" />
        <app-input label="Work description" [lines]="2" [formField]="entries.workdescription" />
        <app-input label="Remarks" [lines]="2" [formField]="entries.remarks" />
      </app-field-group>
      <app-field-group heading="Customer">
        <app-input label="Customer name" [formField]="entries.clientname" />
        <app-input label="Customer phone" type="tel" [formField]="entries.clientphoneno" />
        <app-input label="Customer e-mail" autocapitalize="none" inputmode="email" [formField]="entries.clientemail" />
      </app-field-group>
      <app-field-group heading="Service">
        <app-input label="Service person" [formField]="entries.servicepersonname" />
        <app-input label="Service person’s phone" type="tel" [formField]="entries.servicepersonphoneno" />
        <app-input label="Completed by" [formField]="entries.jobcompletedby" />
        <app-input label="Completed" type="datetime-local" [formField]="entries.jobcompleteddatetime" />
        <app-input label="Labour cost" inputmode="decimal" [formField]="entries.labourcost" />
      </app-field-group>
      <app-field-group heading="Spare parts">
        <app-spare-parts [formField]="entries.lines" />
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
  private readonly lists = inject(FleetLists);
  private readonly session = inject(Session);
  private readonly parts = viewChild.required(SparePartsComponent);

  readonly value = input<Editable<JobCard>>();

  protected readonly card = recordForm({
    record: () => ifEditable(this.value()),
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
      lines: [] as readonly Line[],
    }),
    fromRecord: ({ fmsJobInventory, ...card }) => ({
      companyid: this.session.user().companyId,
      ...moments(card, forField),
      lines: (fmsJobInventory ?? []).map(stored => {
        const { spareparts, rate, quantity, totalamount } = stored;
        const amounts = {
          rate: toNumberText(rate),
          quantity: toNumberText(quantity),
          totalamount: toNumberText(totalamount),
        };
        return { spareparts, ...amounts, since: new Date().toISOString(), stored };
      }),
    }),
    optional: ['remarks', 'lines'],
    numberFields: ['labourcost'],
    allowStoredGaps: true,
    rules: card => {
      readonly(card.companyid);
      readonly(card.vin, () => !!this.value());
    },
    request: ({ lines, companyid: _, vin, ...entries }, edited?: JobCard) => {
      const user = this.session.user();
      const jobno = String(edited?.jobno ?? '');
      return post(serverUrl('fmsUrl', '/jobcard/fmsSaveJobCard'), {
        companyid: user.companyId,
        jobno,
        vin,
        branchid: user.companyId,
        userid: '',
        fmsJobInventory: lines.map(({ stored, since, ...line }) => ({
          companyid: stored?.companyid ?? user.companyId,
          id: String(stored?.id ?? ''),
          jobno,
          vin: stored?.vin ?? vin,
          branch_id: stored?.branchid ?? user.companyId,
          userid: stored?.userid ?? '',
          ...line,
          ...authorOf(user, !!edited),
          [edited ? 'updateddate' : 'createddate']: since,
          ...(stored && { updatedby: stored.createdby }),
        })),
        ...entries,
        ...moments(entries, text => text.replace('T', ' ')),
        totalcost: totalOf(lines),
        ...authorOf(user, !!edited),
      });
    },
    successResponse: 'Job Card Saved Successfully',
    whenEditing: { successResponse: 'Job Card Updated Successfully' },
    refusalMessages: 'Please Contact Support Team',
    showMessageAs: 'toast',
  });

  protected readonly vehicles = serverResource(() => {
    const company = this.card.entries.companyid().value();
    return company ? this.lists.vehiclesOf(company) : undefined;
  }, []);

  constructor() {
    effect(() => this.card.collections.add(this.parts()));
  }
}

type Moments = Pick<JobCard, 'jobdatetime' | 'expectedstartdatetime' | 'expectedenddatetime' | 'jobcompleteddatetime'>;

/**
 * Converts a date to the format of a form field, which has a "T" between day and time. Keeps seconds only if the server
 * has sent them, so that an unedited value is sent back unchanged.
 */
const forField = (text: string) => {
  const moment = toSortableDate(text).replace(/ (?=\d\d:)/, 'T');
  return /:\d\d?:\d/.test(text) ? moment : moment.replace(/:00$/, '');
};

const moments = (card: Moments, change: (text: string) => string): Moments => ({
  jobdatetime: change(card.jobdatetime),
  expectedstartdatetime: change(card.expectedstartdatetime),
  expectedenddatetime: change(card.expectedenddatetime),
  jobcompleteddatetime: change(card.jobcompleteddatetime),
});
