import { Component, computed, inject, signal } from '@angular/core';
import { CommonService } from '@app/services/common.service';
import { AjaxService } from '@app/services/ajax.service';
import { latest } from '@app/services/latest';
import { LiveFleet } from '@app/services/live-fleet';
import { LiveRecord } from '@app/services/live-record';
import { Session } from '@app/services/session';
import { environment } from '@env/environment';

type Kind = 'make' | 'model' | 'status' | 'manager';

/** Narrows the vehicle grid. What is chosen within one kind adds up; every kind with a choice must be met. */
@Component({
  selector: 'app-gridfilter',
  template: `
    @for (kind of kinds(); track kind.kind) {
      @if (kind.choices.length) {
        <fieldset>
          <legend>{{ kind.title }}</legend>
          @for (choice of kind.choices; track choice) {
            <button type="button" [attr.aria-pressed]="isChosen(kind.kind, choice)" (click)="toggle(kind.kind, choice)">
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
  private readonly common = inject(CommonService);
  private readonly fleet = inject(LiveFleet);
  private readonly session = inject(Session);

  private readonly vehicles = this.fleet.records();
  /** Fleet manager → the VINs of the manager's vehicles. */
  private readonly fleetVehicle = latest<Record<string, string[]>>(() => {
    const company = encodeURIComponent(this.session.text('corpId') ?? '');
    return this.ajax.ajaxGet(`${environment.serverUrl.web}/device/filtervin?compId=${company}`);
  }, {});

  protected readonly kinds = computed((): { kind: Kind; title: string; choices: string[] }[] => [
    { kind: 'status', title: 'Status', choices: ['Running', 'Idle', 'No Transmission', 'Overspeed', 'Stop'] },
    { kind: 'make', title: 'Make', choices: distinct(this.vehicles, 'make') },
    { kind: 'model', title: 'Model', choices: distinct(this.vehicles, 'model') },
    { kind: 'manager', title: 'Fleet manager', choices: Object.keys(this.fleetVehicle.value()) },
  ]);

  private readonly filterData = signal<Record<Kind, string[]>>({ make: [], model: [], status: [], manager: [] });

  readonly isActive = computed(() => Object.values(this.filterData()).some(chosen => chosen.length > 0));
  readonly matches = computed(() => {
    const { make, model, status, manager } = this.filterData();
    const managed = new Set(manager.flatMap(id => this.fleetVehicle.value()[id]));
    const meets = (chosen: string[], value = '') => !chosen.length || chosen.includes(value);
    return this.vehicles.filter(
      vehicle =>
        meets(make, vehicle.make) &&
        meets(model, vehicle.model) &&
        meets(status, vehicle.status) &&
        (!manager.length || managed.has(vehicle.vin)),
    );
  });

  constructor() {
    this.session.remove('modalFilterData');
  }

  /** Hands the matching vehicles to the grid, which finds them in the session. Tells whether there was room. */
  async apply() {
    if (!this.isActive()) return true;
    try {
      this.session.write('modalFilterData', this.matches());
      return true;
    } catch {
      await this.common.presentToast('Too many vehicles match. Please choose fewer.');
      return false;
    }
  }

  protected isChosen(kind: Kind, choice: string) {
    return this.filterData()[kind].includes(choice);
  }

  protected toggle(kind: Kind, choice: string) {
    this.filterData.update(all => ({
      ...all,
      [kind]: all[kind].includes(choice) ? all[kind].filter(other => other !== choice) : [...all[kind], choice],
    }));
  }
}

/** In the order in which the fleet has them. */
const distinct = (vehicles: LiveRecord[], field: 'make' | 'model') => [
  ...new Set(vehicles.map(vehicle => vehicle[field] ?? '')),
];
