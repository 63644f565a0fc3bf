import { Component, inject, input } from '@angular/core';
import { ServerActions, removalOptions } from '@app/blocks/server-actions';
import { Column } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { listResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { manufacturerCompanyId } from '../shared/service-requests/request-lines';
import { RequestedDeviceList } from './request-details';
import { RequestedService } from './requested-service';

/**
 * Lists the devices with a request for one kind of service, e.g. a top-up. Dealers only see their own requests. Each
 * row has a button that removes the device from its request.
 */
@Component({
  selector: 'app-request-details',
  imports: [ListPage],
  template: `<app-list-page [heading]="deviceList().heading" [table]="table" />`,
})
export class RequestDetailsComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly userId = inject(DealerSession).dealer.userId;

  readonly deviceList = input.required<RequestedDeviceList>();

  private readonly devices = listResource<RequestedService>(() =>
    get(this.deviceList().listPath, { companyid: manufacturerCompanyId, dealer: this.userId }),
  );

  protected readonly table: Table<RequestedService> = {
    rows: this.devices,
    key: ({ renewalrequestid, imei }) => `${renewalrequestid} ${imei}`,
    emptyMessage: 'No devices',
    emptyCells: { text: '--', alsoEmpty: [0] },
    columns: (): Column<RequestedService>[] => [
      ...this.deviceList().columns,
      {
        button: 'Remove',
        isDestructive: true,
        confirmation: { header: 'Confirm', message: 'Are you sure want to Remove?' },
        onClick: device => void this.removeDevice(device),
      },
    ],
    exports: () => [{ kind: 'sheet', title: this.deviceList().exportTitle, skipIfEmpty: true }],
  };

  private async removeDevice({ renewalrequestid, imei }: RequestedService) {
    const { removalPath, removalSuccess } = this.deviceList();
    const request = get(removalPath, { requestid: renewalrequestid, imei });
    const isRemoved = await this.serverActions.submit(request, {
      successResponse: removalSuccess,
      ...removalOptions,
    });
    if (isRemoved) this.devices.reload();
  }
}
