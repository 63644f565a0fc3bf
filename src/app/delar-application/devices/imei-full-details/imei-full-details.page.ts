import { Component, computed, DestroyRef, inject, linkedSignal } from '@angular/core';
import { from, map } from 'rxjs';
import { Outcome } from '@app/blocks/server-actions';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { genericTable } from '@app/blocks/list-page/table';
import { textOrEmpty } from '@app/services/missing-values';
import { serverResource, listResource } from '@app/services/server-resource';
import { provisionalPaths } from '@app/services/server/provisional-paths';
import { get } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { CardRequest } from '../../shared/cards/status-history.component';
import {
  simOrderColumns,
  SimOrder,
  smsWhitelistColumns,
  SmsWhitelist,
  createWhitelistLoaders,
} from '../../shared/cards/whitelisting';
import { factsOf } from '../record-facts';

/** The keys that the requests of the tabs need. Servers send more, and the page shows everything. */
export interface ImeiDetails {
  imeiNo: string;
  simNo2: string;
}

const tabs = ['Device Status History', 'SMS Whitelisting', 'Order Events'] as const;
type Tab = (typeof tabs)[number];

/** Turns off the loader and the message for a missing response, because the list itself shows both states. */
const quietly = { loader: false, noResponse: '' };

const prompt = 'Search for an IMEI to see everything that is known about it.';

/**
 * Shows everything that is known about a device: its service requests, the phone numbers that may send text messages to
 * its second SIM, and the provider's orders for that SIM.
 */
@Component({
  selector: 'app-imei-full-details',
  imports: [ListPage, ModeSwitchComponent, SearchComponent],
  template: `
    <app-list-page heading="IMEI details" [table]="table()">
      <ng-container ngProjectAs="[search]">
        <app-search [resource]="found" />
        @if (details()) {
          <dl>
            @for (fact of facts(); track $index) {
              <div>
                <dt>{{ fact.label }}</dt>
                <dd>{{ fact.text }}</dd>
              </div>
            }
          </dl>
          <app-mode-switch label="Details" [modes]="tabs" [(mode)]="tab" />
        }
      </ng-container>
    </app-list-page>
  `,
  styles: `
    /* Limits the height, so that long details leave room for the list. The last line is cut in half to show that
       there is more. */
    dl {
      display: flex;
      flex: 1 0 100%;
      flex-wrap: wrap;
      gap: 0 24px;
      max-height: 7.5lh;
      overflow-y: auto;
      font-size: var(--text-note);
    }

    div {
      display: flex;
      gap: 8px;
    }

    dt {
      color: var(--ink-soft);
    }

    dd {
      min-width: 0;
      overflow-wrap: anywhere;
    }
  `,
})
export class ImeiFullDetailsPage {
  private readonly left = inject(DestroyRef);
  private readonly whitelisting = createWhitelistLoaders();
  private readonly dealer = inject(DealerSession).dealer.userId;

  protected readonly tabs = tabs;
  protected readonly found = searchResource<ImeiDetails, 'imeiNo'>({
    fields: { imeiNo: { label: 'IMEI', kind: 'number', required: true } },
    request: ({ imeiNo }) => get('/global/getAllImeiNoDetails', { imeiNo, dealer: this.dealer }),
    parseRows: (details, { imeiNo }) =>
      isRecordList([details]) ? [Object.assign(details as ImeiDetails, { imeiNo })] : undefined,
    isSuccess: details => isRecordList([details]) && (details as { message?: string }).message !== 'No Record Found.',
    clearRowsOn: 'start',
    keepInUrl: true,
  });
  protected readonly details = computed((): ImeiDetails | undefined => this.found.value()[0]);
  protected readonly tab = linkedSignal<unknown, Tab>({ source: this.details, computation: () => tabs[0] });
  protected readonly facts = computed(() =>
    factsOf(this.details()!, this.details()!.imeiNo).filter(({ text }) => textOrEmpty(text)),
  );

  /** Returns the device if the tab is open, otherwise `undefined`. So each table loads only when its tab opens. */
  private readonly deviceAt = (tab: Tab) => (this.tab() === tab ? this.details() : undefined);
  private readonly tables = {
    'Device Status History': genericTable<CardRequest>({
      prompt,
      rows: listResource<CardRequest>(() => {
        const device = this.deviceAt('Device Status History');
        return device && get(provisionalPaths.statusHistory, { imeino: device.imeiNo });
      }),
      columns: [
        { field: 'requestid', title: 'Request No' },
        { field: 'requestdate', title: 'Request Date', kind: 'date' },
        { field: 'requesteddealer', title: 'Request Dealer' },
        { field: 'invoiceno', title: 'Invoice No' },
        { field: 'imei', title: 'IMEI No' },
        { field: 'commercialactivationdate', title: 'Card Activated Date', kind: 'date' },
        { field: 'cardenddate', title: 'Card End Date', kind: 'date' },
        { field: 'cardstatus', title: 'Card Status' },
        { field: 'latestcomment', title: 'Comment' },
      ],
    }),
    'SMS Whitelisting': genericTable<SmsWhitelist>({
      prompt,
      rows: this.listed('SMS Whitelisting', this.whitelisting.sms),
      columns: smsWhitelistColumns,
    }),
    'Order Events': genericTable<SimOrder>({
      prompt,
      rows: this.listed('Order Events', this.whitelisting.orders),
      columns: simOrderColumns,
    }),
  };
  private readonly search = genericTable<ImeiDetails>({ prompt, rows: this.found, columns: [] });
  protected readonly table = computed(() => (this.details() ? this.tables[this.tab()] : this.search));

  private listed<T>(
    tab: Tab,
    ask: (simno: string, shown: typeof quietly & { isStillNeeded: () => boolean }) => Promise<Outcome<T[]>>,
  ) {
    return serverResource(() => {
      const device = this.deviceAt(tab);
      if (!device) return undefined;
      const isStillNeeded = () => !this.left.destroyed && this.deviceAt(tab) === device;
      return from(ask(device.simNo2, { ...quietly, isStillNeeded })).pipe(
        map(({ accepted, text, value }) => (accepted ? value! : text === undefined ? null : [])),
      );
    }, []);
  }
}
