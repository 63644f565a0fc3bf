import { Component, computed, inject, input, output, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { Rights } from '@app/services/session/rights';
import { VehicleActions } from '../vehicle-actions';

/** The side panels of the vehicle grid. */
export type PanelName = 'gridview' | 'livetrack' | 'trackhistory' | 'nearby' | 'reports' | 'geofence' | 'trip';

/** By the names that the server's card menus use. */
const panelActions: Record<string, { icon: string; panel: PanelName } | undefined> = {
  'Detail View': { icon: 'car-outline', panel: 'gridview' },
  'Live Track': { icon: 'navigate-outline', panel: 'livetrack' },
  'Track History': { icon: 'time-outline', panel: 'trackhistory' },
  Nearby: { icon: 'locate-outline', panel: 'nearby' },
  Reports: { icon: 'document-text-outline', panel: 'reports' },
  GeoFence: { icon: 'scan-circle-outline', panel: 'geofence' },
  Trip: { icon: 'trail-sign-outline', panel: 'trip' },
};

/** The other names of a menu belong to the vehicle's card. */
const otherActions = ['Immobilize', 'Watch mode', 'Navigation'];

/** What can be done with the chosen vehicle, as its kind allows. */
@Component({
  selector: 'app-vehicle-function',
  imports: [IonIcon],
  template: `
    @for (action of offered(); track action.name) {
      <button type="button" [attr.aria-pressed]="action.panel && action.panel === shown()" (click)="action.run()">
        <ion-icon [name]="action.icon" aria-hidden="true" />
        {{ action.name }}
      </button>
    }
  `,
  styleUrl: './vehicle-function.component.css',
})
export class VehicleFunctionComponent {
  private readonly actions = inject(VehicleActions);
  private readonly chosen = inject(ChosenVehicle);
  private readonly rights = inject(Rights);

  /** Names the chosen vehicle, whose record the host has put into the session. */
  readonly plateNo = input<string>();
  /** The side panels that the host has. */
  readonly panels = input.required<readonly PanelName[]>();
  /** The side panel to show. */
  readonly opened = output<PanelName>();

  protected readonly shown = signal<PanelName>('gridview');

  protected readonly offered = computed(() => {
    const vehicle = this.chosen.record();
    // Another window may have chosen another vehicle since.
    if (!vehicle || vehicle.plateNo !== (this.plateNo() ?? vehicle.plateNo)) return [];
    return this.rights.cardActions(vehicle.icon).flatMap(name => {
      const action = panelActions[name];
      if (!action) return otherActions.includes(name) ? { name, panel: undefined, ...this.actions.all[name] } : [];
      return this.panels().includes(action.panel) ? { name, ...action, run: () => this.open(action.panel) } : [];
    });
  });

  private open(panel: PanelName) {
    this.shown.set(panel);
    this.opened.emit(panel);
  }
}
