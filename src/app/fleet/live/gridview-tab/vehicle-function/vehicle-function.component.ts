import { Component, computed, effect, inject, input, output, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { Rights } from '@app/services/session/rights';
import { VehicleActions } from '../vehicle-actions';

/** The side panels of the vehicle grid. */
export type PanelName = 'gridview' | 'livetrack' | 'trackhistory' | 'nearby' | 'reports' | 'geofence' | 'trip';

/** The panel for each name in the server's card menus. */
const panelsByName: Record<string, PanelName | undefined> = {
  'Detail View': 'gridview',
  'Live Track': 'livetrack',
  'Track History': 'trackhistory',
  Nearby: 'nearby',
  Reports: 'reports',
  GeoFence: 'geofence',
  Trip: 'trip',
};

/** Actions shown as buttons here. The vehicle's card shows the rest of the menu. */
const buttonActions = ['Immobilize', 'Watch mode', 'Navigation'];

/** Tabs for the side panels of the selected vehicle, and buttons for its actions. The parent may add more buttons. */
@Component({
  selector: 'app-vehicle-function',
  imports: [IonIcon],
  template: `
    @if (tabs().length) {
      <div class="tabs">
        @for (tab of tabs(); track tab.name) {
          <button
            type="button"
            [attr.aria-pressed]="tab.panel === visiblePanel()"
            (click)="selectedPanel.set(tab.panel)"
          >
            {{ tab.name }}
          </button>
        }
      </div>
    }
    <div class="actions">
      @for (name of actionNames(); track name) {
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

  /** Plate of the vehicle that the parent shows. */
  readonly plateNo = input<string>();
  /** The side panels that the parent can show. */
  readonly panels = input.required<readonly PanelName[]>();
  /** The side panel to show. */
  readonly opened = output<PanelName>();

  private readonly menuNames = computed(() => {
    const vehicle = this.selectedVehicle.record();
    // Show no actions until the selected vehicle is the one that the parent shows.
    if (!vehicle || vehicle.plateNo !== (this.plateNo() ?? vehicle.plateNo)) return [];
    return this.rights.cardActions(vehicle.icon);
  });
  /** "Detail View" is always included, so that the user can return to it. A single panel needs no tab. */
  protected readonly tabs = computed(() => {
    const tabs = [...new Set([...this.menuNames(), 'Detail View'])].flatMap(name => {
      const panel = panelsByName[name];
      return panel && this.panels().includes(panel) ? { name, panel } : [];
    });
    return tabs.length > 1 ? tabs : [];
  });
  protected readonly actionNames = computed(() => this.menuNames().filter(name => buttonActions.includes(name)));

  protected readonly selectedPanel = signal<PanelName>('gridview');
  /** The selected panel, or the details if the vehicle doesn't have that panel. */
  protected readonly visiblePanel = computed(() =>
    this.tabs().some(({ panel }) => panel === this.selectedPanel()) ? this.selectedPanel() : 'gridview',
  );

  constructor() {
    effect(() => this.opened.emit(this.visiblePanel()));
  }
}
