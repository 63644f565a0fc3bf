import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ServerActions, removalOptions } from '@app/blocks/server-actions';
import { FieldComponent } from '@app/blocks/form/field.component';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { Questions } from '@app/blocks/questions';
import { mapResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { Server, parseRecordWithList } from '@app/services/server/server';

/** A vehicle whose data is forwarded to an external server. */
interface ForwardedVehicle {
  imeino: string;
  vin: string;
  plateno: string;
  'Data Received': string;
  'Data Sent': string;
  thirdpartyserver: string;
  updateddate: string;
  deletestatus: string;
}

export interface Forwarding {
  thirdpartyurl: string;
  thirdpartyvins: ForwardedVehicle[];
}

/** Lists the vehicles whose data is forwarded to the selected external server. The user can add and delete vehicles. */
@Component({
  selector: 'app-third-party-vin',
  imports: [FieldComponent, IonButton, ListPage, SearchComponent],
  template: `
    <app-list-page heading="VIN forwarding" [table]="vehicles">
      <app-search search [resource]="forwarding" (cleared)="imeino.set('')" />
      @if (forwarding.loaded()) {
        <form class="tool" search (submit)="$event.preventDefault(); addVehicle()">
          <app-field class="address" label="URL" [required]="true">
            <input #address placeholder="URL" [value]="url()" (input)="url.set(address.value.trim())" />
          </app-field>
          <app-field label="IMEI" [required]="true">
            <input
              #device
              inputmode="numeric"
              placeholder="IMEI"
              [value]="imeino()"
              (input)="imeino.set(device.value.trim())"
            />
          </app-field>
          <ion-button class="tool" fill="outline" type="submit">Add</ion-button>
        </form>
      }
    </app-list-page>
  `,
  styles: `
    .address {
      width: 228px;
    }

    @media (max-width: 767px) {
      .address {
        flex-basis: 100%;
      }
    }
  `,
})
export class ThirdPartyVinPage {
  private readonly serverActions = inject(ServerActions);
  private readonly questions = inject(Questions);
  private readonly server = inject(Server);

  protected readonly imeino = signal('');
  protected readonly forwarding = searchResource<Forwarding, 'thirdpartyservers'>({
    fields: {
      thirdpartyservers: {
        label: 'Outside server',
        choices: () => this.server.loadChoices(get('/global/getThirdparty')),
        required: true,
      },
    },
    request: ({ thirdpartyservers }) => get('/global/getThirdpartyVinsAndUrl', { thirdpartyservers }),
    parseRows: response => {
      // Some servers send `null` or an empty string if no vehicles are forwarded.
      if (!response) return [{ thirdpartyurl: '', thirdpartyvins: [] }];
      const forwarding = parseRecordWithList<Forwarding>(response, 'thirdpartyvins');
      return forwarding ? [forwarding] : undefined;
    },
    // Clear the list as soon as the user picks another server. Otherwise, they could add a vehicle to the new server
    // with the previous server's URL.
    keepRowsUntil: 'searchStarts',
  });
  private readonly storedUrl = computed(() => this.forwarding.value()[0]?.thirdpartyurl ?? '');
  /**
   * The URL in the input field. If the list reloads by itself, the user's edits stay, unless the stored URL has
   * changed. Clicking "Refresh", adding a vehicle or searching again resets the field to the stored URL.
   */
  protected readonly url = linkedSignal(() => {
    // Read the search too, because two servers may have the same stored URL.
    this.forwarding.sentEntries();
    return this.storedUrl();
  });

  protected readonly vehicles: Table<ForwardedVehicle> = {
    rows: mapResource(this.forwarding, ([forwarding]) => forwarding?.thirdpartyvins ?? []),
    key: 'vin',
    ticks: 'many',
    pageSizes: [10, 20, 50, 100],
    prompt: 'Choose an outside server and press Search to see the vehicles whose data it receives.',
    columns: [
      { field: 'imeino', title: 'Imei Number' },
      { field: 'vin', title: 'Vin' },
      { field: 'plateno', title: 'Plate No' },
      { field: 'Data Received', title: 'Data Received' },
      { field: 'Data Sent', title: 'Data Send' },
      { field: 'thirdpartyserver', title: 'Third Party Server' },
      { field: 'updateddate', title: 'Send Date', kind: 'date' },
      { field: 'deletestatus', title: 'Delete Status' },
    ],
    actions: [
      { label: 'Refresh', icon: 'refresh-outline', when: this.forwarding.loaded, run: () => this.refresh() },
      {
        label: 'Delete',
        icon: 'trash-outline',
        isDestructive: true,
        confirmation: { header: ' Delete', message: 'Are you sure you want to delete?' },
        onTicked: vehicles => this.deleteVehicles(vehicles),
      },
    ],
    exports: [excelFile<ForwardedVehicle>('Third Party API')],
  };

  protected async addVehicle() {
    const { thirdpartyservers } = this.forwarding.entries;
    if (!(await this.questions.ask({ header: ' Confirm', message: 'Are you sure you want to save?' }))) return;
    const vehicle = { thirdpartyservers, url: this.url(), imeino: this.imeino() };
    const isAdded = await this.serverActions.submit(post('/global/saveThirdpartyVins', vehicle), {
      successResponse: { 'third party vin saved successfully': 'Third Party Vin saved successfully' },
      showMessageAs: 'toast',
      showRefusalAs: 'alert',
    });
    if (isAdded) this.refresh();
  }

  private refresh() {
    this.url.set(this.storedUrl());
    this.forwarding.reload();
  }

  private async deleteVehicles(vehicles: readonly ForwardedVehicle[]) {
    const forwardings = vehicles.map(({ thirdpartyserver, vin }) => ({ thirdpartyservers: thirdpartyserver, vin }));
    const isDeleted = await this.serverActions.submit(post('/global/DeleteThirdpartyVins', forwardings), {
      successResponse: { 'third party vins removed successfully': 'Third Party Vins Removed Successfully' },
      refusalMessages: 'Please Contact Support Team',
      ...removalOptions,
    });
    if (!isDeleted) return;
    this.imeino.set('');
    this.forwarding.clear();
  }
}
