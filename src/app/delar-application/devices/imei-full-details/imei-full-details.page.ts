import { Component, computed, DestroyRef, inject, linkedSignal } from '@angular/core';
import { from, map } from 'rxjs';
import { Outcome } from '@app/blocks/answers';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { lookUp } from '@app/blocks/list-page/look-up';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { tableOf } from '@app/blocks/list-page/table';
import { knownText } from '@app/services/known';
import { latest, listed } from '@app/services/latest';
import { openPaths } from '@app/services/server/open-paths';
import { get } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { CardRequest } from '../../shared/cards/status-history.component';
import {
  simOrderColumns,
  SimOrder,
  smsWhitelistColumns,
  SmsWhitelist,
  whitelisting,
} from '../../shared/cards/whitelisting';
import { factsOf } from '../record-facts';

/** What the tabs ask with. Servers tell more. */
export interface ImeiDetails {
  imeiNo: string;
  simNo2: string;
}

const tabs = ['Device Status History', 'SMS Whitelisting', 'Order Events'] as const;
type Tab = (typeof tabs)[number];

/** The list itself says that it loads, or did not come. */
const quietly = { loader: false, silence: '' };

const first = 'Search for an IMEI to see everything that is known about it.';

/** All that is known of a device: its requests, who may write to its second SIM, and what the provider did with it. */
@Component({
  selector: 'app-imei-full-details',
  imports: [ListPage, ModeSwitchComponent, SearchComponent],
  template: `
    <app-list-page heading="IMEI details" [of]="table()">
      <ng-container ngProjectAs="[search]">
        <app-search [of]="found" />
        @if (details()) {
          <dl>
            @for (fact of facts(); track $index) {
              <div>
                <dt>{{ fact.name }}</dt>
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
    /* Servers may know much, and the list keeps its room. Half a line tells that more can be scrolled to. */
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
  private readonly whitelisting = whitelisting();
  private readonly dealer = inject(DealerSession).dealer.userId;

  protected readonly tabs = tabs;
  protected readonly found = lookUp<ImeiDetails, 'imeiNo'>({
    fields: { imeiNo: { label: 'IMEI', kind: 'number', required: true } },
    request: ({ imeiNo }) => get('/global/getAllImeiNoDetails', { imeiNo, dealer: this.dealer }),
    read: (details, { imeiNo }) =>
      isRecordList([details]) ? [Object.assign(details as ImeiDetails, { imeiNo })] : undefined,
    accepts: details => isRecordList([details]) && (details as { message?: string }).message !== 'No Record Found.',
    former: 'go',
    linked: true,
  });
  protected readonly details = computed((): ImeiDetails | undefined => this.found.value()[0]);
  protected readonly tab = linkedSignal<unknown, Tab>({ source: this.details, computation: () => tabs[0] });
  protected readonly facts = computed(() =>
    factsOf(this.details()!, this.details()!.imeiNo).filter(({ text }) => knownText(text)),
  );

  /** Each table loads when its tab opens, and only for the device in sight. */
  private readonly deviceAt = (tab: Tab) => (this.tab() === tab ? this.details() : undefined);
  private readonly tables = {
    'Device Status History': tableOf<CardRequest>({
      first,
      rows: listed<CardRequest>(() => {
        const device = this.deviceAt('Device Status History');
        return device && get(openPaths.statusHistory, { imeino: device.imeiNo });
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
    'SMS Whitelisting': tableOf<SmsWhitelist>({
      first,
      rows: this.listed('SMS Whitelisting', this.whitelisting.sms),
      columns: smsWhitelistColumns,
    }),
    'Order Events': tableOf<SimOrder>({
      first,
      rows: this.listed('Order Events', this.whitelisting.orders),
      columns: simOrderColumns,
    }),
  };
  private readonly search = tableOf<ImeiDetails>({ first, rows: this.found, columns: [] });
  protected readonly table = computed(() => (this.details() ? this.tables[this.tab()] : this.search));

  private listed<T>(
    tab: Tab,
    ask: (simno: string, shown: typeof quietly & { isWanted: () => boolean }) => Promise<Outcome<T[]>>,
  ) {
    return latest(() => {
      const device = this.deviceAt(tab);
      if (!device) return undefined;
      const isWanted = () => !this.left.destroyed && this.deviceAt(tab) === device;
      return from(ask(device.simNo2, { ...quietly, isWanted })).pipe(
        map(({ accepted, text, value }) => (accepted ? value! : text === undefined ? null : [])),
      );
    }, []);
  }
}
