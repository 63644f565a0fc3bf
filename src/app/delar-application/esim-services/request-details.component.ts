import { Component, inject, input } from '@angular/core';
import { ServerActions, removalDefaults } from '@app/blocks/server-actions';
import { Column } from '@app/blocks/data-grid/column';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { manufacturerCompanyId } from '../shared/service-requests/request-lines';
import { RequestDetails } from './request-details';
import { RequestedService } from './requested-service';

/**
 * Lists the devices for which the user has requested one kind of service. Each device can be removed from its request.
 */
@Component({
  selector: 'app-request-details',
  imports: [ListPage],
  template: `<app-list-page [heading]="requestDetails().heading" [table]="table" />`,
})
export class RequestDetailsComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly dealer = inject(DealerSession).dealer.userId;

  readonly requestDetails = input.required<RequestDetails>();

  private readonly devices = listResource<RequestedService>(() =>
    get(this.requestDetails().list, { companyid: manufacturerCompanyId, dealer: this.dealer }),
  );

  protected readonly table: Table<RequestedService> = {
    rows: this.devices,
    key: ({ renewalrequestid, imei }) => `${renewalrequestid} ${imei}`,
    emptyMessage: 'No devices',
    emptyCells: { text: '--', alsoEmpty: [0] },
    columns: (): Column<RequestedService>[] => [
      ...this.requestDetails().columns,
      {
        button: 'Remove',
        isDestructive: true,
        confirmation: { header: 'Confirm', message: 'Are you sure want to Remove?' },
        onClick: device => void this.remove(device),
      },
    ],
    exports: () => [excelFile<RequestedService>(this.requestDetails().file, undefined, '')],
  };

  private async remove({ renewalrequestid: requestid, imei }: RequestedService) {
    const request = get(this.requestDetails().remove, { requestid, imei });
    if (
      await this.serverActions.submit(request, { successResponse: this.requestDetails().removed, ...removalDefaults })
    )
      this.devices.reload();
  }
}
