import { Component, computed, inject } from '@angular/core';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { FactsComponent } from '@app/blocks/facts/facts.component';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { VehicleMapComponent } from '@app/components/vehicle-map/vehicle-map.component';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { latest } from '@app/services/latest';
import { vehiclePicture } from '@app/services/live/vehicle-outlines';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** The chosen vehicle's device, and where it is. */
@Component({
  selector: 'app-asset-info',
  imports: [AnswerComponent, FactsComponent, NodataImageComponent, PageComponent, VehicleMapComponent],
  template: `
    <app-page fills [heading]="vehicle()?.plateNo ? 'Device in ' + vehicle()!.plateNo : 'Device'">
      @if (vehicle(); as vehicle) {
        <app-vehicle-map markerId="asset-info" [vehicle]="vehicle" [picture]="picture()" />
        <section>
          <app-answer none="Nothing is recorded about this device." [of]="device">
            <app-facts [of]="device.value()" />
          </app-answer>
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
  private readonly chosen = inject(ChosenVehicle);
  private readonly server = inject(Server);

  protected readonly vehicle = this.chosen.now;
  protected readonly picture = computed(() => vehiclePicture(this.vehicle()?.icon, this.vehicle()?.status));

  /** Maker, model and SIM card of the device, and whatever else the server tells. */
  protected readonly device = latest<object>(() => {
    const vin = this.chosen.vin();
    return vin ? this.server.recordSoFar(get('/site/mobilealerts', { vin })) : undefined;
  }, {});
}
