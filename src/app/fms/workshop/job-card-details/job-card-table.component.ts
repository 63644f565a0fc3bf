import { Component, inject } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { pdfFile, excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { listResource } from '@app/services/server-resource';
import { get, serverUrl } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { JobCard } from '../job-card';
import { JobCardFormComponent } from './job-card-form.component';

const customer: FieldColumn<JobCard> = { field: 'clientname', title: 'Customer Name' };
const email: FieldColumn<JobCard> = { field: 'clientemail', title: 'Customer MailId' };
const servicePersonColumns: FieldColumn<JobCard>[] = [
  { field: 'servicepersonname', title: 'Service PersonName' },
  { field: 'servicepersonphoneno', title: 'Service Person PhoneNo' },
];
const costColumns: FieldColumn<JobCard>[] = [
  { field: 'labourcost', title: 'Labour Cost', kind: 'amount' },
  { field: 'totalcost', title: 'Total Cost', kind: 'amount' },
];
const exportColumns: FieldColumn<JobCard>[] = [
  { field: 'vin', title: 'Vehicle Number' },
  customer,
  email,
  ...servicePersonColumns,
  ...costColumns,
];

@Component({
  selector: 'app-job-card-table',
  imports: [ListPage],
  template: `<app-list-page heading="Job cards" [table]="cardTable" />`,
})
export class JobCardTableComponent {
  private readonly session = inject(Session);

  protected readonly cardTable = crudTable<JobCard>({
    rows: listResource<JobCard>(() =>
      get(serverUrl('fmsUrl', '/jobcard/getFmsJobCardAll'), { companyid: this.session.user().companyId }),
    ),
    key: 'jobno',
    emptyMessage: 'No job cards',
    columns: [
      { field: 'vin', title: 'Plate Number' },
      { field: 'termsofservice', title: 'Terms Of Service' },
      customer,
      email,
      { field: 'worklocation', title: 'Work Location' },
      ...servicePersonColumns,
      { field: 'remarks', title: 'Remarks' },
      { field: 'jobreceivedby', title: 'Job Receiver' },
      { field: 'jobdatetime', title: 'Job Date&Time', kind: 'date' },
      { field: 'expectedstartdatetime', title: 'Expected StartDate', kind: 'date' },
      { field: 'expectedenddatetime', title: 'Expected EndDate', kind: 'date' },
      ...costColumns,
      { field: 'jobcompletedby', title: 'Job Completedby' },
    ],
    exports: [excelFile('Job Card Details', exportColumns), pdfFile('Job Card Details', exportColumns)],
    form: JobCardFormComponent,
    card: {
      headingField: 'vin',
      detailColumns: [
        { field: 'workdescription', title: 'Work' },
        customer,
        { field: 'jobdatetime', title: 'Job Date&Time', kind: 'date' },
        ...costColumns,
      ],
    },
  });
}
