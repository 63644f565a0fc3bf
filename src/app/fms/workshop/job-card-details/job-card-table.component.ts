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

const customer: FieldColumn<JobCard> = { field: 'clientname', title: 'Customer Name', width: 150 };
const mail: FieldColumn<JobCard> = { field: 'clientemail', title: 'Customer MailId', width: 150 };
const person: FieldColumn<JobCard>[] = [
  { field: 'servicepersonname', title: 'Service PersonName', width: 150 },
  { field: 'servicepersonphoneno', title: 'Service Person PhoneNo', width: 150 },
];
const costs: FieldColumn<JobCard>[] = [
  { field: 'labourcost', title: 'Labour Cost', width: 150, kind: 'amount' },
  { field: 'totalcost', title: 'Total Cost', width: 150, kind: 'amount' },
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
    none: 'No job cards',
    columns: [
      { field: 'vin', title: 'Plate Number', width: 150 },
      { field: 'termsofservice', title: 'Terms Of Service', width: 150 },
      customer,
      mail,
      { field: 'worklocation', title: 'Work Location', width: 150 },
      ...person,
      { field: 'remarks', title: 'Remarks', width: 150 },
      { field: 'jobreceivedby', title: 'Job Receiver', width: 150 },
      { field: 'jobdatetime', title: 'Job Date&Time', width: 150, kind: 'date' },
      { field: 'expectedstartdatetime', title: 'Expected StartDate', width: 150, kind: 'date' },
      { field: 'expectedenddatetime', title: 'Expected EndDate', width: 150, kind: 'date' },
      ...costs,
      { field: 'jobcompletedby', title: 'Job Completedby', width: 150 },
    ],
    exports: [sheet('Job Card Details', inFiles), pdf('Job Card Details', inFiles)],
    form: JobCardFormComponent,
    card: {
      heading: 'vin',
      facts: [
        { field: 'workdescription', title: 'Work' },
        customer,
        { field: 'jobdatetime', title: 'Job Date&Time' },
        ...costs,
      ],
    },
  });
}
