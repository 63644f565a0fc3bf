import { Component, input } from '@angular/core';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { phoneLayout } from '@app/services/phone/device';
import { Report } from './report';
import { VtsReportFormComponent } from './vts-report-form.component';

@Component({
  selector: 'app-reports-form',
  imports: [PopupComponent, VtsReportFormComponent],
  template: `
    <app-popup fills [heading]="report().title" [size]="isPhone ? 'medium' : 'large'">
      <app-vts-report-form [report]="report()" [plateNo]="plateNo()" />
    </app-popup>
  `,
  styles: 'app-popup { --popup-height: 78vh }',
})
export class ReportsFormPage {
  readonly report = input.required<Report>();
  /** Plate number if the form is limited to one vehicle, otherwise the string "null". */
  readonly plateNo = input('null');

  protected readonly isPhone = phoneLayout.matches;
}
