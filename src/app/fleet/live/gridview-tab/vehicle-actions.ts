import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { edition } from '@env/editions';
import { environment } from '@env/environment';
import { ServerActions } from '@app/blocks/server-actions';
import { Popups } from '@app/blocks/popup/popups';
import { ActionModePage } from '@app/components/action-mode/action-mode.page';
import { FleetFormComponent } from '@app/components/fleet-form/fleet-form.component';
import { FleetConfig } from '@app/components/fleet-form/fleet-config';
import { VehicleRow } from '@app/components/fleet-form/vehicle-form-value';
import { Dialogs } from '@app/services/dialogs';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { FleetSnapshot } from '@app/services/live/fleet-snapshot';
import { hasPosition, LiveRecord, noPositionText } from '@app/services/live/live-record';
import { share } from '@app/services/phone/share';
import { Server } from '@app/services/server/server';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { isCardView } from './vehicle-list';
import { AlertsModalPage } from './alerts-modal/alerts-modal.page';

interface VehicleAction {
  icon: string;
  run: () => unknown;
}

/** Offered for every vehicle, whatever the server's card menus contain. */
const editActionName = 'Edit vehicle';

/** Used in the URL instead of a plate number to open the reports for the whole fleet. */
const wholeFleet = 'null';

/** Actions for the selected vehicle. The server's card menus refer to them by name, so don't rename them. */
@Injectable({ providedIn: 'root' })
export class VehicleActions {
  private readonly serverActions = inject(ServerActions);
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly rights = inject(Rights);
  private readonly router = inject(Router);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly snapshot = inject(FleetSnapshot);
  private readonly fleetConfig = inject(FleetConfig);

  /**
   * In the URLs, "vin" and "Vin" are literals that stand for the selected vehicle, and "null" fills an unused segment.
   */
  readonly actionsByName: Record<string, VehicleAction> = {
    'Detail View': { icon: 'car-outline', run: () => this.router.navigateByUrl('/detail-view') },
    'Live Track': { icon: 'navigate-outline', run: () => this.router.navigateByUrl('/livetrack/vin') },
    'Track History': { icon: 'time-outline', run: () => this.router.navigateByUrl('/trackhistory') },
    Reports: { icon: 'document-text-outline', run: () => this.openReports() },
    Nearby: { icon: 'locate-outline', run: () => this.router.navigateByUrl('/nearby') },
    GeoFence: { icon: 'scan-circle-outline', run: () => this.router.navigateByUrl('/geofence/vin/null') },
    Trip: { icon: 'trail-sign-outline', run: () => this.router.navigateByUrl('/trip-summary') },
    Odometer: { icon: 'speedometer-outline', run: () => this.router.navigateByUrl('/odometer-history') },
    Alerts: { icon: 'notifications-outline', run: () => this.popups.open(AlertsModalPage) },
    Immobilize: { icon: 'lock-closed-outline', run: () => this.openModePopup('Immobilize') },
    'Watch mode': { icon: 'eye-outline', run: () => this.openModePopup('Watch mode') },
    Settings: { icon: 'settings-outline', run: () => this.router.navigateByUrl('/settings/Vin') },
    Navigation: { icon: 'map-outline', run: () => this.openMap() },
    Link: { icon: 'link-outline', run: () => this.copyMapLink() },
    [editActionName]: { icon: 'create-outline', run: () => this.editVehicle() },
    Share: { icon: 'share-social-outline', run: () => this.sharePosition() },
  };

  /** Returns the names of the actions available for vehicles with this icon, in menu order. */
  findActionNames(icon?: string) {
    return [...this.rights.cardActions(icon), editActionName].filter(name => name in this.actionsByName);
  }

  /**
   * Selects a vehicle and opens its details, either on their own page or beside the grid. Used by other pages, such as
   * the map.
   */
  showVehicle(vehicle: LiveRecord) {
    this.selectedVehicle.select(vehicle);
    return this.router.navigateByUrl(isCardView() ? '/detail-view' : '/tabs/gridview/All');
  }

  /**
   * Opens the form for editing a vehicle, or for adding one if `value` is missing. Once the form closes, requests the
   * latest fleet data.
   */
  async openVehicleForm(value?: VehicleRow) {
    await this.popups.open(FleetFormComponent, { value });
    this.snapshot.requestUpdate();
  }

  private async editVehicle() {
    const request = this.fleetConfig.buildVehiclesRequest(this.session.user());
    const vehicleRows = await this.serverActions.withLoader(this.server.loadList<VehicleRow>(request));
    if (!vehicleRows) {
      await this.dialogs.presentNoResponse();
      return;
    }
    const row = vehicleRows.find(({ vin }) => vin === this.selectedVehicle.vin());
    if (!row) {
      await this.dialogs.presentToast('The vehicle is no longer in the list.', 'error');
      return;
    }
    await this.openVehicleForm(markForEditing(row));
  }

  private async openModePopup(mode: 'Immobilize' | 'Watch mode') {
    const vehicle = this.selectedVehicle.record();
    if (vehicle) await this.popups.open(ActionModePage, { mode, vin: vehicle });
  }

  private openReports() {
    return this.router.navigate(['/reports', this.selectedVehicle.record()?.plateNo || wholeFleet]);
  }

  private openMap() {
    const vehicle = this.selectedVehicle.liveRecord();
    if (vehicle && this.ensurePositionIsKnown(vehicle)) open(buildMapLink(vehicle), '_blank', 'noopener');
  }

  private async copyMapLink() {
    const vehicle = this.selectedVehicle.liveRecord();
    if (!vehicle || !this.ensurePositionIsKnown(vehicle)) return;
    try {
      await navigator.clipboard.writeText(buildMapLink(vehicle));
      await this.dialogs.presentToast('Link copied', 'success');
    } catch {
      await this.dialogs.presentToast('The link was not copied. The browser did not allow it.', 'error');
    }
  }

  /**
   * Shares a map link to where the vehicle was when the user selected it. If the browser can't share, copies a link to
   * the vehicle's current position instead.
   */
  private async sharePosition() {
    const vehicle = this.selectedVehicle.record();
    if (!vehicle || !this.ensurePositionIsKnown(vehicle)) return;
    const title = `${edition().sharedAs ?? environment.app.appName} - Location Share`;
    const canShare = await share({ title, text: title, url: buildMapLink(vehicle) });
    if (!canShare) await this.copyMapLink();
  }

  /** Returns whether we know the vehicle's position, and shows a message if we don't. */
  private ensurePositionIsKnown(vehicle: LiveRecord) {
    if (hasPosition(vehicle)) return true;
    void this.dialogs.presentToast(noPositionText, 'hint');
    return false;
  }
}

/** Marks a row as an existing vehicle. Without this, the form would add a new one. */
const markForEditing = (row: VehicleRow): VehicleRow => ({ ...row, submit: 'available' });

const buildMapLink = ({ latitude, longitude }: LiveRecord) =>
  `${environment.map.placePage}/maps/place/${latitude},${longitude}`;
