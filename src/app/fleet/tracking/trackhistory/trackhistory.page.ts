import { Component, inject } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { VtsTrackhistoryComponent } from '@app/components/vts-trackhistory/vts-trackhistory.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';

/** The past routes of the selected vehicle. */
@Component({
  selector: 'app-trackhistory',
  imports: [PageComponent, VtsTrackhistoryComponent],
  template: `
    <app-page
      fills
      titleSuffix="Track history"
      [heading]="selectedVehicle.record() ? selectedVehicle.record()!.plateNo || 'Vehicle' : 'No vehicle'"
    >
      <app-vts-trackhistory />
    </app-page>
  `,
  styles: `
    app-vts-trackhistory {
      --panel-padding: 8px 12px;
    }
  `,
})
export class TrackhistoryPage {
  protected readonly selectedVehicle = inject(SelectedVehicle);
}
