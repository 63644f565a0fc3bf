import { Component, computed, inject, input, signal } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { RecordDetailsComponent } from '@app/blocks/record-details/record-details.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { serverResource } from '@app/services/server-resource';
import { LiveFleet } from '@app/services/live/live-fleet';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

const collapsedFieldCount = 5;

/** Shows all the details that the server has on a vehicle. Without a `vin`, that's the selected vehicle. */
@Component({
  selector: 'app-vts-info',
  imports: [ResourceStatusComponent, RecordDetailsComponent],
  template: `
    <app-resource-status emptyMessage="No data available" [resource]="vehicleInfo">
      <app-record-details [record]="visibleFields()" />
      @if (fields().length > collapsedFieldCount) {
        <button type="button" [attr.aria-expanded]="showsAllFields()" (click)="showsAllFields.set(!showsAllFields())">
          {{ showsAllFields() ? 'Show less' : 'Show more' }}
        </button>
      }
    </app-resource-status>
  `,
  styles: `
    :host {
      display: block;
    }

    button {
      padding: 4px 0;
      border: 0;
      background: none;
      color: var(--accent);
      font: inherit;
      cursor: pointer;
    }
  `,
})
export class VtsInfoComponent {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly fleet = inject(LiveFleet);
  private readonly server = inject(Server);

  readonly vin = input<string>();
  private readonly plateNo = computed(() => this.fleet.getRecord(this.vin() ?? '')?.plateNo);

  protected readonly showsAllFields = signal(true);
  protected readonly vehicleInfo = serverResource<object>(() => {
    // Reload when the plate changes, because the user can edit the vehicle while these details are open.
    this.plateNo();
    const vin = this.vin() ?? this.selectedVehicle.vin();
    return vin ? this.server.loadRecordOrEmpty(get('/site/vehicleInfo', { vin })) : undefined;
  }, {});

  protected readonly collapsedFieldCount = collapsedFieldCount;
  protected readonly fields = computed(() => Object.entries(this.vehicleInfo.value()));
  protected readonly visibleFields = computed(() => {
    const fields = this.showsAllFields() ? this.fields() : this.fields().slice(0, collapsedFieldCount);
    return Object.fromEntries(fields);
  });
}
