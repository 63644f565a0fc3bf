import { Location } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { FactsComponent } from '@app/blocks/facts/facts.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { VehicleMapComponent } from '@app/components/vehicle-map/vehicle-map.component';
import { AjaxService } from '@app/services/server/ajax.service';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { latest } from '@app/services/latest';
import { vehiclePicture } from '@app/services/live/vehicle-outlines';
import { environment } from '@env/environment';

/** The chosen vehicle's device, and where it is. */
@Component({
  selector: 'app-asset-info',
  imports: [AnswerComponent, FactsComponent, PageComponent, VehicleMapComponent],
  template: `
    <app-page fills back [heading]="selectedVin()?.plateNo ?? 'Device'" (left)="location.back()">
      @if (selectedVin(); as vehicle) {
        <app-vehicle-map markerId="asset-info" [vehicle]="vehicle" [picture]="picture()" />
        <section>
          <app-answer [of]="liveData"><app-facts [of]="liveData.value()" /></app-answer>
        </section>
      } @else {
        <p>Choose a vehicle in the grid first.</p>
      }
    </app-page>
  `,
  styles: `
    app-vehicle-map {
      flex: 1;
    }

    section,
    p {
      padding: 16px;
    }
  `,
})
export class AssetInfoPage {
  private readonly ajax = inject(AjaxService);
  private readonly chosen = inject(ChosenVehicle);
  protected readonly location = inject(Location);

  protected readonly selectedVin = this.chosen.now;
  protected readonly picture = computed(() => vehiclePicture(this.selectedVin()?.icon, this.selectedVin()?.status));

  /** Maker, model and SIM card of the device, and whatever else the server tells. */
  protected readonly liveData = latest<object>(() => {
    const vin = this.chosen.vin();
    if (!vin) return undefined;
    return this.ajax.ajaxGet<object>(`${environment.serverUrl.web}/site/mobilealerts?vin=${encodeURIComponent(vin)}`);
  }, {});
}
