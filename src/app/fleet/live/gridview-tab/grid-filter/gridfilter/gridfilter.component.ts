import { Component, computed, inject, signal } from '@angular/core';
import { map } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { serverResource } from '@app/services/server-resource';
import { LiveFleet } from '@app/services/live/live-fleet';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { Choices, filterVehicles, parseManagers } from './choices';

/** Filters for the vehicle grid: status, make and model of the device, and fleet manager. */
@Component({
  selector: 'app-gridfilter',
  imports: [ResourceStatusComponent],
  template: `
    @for (kind of kinds(); track kind.name) {
      @if (kind.choices.length) {
        <fieldset>
          <legend>{{ kind.title }}</legend>
          @for (choice of kind.choices; track choice) {
            <button type="button" [attr.aria-pressed]="isChosen(kind.name, choice)" (click)="toggle(kind.name, choice)">
              {{ choice || 'Unknown' }}
            </button>
          }
        </fieldset>
      }
    }
    <app-resource-status failureMessage="The fleet managers could not be loaded." [resource]="managers" />
  `,
  styleUrl: './gridfilter.component.css',
})
export class GridfilterComponent {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  private readonly vehicles = inject(LiveFleet).records();
  protected readonly managers = serverResource(
    () =>
      this.server
        .loadRecord<Record<string, unknown>>(get('/device/filtervin', { compId: this.session.user().companyId }))
        .pipe(map(response => response && parseManagers(response))),
    {},
  );

  protected readonly kinds = computed((): { name: keyof Choices; title: string; choices: string[] }[] => [
    { name: 'status', title: 'Status', choices: ['Running', 'Idle', 'No Transmission', 'Overspeed', 'Stop'] },
    { name: 'make', title: 'Make', choices: distinct(this.vehicles.map(({ make }) => make)) },
    { name: 'model', title: 'Model', choices: distinct(this.vehicles.map(({ model }) => model)) },
    { name: 'manager', title: 'Fleet manager', choices: Object.keys(this.managers.value()) },
  ]);

  private readonly choices = signal<Choices>({ status: [], make: [], model: [], manager: [] });
  readonly hasChoice = computed(() => Object.values(this.choices()).some(chosen => chosen.length));
  readonly matches = computed(() => filterVehicles(this.vehicles, this.choices(), this.managers.value()));

  constructor() {
    this.session.remove('modalFilterData');
  }

  /** Stores the matching vehicles in the session, where the grid reads them. Stores nothing if no filter is set. */
  apply() {
    if (this.hasChoice()) this.session.write('modalFilterData', this.matches());
  }

  protected isChosen(kind: keyof Choices, choice: string) {
    return this.choices()[kind].includes(choice);
  }

  protected toggle(kind: keyof Choices, choice: string) {
    this.choices.update(all => ({
      ...all,
      [kind]: all[kind].includes(choice) ? all[kind].filter(other => other !== choice) : [...all[kind], choice],
    }));
  }
}

/** Removes duplicates and keeps the order of the fleet. */
const distinct = (texts: (string | undefined)[]) => [...new Set(texts.map(text => text ?? ''))];
