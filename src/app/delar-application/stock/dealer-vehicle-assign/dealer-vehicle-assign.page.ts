import { Component, inject, signal } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { Column } from '@app/blocks/data-grid/column';
import { Action } from '@app/blocks/list-page/action';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { SearchChoiceComponent } from '@app/blocks/search-choice/search-choice.component';
import { AjaxService } from '@app/services/server/ajax.service';
import { DealerSession } from '@app/services/session/dealer-session';
import { SearchDealerAssignPipe } from '@app/services/filters/search.pipes';
import { latest } from '@app/services/latest';
import { web } from '@app/services/server/web';

interface Vehicle {
  vin: string;
  imei: string;
  plateno: string;
  companyid: string;
}

interface SubDealer {
  /** What the server knows the dealer by. */
  id: string;
  name: string;
}

/** The maker's company login, on whose behalf vehicles are assigned. */
const companyId = 'qenta-ca';

const assigned = {
  'Dealer Vehicle Assigned Successfully': 'Updated Successfully',
  'Dealer Vehicle UnAssigned Successfully': 'Updated Successfully',
};

/** Assigns vehicles to the dealer who is logged in, and takes them away. */
@Component({
  selector: 'app-dealer-vehicle-assign',
  imports: [ListPage, ModeSwitchComponent, SearchChoiceComponent, SearchDealerAssignPipe],
  template: `
    <app-list-page
      heading="Vehicles to dealers"
      ticks="many"
      [rows]="vehicles"
      [only]="vehicles.value() | searchDealerAssign: text()"
      [columns]="columns"
      [actions]="actions"
    >
      <ng-container ngProjectAs="[search]">
        <app-mode-switch label="Vehicles" [modes]="['Unassigned', 'Assigned']" [(mode)]="type" />
        <app-search-choice
          class="tool"
          label="Sub-dealer"
          placeholder="Sub-dealer"
          [choices]="dealers.value()"
          [textOf]="nameOf"
          [value]="salesDealer()"
          (chosen)="salesDealer.set($event)"
        />
        <input
          #search
          class="tool"
          type="search"
          placeholder="Search IMEI"
          aria-label="Search IMEI"
          (input)="text.set(search.value)"
        />
      </ng-container>
    </app-list-page>
  `,
})
export class DealerVehicleAssignPage {
  private readonly ajax = inject(AjaxService);
  private readonly answers = inject(Answers);
  private readonly dealer = inject(DealerSession).dealer;

  protected readonly type = signal<'Unassigned' | 'Assigned'>('Unassigned');
  protected readonly salesDealer = signal<SubDealer | undefined>(undefined);
  protected readonly text = signal('');

  protected readonly dealers = latest(
    () => this.ajax.ajaxGetPerference<SubDealer[]>(web('/login/getSubDealer', { companyid: this.dealer.companyId })),
    [],
  );
  protected readonly nameOf = ({ name }: SubDealer) => name;

  protected readonly vehicles = latest(() => this.ajax.ajaxGet<Vehicle[]>(this.listAddress()), []);

  protected readonly columns: Column<Vehicle>[] = [
    { field: 'imei', title: 'IMEI No' },
    { field: 'plateno', title: 'Plate No' },
    { field: 'vin', title: 'VIN' },
    { field: 'companyid', title: 'Company Id' },
  ];

  protected readonly actions: Action<Vehicle>[] = [
    { label: 'Clear', when: () => !!this.salesDealer(), run: () => this.salesDealer.set(undefined) },
    {
      label: 'Assign',
      icon: 'enter-outline',
      when: () => this.type() === 'Unassigned',
      ask: {
        header: 'Assign Dealer',
        message: 'Are you sure? You want to assign this stock to your company ',
        ok: 'Confirm',
      },
      onTicked: vehicles => this.submit('/login/saveDealerVehicles', vehicles),
    },
    {
      label: 'Unassign',
      icon: 'exit-outline',
      when: () => this.type() === 'Assigned',
      ask: {
        header: 'Unassign Dealer',
        message: 'Are you sure? You want to unassign this stock to your company ',
        ok: 'Confirm',
      },
      onTicked: vehicles => this.submit('/login/DeleteDealerVehicles', vehicles),
    },
  ];

  private listAddress() {
    const userid = this.dealer.userId;
    const companyid = this.dealer.companyId;
    const dealer = this.salesDealer()?.id;
    if (this.type() === 'Assigned') {
      return dealer
        ? web('/login/getAssignedCompanyVehicles', { userid, dealer })
        : web('/login/getAssignedVehicles', { userid });
    }
    return dealer
      ? web('/login/getUnassignedCompanyVehicles', { companyid, userid, dealer })
      : web('/login/getUnassignedVehicles', { companyid, userid });
  }

  private async submit(path: string, vehicles: readonly Vehicle[]) {
    const entries = vehicles.map(({ vin }) => ({ vin, companyId, userId: this.dealer.userId }));
    const request = this.ajax.ajaxPostWithString(web(path), entries);
    if (await this.answers.tell(request, { accepted: assigned, by: 'toast', refusedBy: 'alert' })) {
      this.vehicles.reload();
    }
  }
}
