import { Component, inject } from '@angular/core';
import { required } from '@angular/forms/signals';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { listResource } from '@app/services/server-resource';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';

export interface BackendServer {
  id: number;
  name: string;
  url: string;
  userid: string;
  password: string;
  createdby: string;
}

/** Manages the URLs and credentials of external servers. */
@Component({
  selector: 'app-backend-server-credential',
  imports: [ListPage, recordParts],
  template: `
    @let entries = credentialForm.entries;
    <app-list-page heading="Backend servers" [table]="table">
      <app-record-form noun="backend server" [subject]="credentialForm.editedRecord()?.name" [record]="credentialForm">
        <app-input label="Name" [formField]="entries.name" />
        <app-input label="URL" [formField]="entries.url" />
        <app-input label="User id" autocapitalize="none" autocomplete="off" [formField]="entries.userid" />
        <app-input label="Password" type="password" autocomplete="new-password" [formField]="entries.password" />
      </app-record-form>
    </app-list-page>
  `,
})
export class BackendServerCredentialPage {
  private readonly userId = inject(DealerSession).dealer.userId;

  protected readonly servers = listResource<BackendServer>(() => get('/global/getbackendservercredintials'));

  protected readonly table: Table<BackendServer> = {
    rows: this.servers,
    key: 'id',
    emptyCells: { text: '0' },
    columns: [
      { field: 'name', title: 'Name' },
      { field: 'url', title: 'URL' },
      { field: 'userid', title: 'User ID' },
      { field: 'password', title: 'Password', text: () => '••••••' },
      { field: 'createdby', title: 'Created by' },
      { button: 'Edit', refreshRowsFirst: true, onClick: server => this.credentialForm.edit(server) },
    ],
  };

  protected readonly credentialForm = recordForm({
    defaults: () => ({ name: '', url: '', userid: '', password: '' }),
    allowMissingStoredValues: true,
    // Always require a password, even if the loaded record has none. The server may just have left it out, and saving
    // an empty password would delete the stored one.
    rules: ({ password }) => required(password),
    request: ({ name, url, userid, password }, editedServer?: BackendServer) => {
      const createdby = this.userId;
      const server = { id: String(editedServer?.id ?? ''), name, url, userid, password };
      // For edits, the request must include `createdby` in the body as well as in the query.
      const body = editedServer ? { ...server, createdby } : server;
      return post('/global/savebackendservercredintials', body, { createdby });
    },
    successResponse: 'Backend Server Credintial Details Saved Successfully',
  });
}
