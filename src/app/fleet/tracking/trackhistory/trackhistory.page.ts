import { Component, inject, linkedSignal } from '@angular/core';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { VtsTrackhistoryComponent } from '@app/components/vts-trackhistory/vts-trackhistory.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';

/** Shows where the selected vehicle has been, with a playback on the map. */
@Component({
  selector: 'app-trackhistory',
  imports: [NodataImageComponent, PageComponent, VtsTrackhistoryComponent],
  template: `
    <app-page
      fills
      titleSuffix="Track history"
      [heading]="selectedVehicle.record() ? selectedVehicle.record()!.plateNo || 'Vehicle' : 'No vehicle'"
    >
      @if (hasVehicle()) {
        <app-vts-trackhistory />
      } @else {
        <app-nodata-image>Choose a vehicle in the grid first.</app-nodata-image>
      }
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
  /**
   * Whether a vehicle has been selected. Once `true`, it stays that way. Otherwise, the placeholder would flash up on
   * logout, which clears the vehicle just before the page closes.
   */
  protected readonly hasVehicle = linkedSignal<boolean, boolean>({
    source: () => !!this.selectedVehicle.record(),
    computation: (isSelected, previous) => isSelected || !!previous?.value,
  });
}
