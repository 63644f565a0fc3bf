import { Component, inject, input } from '@angular/core';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { serverResource } from '@app/services/server-resource';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { adminNumbers, destinations, MasterRecord } from './master-record';

type Entries = Omit<MasterRecord, 'serviceprovider' | 'id'>;

const places = [...destinations, ...adminNumbers];

/** Adds or edits a dealer's whitelisting group with one provider. */
@Component({
  selector: 'app-add-dealer-details',
  imports: [recordParts],
  template: `
    @let entries = group.entries;
    <app-record-form popup size="large" noun="whitelisting group" [record]="group">
      <app-choice-field label="Dealer" [choices]="dealers" [formField]="entries.dealer" />
      <app-input label="Group ID" [formField]="entries['Group ID']" />
      @for (place of places; track place) {
        <app-input [label]="place" [formField]="entries[place]" />
      }
    </app-record-form>
  `,
})
export class AddDealerDetailsComponent {
  private readonly userId = inject(DealerSession).dealer.userId;
  private readonly dealerLists = inject(DealerLists);

  /** Name of the provider. */
  readonly param = input('Sensorise');
  /** The group to edit. Missing if a new one is added. */
  readonly value2 = input<MasterRecord>();

  protected readonly places = places;
  protected readonly dealers = serverResource(() => this.dealerLists.loadEsimDealers(), []);

  protected readonly group = recordForm({
    record: this.value2,
    defaults: () =>
      ({ dealer: '', 'Group ID': '', ...Object.fromEntries(places.map(place => [place, ''])) }) as Entries,
    optional: places,
    allowStoredGaps: true,
    request: (entries, edited?: MasterRecord) => {
      const group = { ...entries, serviceprovider: this.param(), id: edited?.id ?? '' };
      return post('/whitelisting/saveWhiteListingDetails', group, { createdby: this.userId });
    },
    successResponse: 'White Listing Detail Added Successfully',
  });
}
