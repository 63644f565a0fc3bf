import { Component, input } from '@angular/core';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { ReportedRange, VtsTrackhistoryComponent } from '@app/components/vts-trackhistory/vts-trackhistory.component';

/** Popup with a vehicle's track history for the time range of a report row. */
@Component({
  selector: 'app-row-track',
  imports: [PopupComponent, VtsTrackhistoryComponent],
  template: `
    <app-popup fills size="large" [heading]="report().plateNo">
      <app-vts-trackhistory [report]="report()" />
    </app-popup>
  `,
  styles: `
    app-popup {
      --popup-height: 78vh;
      --panel-padding: 12px;
    }
  `,
})
export class RowTrackPage {
  readonly report = input.required<ReportedRange>();
}
