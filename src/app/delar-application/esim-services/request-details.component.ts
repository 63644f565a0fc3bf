import { Component, inject, input } from '@angular/core';
import { Answers, takesAway } from '@app/blocks/answers';
import { Column } from '@app/blocks/data-grid/column';
import { sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listed } from '@app/services/latest';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { companyid } from '../shared/service-requests/request-lines';
import { RequestDetails } from './request-details';
import { RequestedService } from './requested-service';

/** The devices in the user's requests for one kind of service. Each can be taken out of its request. */
@Component({
  selector: 'app-request-details',
  imports: [ListPage],
  template: `<app-list-page [heading]="of().heading" [of]="table" />`,
})
export class RequestDetailsComponent {
  private readonly answers = inject(Answers);
  private readonly dealer = inject(DealerSession).dealer.userId;

  readonly of = input.required<RequestDetails>();

  private readonly devices = listed<RequestedService>(() => get(this.of().list, { companyid, dealer: this.dealer }));

  protected readonly table: Table<RequestedService> = {
    rows: this.devices,
    key: ({ renewalrequestid, imei }) => `${renewalrequestid} ${imei}`,
    none: 'No devices',
    empty: { text: '--', also: [0] },
    columns: (): Column<RequestedService>[] => [
      ...this.of().columns,
      {
        button: 'Remove',
        removes: true,
        ask: { header: 'Confirm', message: 'Are you sure want to Remove?' },
        press: device => void this.remove(device),
      },
    ],
    exports: () => [sheet<RequestedService>(this.of().file, undefined, '')],
  };

  private async remove({ renewalrequestid: requestid, imei }: RequestedService) {
    const request = get(this.of().remove, { requestid, imei });
    if (await this.answers.tell(request, { accepted: this.of().removed, ...takesAway })) this.devices.reload();
  }
}
