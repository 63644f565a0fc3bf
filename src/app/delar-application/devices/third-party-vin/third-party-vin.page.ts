import { Component, inject, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Questions } from '@app/blocks/questions';
import { latest, partOf } from '@app/services/latest';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** A vehicle whose data goes to an outside server. */
export interface ForwardedVehicle {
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

/** The vehicles whose data goes to the servers of others, server by server. */
@Component({
  selector: 'app-third-party-vin',
  imports: [ChoiceFieldComponent, IonButton, ListPage],
  template: `
    <app-list-page heading="VIN forwarding" [of]="vehicles">
      <form class="tool" search (submit)="$event.preventDefault(); show()">
        <app-choice-field
          class="tool"
          label="Outside server"
          placeholder="Outside server"
          [choices]="servers"
          [(value)]="chosen"
        />
        <ion-button class="tool" fill="outline" type="submit" [disabled]="!chosen()">Show</ion-button>
      </form>
      @if (forwarding.known()) {
        <form class="tool" search (submit)="$event.preventDefault(); add()">
          <input
            #address
            class="tool address"
            placeholder="URL"
            aria-label="URL"
            [value]="url()"
            (input)="url.set(address.value)"
          />
          <input
            #device
            class="tool"
            inputmode="numeric"
            placeholder="IMEI"
            aria-label="IMEI"
            [value]="imeino()"
            (input)="imeino.set(device.value)"
          />
          <ion-button class="tool" fill="outline" type="submit" [disabled]="!url() || !imeino()">Add</ion-button>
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
  private readonly answers = inject(Answers);
  private readonly questions = inject(Questions);
  private readonly server = inject(Server);

  protected readonly servers = latest(() => this.server.words(get('/global/getThirdparty')), []);
  protected readonly chosen = signal<string | undefined>('');
  /** Another choice hides the list, so that nothing is added to one server with the URL of another. */
  protected readonly shown = linkedSignal<string | undefined, string | undefined>({
    source: this.chosen,
    computation: () => undefined,
  });

  protected readonly forwarding = latest<Forwarding>(
    () => {
      const thirdpartyservers = this.shown();
      if (!thirdpartyservers) return undefined;
      return this.server.record<Forwarding>(
        get('/global/getThirdpartyVinsAndUrl', { thirdpartyservers }),
        'thirdpartyvins',
      );
    },
    { thirdpartyurl: '', thirdpartyvins: [] },
  );
  protected readonly url = linkedSignal(() => this.forwarding.value().thirdpartyurl ?? '');
  protected readonly imeino = signal('');

  protected readonly vehicles: Table<ForwardedVehicle> = {
    rows: partOf(this.forwarding, ({ thirdpartyvins }) => thirdpartyvins ?? []),
    ticks: 'many',
    first: 'Choose an outside server to see the vehicles whose data it gets.',
    columns: [
      { field: 'imeino', title: 'Imei Number', width: 130 },
      { field: 'vin', title: 'Vin', width: 130 },
      { field: 'plateno', title: 'Plate No', width: 130 },
      { field: 'Data Received', title: 'Data Received', width: 180 },
      { field: 'Data Sent', title: 'Data Send', width: 130 },
      { field: 'thirdpartyserver', title: 'Third Party Server', width: 170 },
      { field: 'updateddate', title: 'Send Date', width: 130, kind: 'date' },
      { field: 'deletestatus', title: 'Delete Status', width: 130 },
    ],
    actions: [
      { label: 'Refresh', icon: 'refresh-outline', when: () => !!this.shown(), run: () => this.forwarding.reload() },
      { label: 'Clear', when: () => !!this.chosen(), run: () => this.clear() },
      {
        label: 'Delete',
        icon: 'trash-outline',
        removes: true,
        ask: { header: ' Delete', message: 'Are you sure you want to delete?' },
        onTicked: vehicles => this.delete(vehicles),
      },
    ],
    exports: [sheet<ForwardedVehicle>('Third Party API')],
  };

  protected show() {
    if (this.shown()) this.forwarding.reload();
    else this.shown.set(this.chosen());
  }

  protected async add() {
    const thirdpartyservers = this.shown();
    if (!(await this.questions.ask({ header: ' Confirm', message: 'Are you sure you want to save?' }))) return;
    const vehicle = { thirdpartyservers, url: this.url(), imeino: this.imeino() };
    const isAdded = await this.answers.tell(post('/global/saveThirdpartyVins', vehicle), {
      accepted: { 'third party vin saved successfully': 'Third Party Vin saved successfully' },
      by: 'toast',
      refusedBy: 'alert',
    });
    if (isAdded) this.forwarding.reload();
  }

  private async delete(vehicles: readonly ForwardedVehicle[]) {
    const removed = vehicles.map(({ thirdpartyserver, vin }) => ({ thirdpartyservers: thirdpartyserver, vin }));
    const isRemoved = await this.answers.tell(post('/global/DeleteThirdpartyVins', removed), {
      accepted: { 'third party vins removed successfully': 'Third Party Vins Removed Successfully' },
      refused: 'Please Contact Support Team',
    });
    if (isRemoved) this.clear();
  }

  private clear() {
    this.chosen.set('');
    this.imeino.set('');
  }
}
