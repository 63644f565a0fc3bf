import { Component, inject, input } from '@angular/core';
import { readonly } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { anySuccess } from '@app/blocks/server-actions';
import { Popup } from '@app/blocks/popup/popup';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { textOrEmpty } from '@app/services/missing-values';
import { listResource, mapResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { DataWhitelist } from '../../shared/cards/whitelisting';

/**
 * Moves a SIM to another whitelisting group. Users only have to enter the SIM number if we don't already have it from
 * the selected row.
 */
@Component({
  selector: 'app-edit-detail',
  imports: [IonButton, recordParts],
  template: `
    @let entries = groupForm.entries;
    <app-record-form popup heading="Whitelisting group" submitLabel="Submit" [record]="groupForm">
      <app-input label="SIM number" [formField]="entries.simno" />
      <app-input label="Associated group" [formField]="entries.associatedgroup" />
      <app-input label="IP, domain or URL 1" [formField]="entries.domain1" />
      <app-input label="IP, domain or URL 2" [formField]="entries.domain2" />
      <app-input label="IP, domain or URL 3" [formField]="entries.domain3" />
      <app-input label="IP, domain or URL 4" [formField]="entries.domain4" />
      <app-choice-field label="New group" [choices]="groups" [formField]="entries.availablegroup" />
      <ion-button foot fill="outline" (click)="entries.availablegroup().reset('')">Reset</ion-button>
    </app-record-form>
  `,
})
export class EditDetailComponent {
  private readonly userId = inject(DealerSession).dealer.userId;
  private readonly popup = inject(Popup);

  readonly rowData = input<DataWhitelist>();

  protected readonly groups = mapResource(
    listResource<{ groupname: string }>(() => get('/whitelisting/getgroupname')),
    groups => groups.map(({ groupname }) => groupname),
  );

  protected readonly groupForm = recordForm({
    editedRecord: this.rowData,
    defaults: () => ({
      simno: '',
      associatedgroup: '',
      domain1: '',
      domain2: '',
      domain3: '',
      domain4: '',
      availablegroup: '',
    }),
    fromRecord: sim => ({
      simno: sim.sim,
      associatedgroup: sim.groupname,
      domain1: sim['IP’s/Domain/URL’s1'],
      domain2: sim['IP’s/Domain/URL’s2'],
      domain3: sim['IP’s/Domain/URL’s3'],
      domain4: sim['IP’s/Domain/URL’s4'],
    }),
    optionalFields: ['associatedgroup', 'domain1', 'domain2', 'domain3', 'domain4'],
    rules: ({ simno, associatedgroup, domain1, domain2, domain3, domain4 }) => {
      readonly(simno, () => !!textOrEmpty(this.rowData()?.sim));
      // These fields just show the SIM's current group.
      for (const path of [associatedgroup, domain1, domain2, domain3, domain4]) readonly(path);
    },
    validate: ({ associatedgroup, availablegroup }) =>
      associatedgroup === availablegroup
        ? 'You have selected the same group as the associated group. Please select a different group.'
        : undefined,
    request: ({ simno, availablegroup }) =>
      get('/whitelisting/simgroupwhitelisting', { simno, groupname: availablegroup, createdby: this.userId }),
    successResponse: anySuccess(),
    // Close the popup after a refusal too, so that the list reloads and shows the SIM's actual group.
    afterRefusal: () => this.popup.close(),
  });
}
