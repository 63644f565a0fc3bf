import { Component, computed, inject, input } from '@angular/core';
import { map } from 'rxjs';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { Dialogs } from '@app/services/dialogs';
import { serverResource } from '@app/services/server-resource';
import { Server } from '@app/services/server/server';
import { BulkServiceComponent } from './bulk-service.component';
import { ExtendCommentComponent } from './extend-comment.component';
import { ServiceStatus, ServiceStatuses } from './service-statuses';

/**
 * Lists all devices for which dealers have requested one kind of service. The back office records here that the service
 * has been carried out.
 */
@Component({
  selector: 'app-service-statuses',
  imports: [ListPage],
  template: `<app-list-page [heading]="serviceStatuses().heading" [table]="table()" />`,
})
export class ServiceStatusesComponent {
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);

  readonly serviceStatuses = input.required<ServiceStatuses>();

  private readonly services = serverResource(
    () =>
      this.server
        .loadList<ServiceStatus>(this.serviceStatuses().list)
        .pipe(map(services => services && waitingFirst(services))),
    [],
  );

  protected readonly table = computed((): Table<ServiceStatus> => {
    const { columns, ticks, refuse: findTickError, file } = this.serviceStatuses();
    return {
      rows: this.services,
      key: ({ renewalrequestid, imei }) => `${renewalrequestid} ${imei}`,
      ticks,
      findTickError,
      emptyMessage: 'No devices',
      emptyCells: { text: '--', alsoEmpty: [0] },
      columns: [
        ...columns,
        { button: 'Status Update', requiresUnchangedRows: true, onClick: service => this.update(service) },
      ],
      actions: [
        {
          label: 'Update statuses',
          primary: true,
          requiresUnchangedRows: true,
          onTicked: services => this.updateAll(services),
        },
      ],
      exports: [excelFile<ServiceStatus>(file, undefined, '')],
    };
  });

  private async update(value: ServiceStatus) {
    const refusal = this.serviceStatuses().refuse(value);
    if (refusal) return void this.dialogs.showConfirm(refusal, 'refusal');
    if (await this.popups.open(ExtendCommentComponent, { serviceStatuses: this.serviceStatuses(), value }))
      this.services.reload();
  }

  private async updateAll(value: readonly ServiceStatus[]) {
    if (await this.popups.open(BulkServiceComponent, { serviceStatuses: this.serviceStatuses(), value }))
      this.services.reload();
  }
}

/** Moves pending services to the top, so that the user doesn't have to search for them among the completed ones. */
const waitingFirst = (services: readonly ServiceStatus[]) =>
  services.toSorted((a, b) => Number(a.cardactivationdate !== '') - Number(b.cardactivationdate !== ''));
