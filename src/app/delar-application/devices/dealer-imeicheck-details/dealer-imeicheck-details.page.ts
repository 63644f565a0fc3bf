import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { latest } from '@app/services/latest';
import { get } from '@app/services/server/request';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { findRows } from '../../shared/find-rows';

export interface HeldDevice {
  imeiNo: string;
  simcardNo: string;
  deviceManufacturer: string;
  deviceModel: string;
  /** Who holds it now. */
  currentAgency: string;
}

/** The devices that a dealer holds. */
@Component({
  selector: 'app-dealer-imeicheck-details',
  imports: [ChoiceFieldComponent, IonButton, ListPage],
  template: `
    <app-list-page heading="IMEIs by dealer" [of]="table">
      <form class="tool" search (submit)="$event.preventDefault(); search()">
        <app-choice-field class="tool" label="Dealer" placeholder="Dealer" [choices]="dealers" [(value)]="dealer" />
        <ion-button class="tool" fill="outline" type="submit" [disabled]="!dealer()">Search</ion-button>
      </form>
    </app-list-page>
  `,
})
export class DealerImeicheckDetailsPage {
  private readonly find = findRows();
  private readonly lists = inject(DealerLists);

  protected readonly dealers = latest(() => this.lists.esimDealers(), []);
  protected readonly dealer = signal<string | undefined>('');
  protected readonly devices = signal<HeldDevice[] | undefined>(undefined);

  protected readonly table: Table<HeldDevice> = {
    rows: this.devices,
    first: 'Choose a dealer to see the devices that he holds.',
    columns: [
      { field: 'imeiNo', title: 'IMEI No' },
      { field: 'simcardNo', title: 'SIM No' },
      { field: 'deviceManufacturer', title: 'Manufacturer' },
      { field: 'deviceModel', title: 'Device Model' },
      { field: 'currentAgency', title: 'Current Agency' },
    ],
  };

  protected async search() {
    this.devices.set(undefined);
    const request = get('/global/getimeinolist', { dealername: this.dealer() });
    const devices = await this.find<HeldDevice>(request, 'No record found');
    if (devices?.length) this.devices.set(devices);
  }
}
