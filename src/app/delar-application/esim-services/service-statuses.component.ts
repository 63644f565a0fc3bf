import { Component, computed, inject, input } from '@angular/core';
import { map } from 'rxjs';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { Dialogs } from '@app/services/dialogs';
import { serverResource } from '@app/services/server-resource';
import { Server } from '@app/services/server/server';
import { BulkServiceComponent } from './bulk-service.component';
import { ExtendCommentComponent } from './extend-comment.component';
import { ServiceStatus, ServiceStatusList } from './service-statuses';

/**
 * Lists all dealers' requests for one kind of service, e.g. top-ups, with a row for each device. The back office marks
 * the services as completed here.
 */
@Component({
  selector: 'app-service-statuses',
  imports: [ListPage],
  template: `<app-list-page [heading]="statusList().heading" [table]="table()" />`,
})
export class ServiceStatusesComponent {
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);

  readonly statusList = input.required<ServiceStatusList>();

  private readonly services = serverResource(() => {
    const loadedServices = this.server.loadList<ServiceStatus>(this.statusList().listRequest);
    return loadedServices.pipe(map(services => services && sortPendingFirst(services)));
  }, []);

  protected readonly table = computed((): Table<ServiceStatus> => {
    const { columns, ticks, findUpdateError, exportTitle } = this.statusList();
    return {
      rows: this.services,
      key: ({ renewalrequestid, imei }) => `${renewalrequestid} ${imei}`,
      ticks,
      findTickError: findUpdateError,
      emptyMessage: 'No devices',
      emptyCells: { text: '--', alsoEmpty: [0] },
      columns: [
        ...columns,
        { button: 'Status Update', cancelIfRowsChanged: true, onClick: service => this.updateStatus(service) },
      ],
      actions: [
        {
          label: 'Update statuses',
          primary: true,
          cancelIfRowsChanged: true,
          onTicked: services => this.updateStatuses(services),
        },
      ],
      exports: [{ kind: 'sheet', title: exportTitle, skipIfEmpty: true }],
    };
  });

  private async updateStatus(service: ServiceStatus) {
    const statusList = this.statusList();
    const error = statusList.findUpdateError(service);
    if (error) {
      void this.dialogs.showAlert(error, 'error');
      return;
    }
    const isSaved = await this.popups.open(ExtendCommentComponent, { statusList, value: service });
    if (isSaved) this.services.reload();
  }

  private async updateStatuses(services: readonly ServiceStatus[]) {
    const isSaved = await this.popups.open(BulkServiceComponent, { statusList: this.statusList(), value: services });
    if (isSaved) this.services.reload();
  }
}

/** Puts pending services first, so users don't have to hunt for them among the completed ones. */
function sortPendingFirst(services: readonly ServiceStatus[]) {
  const isPending = ({ cardactivationdate }: ServiceStatus) => cardactivationdate === '';
  return [...services.filter(isPending), ...services.filter(service => !isPending(service))];
}
