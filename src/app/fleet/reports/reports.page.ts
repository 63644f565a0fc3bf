import { Component, input } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { VtsReportsComponent } from '@app/components/reports/vts-reports.component';

/** Lists the reports for one vehicle, or for the whole fleet if `plateNo` is "null". */
@Component({
  selector: 'app-reports',
  imports: [PageComponent, VtsReportsComponent],
  template: `
    <app-page fills [heading]="plateNo() === 'null' ? 'Reports' : 'Reports: ' + plateNo()">
      <app-vts-reports [plateNo]="plateNo()" />
    </app-page>
  `,
})
export class ReportsPage {
  readonly plateNo = input('null');
}
