import { Component } from '@angular/core';
import { JobCardTableComponent } from './job-card-table.component';

@Component({
  selector: 'app-job-card-details',
  imports: [JobCardTableComponent],
  template: `<app-job-card-table />`,
})
export class JobCardDetailsPage {}
