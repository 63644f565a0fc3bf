import { Component, computed, effect, inject, input, model, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { Rights } from '@app/services/session/rights';
import { VehicleActions } from '../vehicle-actions';
import type { PanelName } from '../vehicle-list';

/** Side panels and the names that the server's card menus use for them. */
const panelTabs: { name: string; panel: PanelName }[] = [
  { name: 'Detail View', panel: 'gridview' },
  { name: 'Live Track', panel: 'livetrack' },
  { name: 'Track History', panel: 'trackhistory' },
  { name: 'Nearby', panel: 'nearby' },
  { name: 'Reports', panel: 'reports' },
  { name: 'GeoFence', panel: 'geofence' },
  { name: 'Trip', panel: 'trip' },
];

/**
 * Card menu entries that get a button in this component. Others may have a tab, or a button that the parent component
 * adds.
 */
const actionsWithButton = ['Immobilize', 'Watch mode', 'Navigation'];

/**
 * Tabs for the selected vehicle's side panels, and buttons for its actions. The parent component can add more buttons.
 */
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
        <button type="button" (click)="actions.actionsByName[name].run()">
          <ion-icon [name]="actions.actionsByName[name].icon" aria-hidden="true" />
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

  /** Plate number of the vehicle that the parent component shows. */
  readonly plateNo = input<string>();
  /** Side panels that the parent component can show. */
  readonly availablePanels = input.required<readonly PanelName[]>();
  readonly panelChange = output<PanelName>();

  /** Card menu entries for the selected vehicle. Some become tabs here and some become buttons. */
  private readonly menuNames = computed(() => {
    const vehicle = this.selectedVehicle.record();
    if (!vehicle) return [];
    // Don't offer any actions while the parent component shows another vehicle, because they'd run on the selected one.
    const shownPlateNo = this.plateNo() ?? vehicle.plateNo;
    return vehicle.plateNo === shownPlateNo ? this.rights.cardActions(vehicle.icon) : [];
  });
  /**
   * Always includes "Detail View", so that the user can get back to it. If that's the only panel, we don't show any
   * tabs.
   */
  protected readonly tabs = computed(() => {
    const names = new Set([...this.menuNames(), 'Detail View']);
    const tabs = [...names]
      .map(name => panelTabs.find(tab => tab.name === name))
      .filter(tab => tab !== undefined)
      .filter(({ panel }) => this.availablePanels().includes(panel));
    return tabs.length > 1 ? tabs : [];
  });
  protected readonly actionNames = computed(() => this.menuNames().filter(name => actionsWithButton.includes(name)));

  readonly selectedPanel = model<PanelName>('gridview');
  /** The selected panel, or the details if this vehicle doesn't have that panel. */
  protected readonly visiblePanel = computed(() => {
    const hasSelectedPanel = this.tabs().some(({ panel }) => panel === this.selectedPanel());
    return hasSelectedPanel ? this.selectedPanel() : 'gridview';
  });

  constructor() {
    effect(() => this.panelChange.emit(this.visiblePanel()));
  }
}
