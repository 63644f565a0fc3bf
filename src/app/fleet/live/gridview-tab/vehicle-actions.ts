import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { edition } from '@env/editions';
import { environment } from '@env/environment';
import { Answers } from '@app/blocks/answers';
import { Popups } from '@app/blocks/popup/popups';
import { ActionModePage } from '@app/components/action-mode/action-mode.page';
import { FleetFormComponent } from '@app/components/fleet-form/fleet-form.component';
import { FleetRow } from '@app/components/fleet-form/vehicle-entry';
import { AjaxService } from '@app/services/server/ajax.service';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { CommonService } from '@app/services/common.service';
import { LiveFleet } from '@app/services/live/live-fleet';
import { LiveRecord } from '@app/services/live/live-record';
import { share } from '@app/services/phone/share';
import { parseJson, Session } from '@app/services/session/session';
import { WebsocketService } from '@app/services/live/websocket.service';
import { AlertsModalPage } from './alerts-modal/alerts-modal.page';

export interface VehicleAction {
  icon: string;
  run: () => void;
}

/** Is offered for every vehicle, whatever the menus say. */
const edit = 'Edit vehicle';

/** What can be done with the chosen vehicle, by the names that the server's card menus use. */
@Injectable({ providedIn: 'root' })
export class VehicleActions {
  private readonly ajax = inject(AjaxService);
  private readonly answers = inject(Answers);
  private readonly chosen = inject(ChosenVehicle);
  private readonly common = inject(CommonService);
  private readonly fleet = inject(LiveFleet);
  private readonly popups = inject(Popups);
  private readonly router = inject(Router);
  private readonly session = inject(Session);
  private readonly websocket = inject(WebsocketService);

  readonly all: Record<string, VehicleAction> = {
    'Detail View': { icon: 'car-outline', run: () => this.open('/detail-view') },
    Trip: { icon: 'trail-sign-outline', run: () => this.open('/trip-summary') },
    Alerts: { icon: 'notifications-outline', run: () => this.openAlertsModal() },
    Immobilize: { icon: 'lock-closed-outline', run: () => this.openActionModal('Immobilize') },
    'Watch mode': { icon: 'eye-outline', run: () => this.openActionModal('Watch mode') },
    Settings: { icon: 'settings-outline', run: () => this.open('/settings/Vin') },
    Navigation: { icon: 'map-outline', run: () => this.navigateToGoogle() },
    Link: { icon: 'link-outline', run: () => void this.copyLinkClip() },
    [edit]: { icon: 'create-outline', run: () => void this.editAsset() },
    Share: { icon: 'share-social-outline', run: () => void this.shareLocation() },
  };

  /** The names that vehicles of this kind offer, in the menu's order. */
  offered(icon = '') {
    const menus = parseJson<Record<string, string[]>>(this.session.data('loginData')?.[1].cardmenu);
    const own = menus?.[icon] ?? menus?.['ASSETS'] ?? [];
    return [...own, edit].filter(name => name in this.all);
  }

  /** The changed fleet comes with the answer to the next dashboard request. */
  async openModalAddAsset(value?: FleetRow) {
    await this.popups.open(FleetFormComponent, { value });
    const request = this.session.data('dashboardWebSocketData');
    if (request) this.websocket.reSendRequest(request);
  }

  private async editAsset() {
    const owner = [this.session.text('corpId')!, this.session.text('userName')!].map(encodeURIComponent).join('/');
    const url = `${environment.serverUrl.web}/api/vts/company/assets/info/${owner}`;
    const rows = await this.answers.behindLoader(this.ajax.ajaxGet<FleetRow[]>(url));
    const row = rows?.find(({ vin }) => vin === this.chosen.vin());
    if (row) await this.openModalAddAsset({ ...row, submit: 'available' });
    else await this.common.presentToast('The vehicle could not be loaded. Please try again.');
  }

  openAlertsModal() {
    void this.popups.open(AlertsModalPage);
  }

  private openActionModal(mode: string) {
    const vin = this.chosen.record();
    if (vin) void this.popups.open(ActionModePage, { mode, vin });
  }

  private open(route: string) {
    void this.router.navigateByUrl(route);
  }

  private navigateToGoogle() {
    const vehicle = this.now();
    if (vehicle) open(placeLink(vehicle), '_blank', 'noopener');
  }

  private async copyLinkClip() {
    const vehicle = this.now();
    if (!vehicle) return;
    await navigator.clipboard.writeText(placeLink(vehicle));
    await this.common.presentToast('Link copied');
  }

  /** Shares the place where the vehicle was when it was chosen. Browsers without a share sheet copy the link. */
  private async shareLocation() {
    const vehicle = this.chosen.record();
    const text = `${edition().sharedAs ?? environment.app.appName} - Location Share`;
    if (vehicle && !(await share({ title: text, text, url: placeLink(vehicle) }))) await this.copyLinkClip();
  }

  private now() {
    return this.fleet.record(this.chosen.vin() ?? '');
  }
}

const placeLink = ({ latitude, longitude }: LiveRecord) =>
  `${environment.map.placePage}/maps/place/${latitude},${longitude}`;
