import { Component, computed, DestroyRef, inject, linkedSignal } from '@angular/core';
import { from, map } from 'rxjs';
import { noMessage, Outcome } from '@app/blocks/server-actions';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { genericTable } from '@app/blocks/list-page/table';
import { textOrEmpty } from '@app/services/missing-values';
import { serverResource, listResource } from '@app/services/server-resource';
import { serverPaths } from '@app/services/server/server-paths';
import { get } from '@app/services/server/request';
import { isDataRecord } from '@app/services/server/response-meaning';
import { DealerSession } from '@app/services/session/dealer-session';
import { CardHistoryEntry } from '../../shared/cards/status-history.component';
import {
  simOrderColumns,
  SimOrder,
  smsWhitelistColumns,
  SmsWhitelist,
  createWhitelistLoaders,
} from '../../shared/cards/whitelisting';
import { toCardDetails } from '../card-details';

/**
 * The fields that the tabs need for their requests. The server sends more, and `toCardDetails` picks the ones to
 * display.
 */
export interface ImeiDetails {
  imeiNo: string;
  simNo2: string;
}

const isDeviceRecord = (response: unknown): response is ImeiDetails & { message?: string } => isDataRecord(response);

const tabs = ['Device Status History', 'SMS Whitelisting', 'Order Events'] as const;
type Tab = (typeof tabs)[number];

/**
 * Turns off the loader and the "no response" message, because the list itself shows when it's loading or has failed.
 */
const silentOptions = { loader: false, noResponseMessage: noMessage };

type WhitelistLoader<T> = (
  simNo: string,
  options: typeof silentOptions & { showMessages: () => boolean },
) => Promise<Outcome<T[]>>;

const searchPrompt = 'Search for an IMEI to see everything that is known about it.';

/**
 * Shows a device's details, its service requests, the phone numbers that can text its second SIM, and the orders placed
 * with the provider for that SIM.
 */
@Component({
  selector: 'app-imei-full-details',
  imports: [ListPage, ModeSwitchComponent, SearchComponent],
  template: `
    <app-list-page heading="IMEI details" [table]="table()">
      <ng-container ngProjectAs="[search]">
        <app-search [resource]="search" />
        @if (device()) {
          <dl>
            @for (detail of details(); track $index) {
              <div>
                <dt>{{ detail.label }}</dt>
                <dd>{{ detail.text }}</dd>
              </div>
            }
          </dl>
          <app-mode-switch label="Details" [modes]="tabs" [(mode)]="tab" />
        }
      </ng-container>
    </app-list-page>
  `,
  styles: `
    /* Limit the height so that long details leave room for the list. The last visible line is cut in half to hint
       that there's more. */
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
  private readonly destroyRef = inject(DestroyRef);
  private readonly whitelistLoaders = createWhitelistLoaders();
  private readonly userId = inject(DealerSession).dealer.userId;

  protected readonly tabs = tabs;
  protected readonly search = searchResource<ImeiDetails, 'imeiNo'>({
    fields: { imeiNo: { label: 'IMEI', kind: 'number', required: true } },
    request: ({ imeiNo }) => get('/global/getAllImeiNoDetails', { imeiNo, dealer: this.userId }),
    parseRows: (response, { imeiNo = '' }) => (isDeviceRecord(response) ? [{ ...response, imeiNo }] : undefined),
    isSuccess: response => isDeviceRecord(response) && response.message !== 'No Record Found.',
    keepRowsUntil: 'searchStarts',
    keepInUrl: true,
  });
  protected readonly device = computed((): ImeiDetails | undefined => this.search.value()[0]);
  protected readonly details = computed(() => {
    const device = this.device()!;
    return toCardDetails(device, device.imeiNo).filter(({ text }) => textOrEmpty(text));
  });
  /** The selected tab. Goes back to the first one after each search. */
  protected readonly tab = linkedSignal<unknown, Tab>({ source: this.device, computation: () => tabs[0] });

  /** Returns the device only while the given tab is open, so that each tab's table is lazy-loaded. */
  private readonly getDeviceIfTabIsOpen = (tab: Tab) => (this.tab() === tab ? this.device() : undefined);
  private readonly tables = {
    'Device Status History': genericTable<CardHistoryEntry>({
      prompt: searchPrompt,
      rows: listResource<CardHistoryEntry>(() => {
        const device = this.getDeviceIfTabIsOpen('Device Status History');
        return device ? get(serverPaths.statusHistory, { imeino: device.imeiNo }) : undefined;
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
      prompt: searchPrompt,
      rows: this.createWhitelistResource('SMS Whitelisting', this.whitelistLoaders.loadSmsWhitelist),
      columns: smsWhitelistColumns,
    }),
    'Order Events': genericTable<SimOrder>({
      prompt: searchPrompt,
      rows: this.createWhitelistResource('Order Events', this.whitelistLoaders.loadOrders),
      columns: simOrderColumns,
    }),
  };
  private readonly tableBeforeSearch = genericTable<ImeiDetails>({
    prompt: searchPrompt,
    rows: this.search,
    columns: [],
  });
  protected readonly table = computed(() => (this.device() ? this.tables[this.tab()] : this.tableBeforeSearch));

  /**
   * Creates a resource that loads the SMS whitelist or the orders for the device's second SIM once the given tab is
   * open.
   */
  private createWhitelistResource<T>(tab: Tab, loadWhitelist: WhitelistLoader<T>) {
    return serverResource(() => {
      const device = this.getDeviceIfTabIsOpen(tab);
      if (!device) return undefined;
      const showMessages = () => !this.destroyRef.destroyed && this.getDeviceIfTabIsOpen(tab) === device;
      return from(loadWhitelist(device.simNo2, { ...silentOptions, showMessages })).pipe(map(toRows));
    }, []);
  }
}

/**
 * Returns the loaded rows, or `null` if there was no usable response. If the server refused the request, returns an
 * empty list, because a message already shows the reason.
 */
function toRows<T>({ accepted, text, value }: Outcome<T[]>) {
  if (accepted) return value!;
  const isRefused = text !== undefined;
  return isRefused ? [] : null;
}
