import { Component, computed, inject, signal } from '@angular/core';
import { from, map } from 'rxjs';
import { Answers, Outcome } from '@app/blocks/answers';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { tableOf } from '@app/blocks/list-page/table';
import { latest } from '@app/services/latest';
import { openPaths } from '@app/services/server/open-paths';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { CardRequest } from '../../shared/cards/status-history.component';
import {
  simOrderColumns,
  SimOrder,
  smsWhitelistColumns,
  SmsWhitelist,
  whitelisting,
} from '../../shared/cards/whitelisting';
import { SearchEntryComponent } from '../../shared/search-entry.component';

export interface ImeiDetails {
  imeiNo: string;
  deviceModel?: string;
  simNo1?: string;
  simNo2: string;
  dealerName?: string;
}

const tabs = ['Device Status History', 'SMS Whitelisting', 'Order Events'] as const;
type Tab = (typeof tabs)[number];

/** The list itself says that it loads, or did not come. */
const quietly = { loader: false, silence: '' };

/** All that is known of a device: its requests, who may write to its second SIM, and what the provider did with it. */
const first = 'Search for an IMEI to see all that is known of it.';

@Component({
  selector: 'app-imei-full-details',
  imports: [SearchEntryComponent, ListPage, ModeSwitchComponent],
  template: `
    <app-list-page heading="IMEI details" [of]="table()">
      <ng-container ngProjectAs="[search]">
        <app-search-entry [(text)]="imei" (sent)="search()" />
        @if (details()) {
          <app-mode-switch label="Details" [modes]="tabs" [(mode)]="tab" />
          <span>{{ summary() }}</span>
        }
      </ng-container>
    </app-list-page>
  `,
})
export class ImeiFullDetailsPage {
  private readonly answers = inject(Answers);
  private readonly server = inject(Server);
  private readonly whitelisting = whitelisting();
  private readonly dealer = inject(DealerSession).dealer.userId;

  protected readonly tabs = tabs;
  protected readonly tab = signal<Tab>(tabs[0]);
  protected readonly imei = signal('');
  protected readonly details = signal<ImeiDetails | undefined>(undefined);
  protected readonly summary = computed(() => {
    const { deviceModel, simNo1, simNo2, dealerName } = this.details()!;
    const sims = [simNo1, simNo2].filter(Boolean).join(' and ');
    return [deviceModel, sims && `SIM ${sims}`, dealerName].filter(Boolean).join(' · ');
  });

  /** Each table loads when its tab opens, and only for the device in sight. */
  private readonly deviceAt = (tab: Tab) => (this.tab() === tab ? this.details() : undefined);
  private readonly tables = {
    'Device Status History': tableOf<CardRequest>({
      first,
      rows: latest(() => {
        const device = this.deviceAt('Device Status History');
        return device && this.server.list<CardRequest>(get(openPaths.statusHistory, { imeino: device.imeiNo }));
      }, []),
      columns: [
        { field: 'requestid', title: 'Request No', width: 110 },
        { field: 'requestdate', title: 'Request Date', width: 130, kind: 'date' },
        { field: 'requesteddealer', title: 'Request Dealer', width: 130 },
        { field: 'invoiceno', title: 'Invoice No', width: 120 },
        { field: 'imei', title: 'IMEI No', width: 150 },
        { field: 'commercialactivationdate', title: 'Card Activated Date', width: 150, kind: 'date' },
        { field: 'cardenddate', title: 'Card End Date', width: 130, kind: 'date' },
        { field: 'cardstatus', title: 'Card Status', width: 110 },
        { field: 'latestcomment', title: 'Comment', width: 200 },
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
  protected readonly table = computed(() => this.tables[this.tab()]);

  private listed<T>(tab: Tab, ask: (simno: string, shown: typeof quietly) => Promise<Outcome<T[]>>) {
    return latest(() => {
      const device = this.deviceAt(tab);
      if (!device) return undefined;
      return from(ask(device.simNo2, quietly)).pipe(
        map(({ accepted, text, value }) => (accepted ? value! : text === undefined ? null : [])),
      );
    }, []);
  }

  protected async search() {
    this.details.set(undefined);
    this.tab.set(tabs[0]);
    const request = get('/global/getAllImeiNoDetails', { imeiNo: this.imei(), dealer: this.dealer });
    const { accepted, value } = await this.answers.send<ImeiDetails>(request, {
      accepted: {
        when: (details, text) => !text && !Array.isArray(details) && Object.keys(details).length > 0,
        say: '',
      },
    });
    if (accepted) this.details.set({ ...value!, imeiNo: value!.imeiNo ?? this.imei() });
  }
}
