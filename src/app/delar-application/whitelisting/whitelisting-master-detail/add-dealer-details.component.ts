import { Component, inject, input } from '@angular/core';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { serverResource } from '@app/services/server-resource';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { adminNumbers, destinations, WhitelistingGroup } from './master-record';

type GroupEntries = Omit<WhitelistingGroup, 'serviceprovider' | 'id'>;

/** Fields for the servers and phone numbers that the SIMs may communicate with. */
const contactKeys = [...destinations, ...adminNumbers];

const emptyGroup = {
  dealer: '',
  'Group ID': '',
  ...Object.fromEntries(contactKeys.map(key => [key, ''])),
} as GroupEntries;

/** Form for adding or editing a dealer's whitelisting group for one SIM provider. */
@Component({
  selector: 'app-add-dealer-details',
  imports: [recordParts],
  template: `
    @let entries = groupForm.entries;
    <app-record-form popup size="large" noun="whitelisting group" [record]="groupForm">
      <app-choice-field label="Dealer" [choices]="dealers" [formField]="entries.dealer" />
      <app-input label="Group ID" [formField]="entries['Group ID']" />
      @for (key of contactKeys; track key) {
        <app-input [label]="key" [formField]="entries[key]" />
      }
    </app-record-form>
  `,
})
export class AddDealerDetailsComponent {
  private readonly userId = inject(DealerSession).dealer.userId;
  private readonly dealerLists = inject(DealerLists);

  readonly param = input('Sensorise');
  private readonly provider = this.param;
  /** The group to edit, or `undefined` to add a new one. */
  readonly value2 = input<WhitelistingGroup>();
  private readonly groupToEdit = this.value2;

  protected readonly contactKeys = contactKeys;
  protected readonly dealers = serverResource(() => this.dealerLists.loadEsimDealers(), []);

  protected readonly groupForm = recordForm({
    editedRecord: this.groupToEdit,
    defaults: () => emptyGroup,
    optionalFields: contactKeys,
    allowMissingStoredValues: true,
    request: (entries, editedGroup?: WhitelistingGroup) => {
      const group = { ...entries, serviceprovider: this.provider(), id: editedGroup?.id ?? '' };
      return post('/whitelisting/saveWhiteListingDetails', group, { createdby: this.userId });
    },
    successResponse: 'White Listing Detail Added Successfully',
  });
}
