import { Component, computed, effect, inject, input, output, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { Rights } from '@app/services/session/rights';
import { VehicleActions } from '../vehicle-actions';

/** The side panels of the vehicle grid. */
export type PanelName = 'gridview' | 'livetrack' | 'trackhistory' | 'nearby' | 'reports' | 'geofence' | 'trip';

/** By the names that the server's card menus use. */
const panelsByName: Record<string, PanelName | undefined> = {
  'Detail View': 'gridview',
  'Live Track': 'livetrack',
  'Track History': 'trackhistory',
  Nearby: 'nearby',
  Reports: 'reports',
  GeoFence: 'geofence',
  Trip: 'trip',
};

/** The other names of a menu belong to the vehicle's card. */
const otherActions = ['Immobilize', 'Watch mode', 'Navigation'];

/** What can be shown of the chosen vehicle and done with it, as its kind allows. The host may add actions. */
@Component({
  selector: 'app-vehicle-function',
  imports: [IonIcon],
  template: `
    @if (tabs().length) {
      <div class="tabs">
        @for (tab of tabs(); track tab.name) {
          <button type="button" [attr.aria-pressed]="tab.panel === shown()" (click)="wanted.set(tab.panel)">
            {{ tab.name }}
          </button>
        }
      </div>
    }
    <div class="actions">
      @for (name of others(); track name) {
        <button type="button" (click)="actions.all[name].run()">
          <ion-icon [name]="actions.all[name].icon" aria-hidden="true" />
          {{ name }}
        </button>
      }
      <ng-content />
    </div>
  `,
  styleUrl: './vehicle-function.component.css',
})
export class VehicleFunctionComponent {
  protected readonly actions = inject(VehicleActions);
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly rights = inject(Rights);

  /** Names the chosen vehicle, whose record the host has put into the session. */
  readonly plateNo = input<string>();
  /** The side panels that the host has. */
  readonly panels = input.required<readonly PanelName[]>();
  /** The side panel to show. */
  readonly opened = output<PanelName>();

  private readonly offered = computed(() => {
    const vehicle = this.selectedVehicle.record();
    // The session may hold another vehicle than the host names.
    if (!vehicle || vehicle.plateNo !== (this.plateNo() ?? vehicle.plateNo)) return [];
    return this.rights.cardActions(vehicle.icon);
  });
  /** A single panel needs no button. Whoever opens another one can go back to the details, whatever the menu has. */
  protected readonly tabs = computed(() => {
    const tabs = [...new Set([...this.offered(), 'Detail View'])].flatMap(name => {
      const panel = panelsByName[name];
      return panel && this.panels().includes(panel) ? { name, panel } : [];
    });
    return tabs.length > 1 ? tabs : [];
  });
  protected readonly others = computed(() => this.offered().filter(name => otherActions.includes(name)));

  protected readonly wanted = signal<PanelName>('gridview');
  /** A vehicle that does not offer the wanted panel shows its details. */
  protected readonly shown = computed(() =>
    this.tabs().some(({ panel }) => panel === this.wanted()) ? this.wanted() : 'gridview',
  );

  constructor() {
    effect(() => this.opened.emit(this.shown()));
  }
}
