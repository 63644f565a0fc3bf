import { Component, inject } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { pdf, sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { register } from '@app/blocks/list-page/register';
import { listed } from '@app/services/latest';
import { get, onServer } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { JobCard } from '../job-card';
import { JobCardFormComponent } from './job-card-form.component';

const customer: FieldColumn<JobCard> = { field: 'clientname', title: 'Customer Name' };
const mail: FieldColumn<JobCard> = { field: 'clientemail', title: 'Customer MailId' };
const person: FieldColumn<JobCard>[] = [
  { field: 'servicepersonname', title: 'Service PersonName' },
  { field: 'servicepersonphoneno', title: 'Service Person PhoneNo' },
];
const costs: FieldColumn<JobCard>[] = [
  { field: 'labourcost', title: 'Labour Cost', kind: 'amount' },
  { field: 'totalcost', title: 'Total Cost', kind: 'amount' },
];
const inFiles: FieldColumn<JobCard>[] = [
  { field: 'vin', title: 'Vehicle Number' },
  customer,
  mail,
  ...person,
  ...costs,
];

@Component({
  selector: 'app-job-card-table',
  imports: [ListPage],
  template: `<app-list-page heading="Job cards" [of]="cards" />`,
})
export class JobCardTableComponent {
  private readonly session = inject(Session);

  protected readonly cards = register<JobCard>({
    rows: listed<JobCard>(() => {
      const companyid = this.session.user().companyId;
      return get(onServer('fmsUrl', '/jobcard/getFmsJobCardAll'), { companyid });
    }),
    key: 'jobno',
    none: 'No job cards',
    columns: [
      { field: 'vin', title: 'Plate Number' },
      { field: 'termsofservice', title: 'Terms Of Service' },
      customer,
      mail,
      { field: 'worklocation', title: 'Work Location' },
      ...person,
      { field: 'remarks', title: 'Remarks' },
      { field: 'jobreceivedby', title: 'Job Receiver' },
      { field: 'jobdatetime', title: 'Job Date&Time', kind: 'date' },
      { field: 'expectedstartdatetime', title: 'Expected StartDate', kind: 'date' },
      { field: 'expectedenddatetime', title: 'Expected EndDate', kind: 'date' },
      ...costs,
      { field: 'jobcompletedby', title: 'Job Completedby' },
    ],
    exports: [sheet('Job Card Details', inFiles), pdf('Job Card Details', inFiles)],
    form: JobCardFormComponent,
    card: {
      heading: 'vin',
      facts: [
        { field: 'workdescription', title: 'Work' },
        customer,
        { field: 'jobdatetime', title: 'Job Date&Time', kind: 'date' },
        ...costs,
      ],
    },
  });
}
