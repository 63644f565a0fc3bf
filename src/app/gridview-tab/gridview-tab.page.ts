import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { firstValueFrom } from 'rxjs';
import { PageComponent } from '@app/blocks/page/page.component';
import { Popups } from '@app/blocks/popup/popups';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { FleetFormComponent } from '@app/components/fleet-form/fleet-form.component';
import { FleetRow } from '@app/components/fleet-form/vehicle-entry';
import { GridCardWebsiteComponent } from '@app/components/grid-card-website/grid-card-website.component';
import { GridviewCardComponent } from '@app/components/gridview-card/gridview-card.component';
import { VehicleFunctionComponent } from '@app/components/vehicle-function/vehicle-function.component';
import { AjaxService } from '@app/services/ajax.service';
import { ChosenVehicle } from '@app/services/chosen-vehicle';
import { FilterPipe } from '@app/services/filters/filter.pipe';
import { LiveFleet } from '@app/services/live-fleet';
import { phoneLayout } from '@app/services/phone/device';
import { Session } from '@app/services/session';
import { WebsocketService } from '@app/services/websocket.service';
import { environment } from '@env/environment';

/** The vehicles of one status, or all of them. */
@Component({
  selector: 'app-gridview-tab',
  imports: [
    FilterPipe,
    GridCardWebsiteComponent,
    GridviewCardComponent,
    IonButton,
    PageComponent,
    ScrollEndComponent,
    VehicleFunctionComponent,
  ],
  template: `
    <app-page heading="Vehicles">
      @if (chosen.vin()) {
        <ion-button bar size="small" fill="outline" (click)="editAsset()">Edit vehicle</ion-button>
      }
      <ion-button bar size="small" (click)="openModalAddAsset()">Add vehicle</ion-button>
      <app-vehicle-function [plateNo]="chosen.record()?.plateNo" />
      <div>
        @for (vehicle of fleet.records() | status: type() : count(); track vehicle.vin) {
          @if (isPhone) {
            <app-gridview-card tabindex="0" [commonData]="vehicle" (click)="chosen.choose(vehicle)" />
          } @else {
            <app-grid-card-website tabindex="0" [commonData]="vehicle" (click)="chosen.choose(vehicle)" />
          }
        }
      </div>
      @if (count() < total()) {
        <app-scroll-end (reached)="count.set(count() + 10)" />
      }
    </app-page>
  `,
  styles: `
    app-vehicle-function {
      position: sticky;
      z-index: 1;
      top: 0;
      margin-bottom: 8px;
    }
    div > * {
      margin-bottom: 4px;
    }
  `,
})
export class GridviewTabPage {
  private readonly ajax = inject(AjaxService);
  private readonly popups = inject(Popups);
  private readonly session = inject(Session);
  private readonly websocket = inject(WebsocketService);
  protected readonly chosen = inject(ChosenVehicle);
  protected readonly fleet = inject(LiveFleet);

  /** A status, or "All". */
  readonly type = input.required<string>();

  protected readonly isPhone = phoneLayout.matches;
  protected readonly count = linkedSignal<unknown, number>({ source: this.type, computation: () => 20 });
  protected readonly total = computed(() => this.fleet.counts()[this.type() === 'All' ? 'Total' : this.type()] ?? 0);

  protected async openModalAddAsset(value?: FleetRow) {
    await this.popups.open(FleetFormComponent, { value });
    const request = this.session.data('dashboardWebSocketData');
    if (request) this.websocket.reSendRequest(request);
  }

  protected async editAsset() {
    const owner = [this.session.text('corpId')!, this.session.text('userName')!].map(encodeURIComponent).join('/');
    const url = `${environment.serverUrl.web}/api/vts/company/assets/info/${owner}`;
    const rows = await firstValueFrom(this.ajax.ajaxGet<FleetRow[]>(url));
    const row = rows?.find(({ vin }) => vin === this.chosen.vin());
    if (row) await this.openModalAddAsset({ ...row, submit: 'available' });
  }
}
