import { Component, inject } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { VtsTrackhistoryComponent } from '@app/components/vts-trackhistory/vts-trackhistory.component';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';

/** Where the chosen vehicle went. */
@Component({
  selector: 'app-trackhistory',
  imports: [PageComponent, VtsTrackhistoryComponent],
  template: `
    <app-page
      fills
      tab="Track history"
      [heading]="chosen.record() ? chosen.record()!.plateNo || 'Vehicle' : 'No vehicle'"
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
  protected readonly chosen = inject(ChosenVehicle);
}
