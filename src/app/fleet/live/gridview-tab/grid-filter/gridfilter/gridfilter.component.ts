import { Component, computed, inject, signal } from '@angular/core';
import { AjaxService } from '@app/services/server/ajax.service';
import { latest } from '@app/services/latest';
import { LiveFleet } from '@app/services/live/live-fleet';
import { Session } from '@app/services/session/session';
import { environment } from '@env/environment';
import { Choices, chosenVehicles, Managers } from './choices';

/** Narrows the vehicle grid by status, device and fleet manager. */
@Component({
  selector: 'app-gridfilter',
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
  `,
  styleUrl: './gridfilter.component.css',
})
export class GridfilterComponent {
  private readonly ajax = inject(AjaxService);
  private readonly session = inject(Session);

  private readonly vehicles = inject(LiveFleet).records();
  private readonly fleetVehicle = latest<Managers>(() => {
    const company = encodeURIComponent(this.session.text('corpId') ?? '');
    return this.ajax.ajaxGet(`${environment.serverUrl.web}/device/filtervin?compId=${company}`);
  }, {});

  protected readonly kinds = computed((): { name: keyof Choices; title: string; choices: string[] }[] => [
    { name: 'status', title: 'Status', choices: ['Running', 'Idle', 'No Transmission', 'Overspeed', 'Stop'] },
    { name: 'make', title: 'Make', choices: distinct(this.vehicles.map(({ make }) => make)) },
    { name: 'model', title: 'Model', choices: distinct(this.vehicles.map(({ model }) => model)) },
    { name: 'manager', title: 'Fleet manager', choices: Object.keys(this.fleetVehicle.value()) },
  ]);

  private readonly filterData = signal<Choices>({ status: [], make: [], model: [], manager: [] });
  readonly matches = computed(() => chosenVehicles(this.vehicles, this.filterData(), this.fleetVehicle.value()));

  constructor() {
    this.session.remove('modalFilterData');
  }

  /** Hands the matching vehicles to the grid, which finds them in the session; without a choice there are none. */
  apply() {
    if (Object.values(this.filterData()).some(chosen => chosen.length))
      this.session.write('modalFilterData', this.matches());
  }

  protected isChosen(kind: keyof Choices, choice: string) {
    return this.filterData()[kind].includes(choice);
  }

  protected toggle(kind: keyof Choices, choice: string) {
    this.filterData.update(all => ({
      ...all,
      [kind]: all[kind].includes(choice) ? all[kind].filter(other => other !== choice) : [...all[kind], choice],
    }));
  }
}

/** In the order in which the fleet has them. */
const distinct = (texts: (string | undefined)[]) => [...new Set(texts.map(text => text ?? ''))];
