import { Component, computed, inject, signal } from '@angular/core';
import { map } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { serverResource } from '@app/services/server-resource';
import { LiveFleet } from '@app/services/live/live-fleet';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { filterVehicles, parseVinsByManager, SelectedOptions } from './choices';

interface Filter {
  name: keyof SelectedOptions;
  title: string;
  options: string[];
}

/** Filters for the vehicle grid: status, make and model of the device, and fleet manager. */
@Component({
  selector: 'app-gridfilter',
  imports: [ResourceStatusComponent],
  template: `
    @for (filter of filters(); track filter.name) {
      @if (filter.options.length) {
        <fieldset>
          <legend>{{ filter.title }}</legend>
          @for (option of filter.options; track option) {
            <button
              type="button"
              [attr.aria-pressed]="isSelected(filter.name, option)"
              (click)="toggleOption(filter.name, option)"
            >
              {{ option || 'Unknown' }}
            </button>
          }
        </fieldset>
      }
    }
    <app-resource-status failureMessage="The fleet managers could not be loaded." [resource]="vinsByManager" />
  `,
  styleUrl: './gridfilter.component.css',
})
export class GridfilterComponent {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** A snapshot of the fleet, taken when the popup opened. */
  private readonly vehicles = inject(LiveFleet).records();
  protected readonly vinsByManager = serverResource(() => {
    const request = get('/device/filtervin', { compId: this.session.user().companyId });
    return this.server
      .loadRecord<Record<string, unknown>>(request)
      .pipe(map(response => response && parseVinsByManager(response)));
  }, {});

  protected readonly filters = computed((): Filter[] => [
    { name: 'status', title: 'Status', options: ['Running', 'Idle', 'No Transmission', 'Overspeed', 'Stop'] },
    { name: 'make', title: 'Make', options: removeDuplicates(this.vehicles.map(({ make }) => make)) },
    { name: 'model', title: 'Model', options: removeDuplicates(this.vehicles.map(({ model }) => model)) },
    { name: 'manager', title: 'Fleet manager', options: Object.keys(this.vinsByManager.value()) },
  ]);

  private readonly selectedOptions = signal<SelectedOptions>({ status: [], make: [], model: [], manager: [] });
  readonly hasSelection = computed(() => Object.values(this.selectedOptions()).some(options => options.length));
  readonly matchingVehicles = computed(() =>
    filterVehicles(this.vehicles, this.selectedOptions(), this.vinsByManager.value()),
  );

  constructor() {
    this.session.remove('modalFilterData');
  }

  /**
   * Saves the matching vehicles in the session, where the grid picks them up. Does nothing if no options are selected.
   */
  storeResult() {
    if (this.hasSelection()) this.session.write('modalFilterData', this.matchingVehicles());
  }

  protected isSelected(filterName: keyof SelectedOptions, option: string) {
    return this.selectedOptions()[filterName].includes(option);
  }

  protected toggleOption(filterName: keyof SelectedOptions, option: string) {
    const previousOptions = this.selectedOptions()[filterName];
    const options = previousOptions.includes(option)
      ? previousOptions.filter(other => other !== option)
      : [...previousOptions, option];
    this.selectedOptions.update(selectedOptions => ({ ...selectedOptions, [filterName]: options }));
  }
}

/** Removes duplicates, but keeps the order. Missing values become empty strings. */
const removeDuplicates = (texts: (string | undefined)[]) => [...new Set(texts.map(text => text ?? ''))];
