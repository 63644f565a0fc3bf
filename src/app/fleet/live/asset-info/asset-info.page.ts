import { Component, computed, inject } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { RecordDetailsComponent } from '@app/blocks/record-details/record-details.component';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { VehicleMapComponent } from '@app/components/vehicle-map/vehicle-map.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { serverResource } from '@app/services/server-resource';
import { getVehicleImagePath } from '@app/services/live/vehicle-outlines';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** Details of the tracking device in the selected vehicle, with a map that shows where the vehicle is. */
@Component({
  selector: 'app-asset-info',
  imports: [ResourceStatusComponent, RecordDetailsComponent, NodataImageComponent, PageComponent, VehicleMapComponent],
  template: `
    <app-page fills [heading]="vehicle()?.plateNo ? 'Device in ' + vehicle()!.plateNo : 'Device'">
      @if (vehicle(); as vehicle) {
        <app-vehicle-map markerId="asset-info" [vehicle]="vehicle" [picture]="picture()" />
        <section>
          <app-resource-status emptyMessage="Nothing is recorded about this device." [resource]="device">
            <app-record-details [record]="device.value()" />
          </app-resource-status>
        </section>
      } @else {
        <app-nodata-image>Choose a vehicle in the grid first.</app-nodata-image>
      }
    </app-page>
  `,
  styles: `
    app-vehicle-map {
      flex: 1;
    }

    section {
      padding: 16px;
    }
  `,
})
export class AssetInfoPage {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly server = inject(Server);

  protected readonly vehicle = this.selectedVehicle.liveRecord;
  protected readonly picture = computed(() => getVehicleImagePath(this.vehicle()?.icon, this.vehicle()?.status));

  /** All fields that the server returns for the device, such as manufacturer, model and SIM card. */
  protected readonly device = serverResource<object>(() => {
    const vin = this.selectedVehicle.vin();
    return vin ? this.server.loadRecordOrEmpty(get('/site/mobilealerts', { vin })) : undefined;
  }, {});
}
