import { Component, inject } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { VtsNearbyComponent } from '@app/components/vts-nearby/vts-nearby.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';

/** Shows other vehicles near the selected one, with links to nearby places such as fuel stations. */
@Component({
  selector: 'app-nearby',
  imports: [PageComponent, VtsNearbyComponent],
  template: `
    <app-page heading="Near {{ selectedVehicle.displayName() }}" fills>
      <app-vts-nearby />
    </app-page>
  `,
  styles: `
    app-vts-nearby {
      --panel-padding: 8px 12px;
    }
  `,
})
export class NearbyPage {
  protected readonly selectedVehicle = inject(SelectedVehicle);
}
