import { Component, computed, inject, input } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { VtsGeofenceComponent } from '@app/components/vts-geofence/vts-geofence.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';

/**
 * The company's geofences. If `type` is "All", users manage them here. Otherwise, the page is mainly for associating
 * them with the selected vehicle.
 */
@Component({
  selector: 'app-geofence',
  imports: [PageComponent, VtsGeofenceComponent],
  template: `
    <app-page [heading]="heading()">
      @for (type of [type()]; track type) {
        <app-vts-geofence [type]="type" />
      }
    </app-page>
  `,
})
export class GeofencePage {
  private readonly selectedVehicle = inject(SelectedVehicle);

  readonly type = input.required<string>();

  protected readonly heading = computed(() =>
    this.type() === 'All' ? 'Zones' : `Zones for ${this.selectedVehicle.displayName()}`,
  );
}
