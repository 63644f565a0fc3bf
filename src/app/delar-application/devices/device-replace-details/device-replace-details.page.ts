/*
 * Switches one list between three tables: all replacements, the history of an IMEI, and the
 * devices found by a search. The `view` signal picks the table. The box and IMEI signals are bound
 * both ways to the search form and supply the parameters of the lookups. After a successful
 * replacement or removal, the page goes back to the full list. Separately, the user can upload a
 * sheet of exchanges to replace devices in bulk.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { lookUp } from '@app/blocks/list-page/look-up';
import { tableOf } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { latest } from '@app/services/latest';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DeviceSearchComponent } from '../device-search.component';
import {
  confirmedSheet,
  deviceRemoval,
  FoundDevice,
  foundDeviceColumns,
  removalQuestion,
  searchDevices,
} from '../found-devices';
import { PreviewedSheetComponent } from '../previewed-sheet.component';
import { Replacement, replacementColumns } from '../replacement';
import { AddDeviceComponent } from './add-device.component';
import { ReplaceComponent } from './replace.component';

/** The ICCID and IMEI of a device, and of the one that takes its place. */
export interface Exchange {
  oldiccidno: string;
  oldimeino: string;
  newiccidno: string;
  newimeino: string;
}

/** Lists the devices that took the place of others, and replaces more of them. */
@Component({
  selector: 'app-device-replace-details',
  imports: [DeviceSearchComponent, IonButton, ListPage, PreviewedSheetComponent],
  template: `
    <app-list-page heading="Device replacement" [of]="table()" [(current)]="current">
      <ng-container ngProjectAs="[search]">
        <app-device-search [(boxno)]="boxno" [(imeino)]="imeino" (sent)="search()">
          <ion-button class="tool" fill="outline" (click)="showHistory()">History</ion-button>
          @if (view() !== 'all') {
            <ion-button class="tool" fill="outline" (click)="show('all')">All replacements</ion-button>
          }
        </app-device-search>
        <app-previewed-sheet [upload]="list" />
      </ng-container>
    </app-list-page>
  `,
})
export class DeviceReplaceDetailsPage {
  private readonly popups = inject(Popups);
  private readonly remove = deviceRemoval();
  private readonly server = inject(Server);

  protected readonly boxno = signal('');
  protected readonly imeino = signal('');
  protected readonly view = signal<'all' | 'history' | 'found'>('all');
  protected readonly current = signal<object | undefined>(undefined);

  /**
   * The keys are those of `Exchange`, and all four are required. The rows go out together in one
   * request.
   */
  protected readonly list = confirmedSheet<Exchange>(
    { oldiccidno: 'required', oldimeino: 'required', newiccidno: 'required', newimeino: 'required' },
    rows => post('/esim/replacebulknewdevice', rows),
  );

  private readonly exports = [sheet('Device Replace Details')];
  private readonly addition = { label: 'Add device', run: () => this.popups.open(AddDeviceComponent) };
  /**
   * The arrow function reads both signals when the lookup runs, not when this field is set, so it
   * uses what the user has typed by then.
   */
  private readonly found = lookUp<FoundDevice>(() => searchDevices(this.boxno(), this.imeino()));
  private readonly history = lookUp<Replacement>(() => get('/esim/getdevicereplaced', { imei: this.imeino() }));

  /**
   * `tables` is declared below, which works because a computed signal doesn't run its function
   * until it's first read.
   */
  protected readonly table = computed(() => this.tables[this.view()]);
  /**
   * The initializer reads `exports`, `addition`, `found` and `history`, so those fields must stay
   * above it. The source of the full list returns `undefined` instead of a request in the other
   * two views. The history table leaves out the last of the shared columns.
   */
  private readonly tables = {
    all: tableOf<Replacement>({
      rows: latest(
        () => (this.view() === 'all' ? this.server.list<Replacement>(get('/esim/getAllDeviceReplaced')) : undefined),
        [],
      ),
      none: 'No replacements',
      columns: replacementColumns,
      actions: [this.addition],
      exports: this.exports,
    }),
    history: tableOf<Replacement>({
      rows: this.history,
      first: 'Search for a box or an IMEI.',
      none: 'No replacements',
      columns: replacementColumns.slice(0, -1),
      actions: [this.addition],
      exports: this.exports,
    }),
    found: tableOf<FoundDevice>({
      rows: this.found,
      first: 'Search for a box or an IMEI.',
      none: 'No device found',
      columns: foundDeviceColumns,
      actions: [
        this.addition,
        { label: 'Replace', onRow: device => this.replace(device) },
        { label: 'Remove', removes: true, ask: removalQuestion, onRow: device => this.takeBack(device) },
      ],
      exports: this.exports,
    }),
  };

  protected search() {
    this.show('found');
    this.found.search();
  }

  protected showHistory() {
    this.show('history');
    this.history.search();
  }

  /**
   * Clears the selection along with the view, because a `FoundDevice` selected in one table would
   * mean nothing in a table of `Replacement` rows.
   */
  protected show(view: 'all' | 'history' | 'found') {
    this.current.set(undefined);
    this.view.set(view);
  }

  private async replace(value: FoundDevice) {
    // If the popup returns nothing, the found devices stay on screen. Otherwise, the view changes
    // from 'found' to 'all', and the source of the full list returns a new request.
    if (await this.popups.open(ReplaceComponent, { value })) this.show('all');
  }

  private async takeBack(device: FoundDevice) {
    // `remove` is the function that `deviceRemoval()` returned. A falsy result leaves the view and
    // the selection as they are.
    if (await this.remove(device)) this.show('all');
  }
}
