import { Component, input } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { FmsReportsComponent } from './fms-reports.component';

/** A haulier's reports. Limited to one vehicle, unless `plateNo` is "null". */
@Component({
  selector: 'app-fmsreports',
  imports: [FmsReportsComponent, PageComponent],
  template: `
    <app-page fills [heading]="plateNo() === 'null' ? 'Reports' : 'Reports: ' + plateNo()">
      <app-fms-reports [plateNo]="plateNo()" />
    </app-page>
  `,
})
export class FmsreportsPage {
  readonly plateNo = input('null');
}
