import { Component, input } from '@angular/core';
import { VtsReportsComponent } from '@app/components/reports/vts-reports.component';
import { haulierReports } from '../catalogue';

@Component({
  selector: 'app-fms-reports',
  imports: [VtsReportsComponent],
  template: `<app-vts-reports [allReports]="haulierReports" [plateNo]="plateNo()" />`,
  styles: ':host { display: block; height: 100%; min-height: 0 }',
})
export class FmsReportsComponent {
  readonly plateNo = input('null');

  protected readonly haulierReports = haulierReports;
}
