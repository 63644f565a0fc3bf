import { Component, input } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { FmsReportsComponent } from './fms-reports.component';

/** The reports of a haulier, for one vehicle or for the whole fleet ("null"). */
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
