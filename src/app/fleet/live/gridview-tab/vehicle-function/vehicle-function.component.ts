import { Component, computed, inject, input, output, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Popups } from '@app/blocks/popup/popups';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { parseJson, Session } from '@app/services/session/session';
import { environment } from '@env/environment';
import { ActionModePage } from '@app/components/action-mode/action-mode.page';

/** The side panels of the vehicle grid. */
export type PanelName = 'gridview' | 'livetrack' | 'trackhistory' | 'nearby' | 'reports' | 'geofence' | 'trip';

interface VehicleAction {
  icon: string;
  panel?: PanelName;
  /** Opens the popup that switches this. */
  mode?: 'Immobilize' | 'Watch mode';
}

/** By the names that the server's card menus use. The other names of a menu belong to the vehicle's card. */
const actions: Record<string, VehicleAction | undefined> = {
  'Detail View': { icon: 'car-outline', panel: 'gridview' },
  'Live Track': { icon: 'navigate-outline', panel: 'livetrack' },
  'Track History': { icon: 'time-outline', panel: 'trackhistory' },
  Nearby: { icon: 'locate-outline', panel: 'nearby' },
  Reports: { icon: 'document-text-outline', panel: 'reports' },
  GeoFence: { icon: 'scan-circle-outline', panel: 'geofence' },
  Trip: { icon: 'trail-sign-outline', panel: 'trip' },
  Immobilize: { icon: 'lock-closed-outline', mode: 'Immobilize' },
  'Watch mode': { icon: 'eye-outline', mode: 'Watch mode' },
  Navigation: { icon: 'map-outline' },
};

/** What can be done with the chosen vehicle, as its kind allows. */
@Component({
  selector: 'app-vehicle-function',
  imports: [IonIcon],
  template: `
    @for (name of vehicleActivity(); track name) {
      @let action = actions[name]!;
      <button type="button" [attr.aria-pressed]="action.panel && action.panel === zoneType()" (click)="run(action)">
        <ion-icon [name]="action.icon" aria-hidden="true" />
        {{ name }}
      </button>
    }
  `,
  styleUrl: './vehicle-function.component.css',
})
export class VehicleFunctionComponent {
  private readonly chosen = inject(ChosenVehicle);
  private readonly popups = inject(Popups);
  private readonly session = inject(Session);

  /** Names the chosen vehicle, whose record the host has put into the session. */
  readonly plateNo = input<string>();
  /** The side panels that the host has. */
  readonly panels = input.required<readonly PanelName[]>();
  /** The side panel to show. */
  readonly gridView = output<PanelName>();

  protected readonly zoneType = signal<PanelName>('gridview');
  protected readonly actions = actions;

  /** Another window may have chosen another vehicle since. */
  private readonly vehicle = computed(() => {
    const vehicle = this.chosen.record();
    return vehicle?.plateNo === (this.plateNo() ?? vehicle?.plateNo) ? vehicle : undefined;
  });

  protected readonly vehicleActivity = computed(() => {
    const menus = parseJson<Record<string, string[]>>(this.session.data('loginData')?.[1].cardmenu);
    const vehicle = this.vehicle();
    if (!vehicle || !menus) return [];
    const own = menus[vehicle.icon];
    return (own?.length ? own : (menus['ASSETS'] ?? [])).filter(name => {
      const action = actions[name];
      return action && (!action.panel || this.panels().includes(action.panel));
    });
  });

  protected run({ panel, mode }: VehicleAction) {
    if (panel) this.eventEmmiter(panel);
    else if (mode) void this.openActionModal(mode);
    else this.navigateToGoogle();
  }

  private eventEmmiter(panel: PanelName) {
    this.zoneType.set(panel);
    this.gridView.emit(panel);
  }

  private async openActionModal(mode: string) {
    const vin = this.vehicle();
    if (vin) await this.popups.open(ActionModePage, { mode, vin });
  }

  private navigateToGoogle() {
    const { latitude, longitude } = this.vehicle()!;
    open(`${environment.map.placePage}/maps/place/${latitude},${longitude}`, '_blank', 'noopener');
  }
}
