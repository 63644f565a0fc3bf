import { Component, inject } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { Column } from '@app/blocks/data-grid/column';
import { Action } from '@app/blocks/list-page/action';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { AjaxService } from '@app/services/server/ajax.service';
import { DealerSession } from '@app/services/session/dealer-session';
import { latest, partOf } from '@app/services/latest';
import { web } from '@app/services/server/web';

interface Vehicle {
  companyId: string;
  plateNo: string;
  imeiNo: string;
  status: string;
  vin: string;
}

interface HeldVehicles {
  /** The company that vehicles are assigned to and removed from. */
  company: string;
  vehicledetail: Vehicle[];
}

/** Assigns vehicles that the dealer holds to the dealer's own company, and removes them from it. */
@Component({
  selector: 'app-dealer-assign',
  imports: [ListPage],
  template: `
    <app-list-page
      heading="Vehicles to company"
      ticks="many"
      [rows]="vehicles"
      [columns]="columns"
      [actions]="actions"
      [empty]="{ text: '---' }"
    />
  `,
})
export class DealerAssignPage {
  private readonly ajax = inject(AjaxService);
  private readonly answers = inject(Answers);
  private readonly dealerid = inject(DealerSession).dealer.companySuffix;

  private readonly held = latest(
    () => this.ajax.ajaxGet<HeldVehicles>(web('/global/getAssignVehicle', { dealerid: this.dealerid })),
    { company: '', vehicledetail: [] },
  );
  protected readonly vehicles = partOf(this.held, ({ vehicledetail }) => vehicledetail);

  protected readonly columns: Column<Vehicle>[] = [
    { field: 'companyId', title: 'Company Id' },
    { field: 'plateNo', title: 'Plate No' },
    { field: 'imeiNo', title: 'IMEI No' },
    { field: 'status', title: 'Status' },
  ];

  protected readonly actions: Action<Vehicle>[] = [
    {
      label: 'Assign',
      icon: 'enter-outline',
      ask: { header: ' Confirm', message: 'Are you sure you want to assign?' },
      onTicked: vehicles => this.save(vehicles),
    },
    {
      label: 'Remove',
      icon: 'exit-outline',
      ask: { header: ' Confirm', message: 'Are you sure you want to remove?' },
      onTicked: vehicles => this.remove(vehicles),
    },
    { label: 'Clear', icon: 'refresh-outline', run: () => this.held.reload() },
  ];

  private async save(vehicles: readonly Vehicle[]) {
    const request = this.ajax.ajaxPostWithBody(this.address('/global/saveAssignVehicle'), vinsOf(vehicles));
    if (await this.answers.tell(request, { accepted: 'Vehicle Assigned Successfully' })) this.held.reload();
  }

  private async remove(vehicles: readonly Vehicle[]) {
    const request = this.ajax.ajaxDeleteWithBody(this.address('/global/removeAssignedVehicle'), vinsOf(vehicles));
    if (await this.answers.tell(request, { accepted: 'Vehicle Removed Successfully' })) this.held.reload();
  }

  private address(path: string) {
    return web(path, { companyid: this.held.value().company });
  }
}

const vinsOf = (vehicles: readonly Vehicle[]) => vehicles.map(({ vin }) => vin);
