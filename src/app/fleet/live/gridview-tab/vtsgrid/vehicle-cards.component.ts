import { afterNextRender, Component, ElementRef, inject, signal, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import type { RefresherCustomEvent } from '@ionic/angular';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { GridCardWebsiteComponent } from '@app/components/grid-card-website/grid-card-website.component';
import { GridviewCardComponent } from '@app/components/gridview-card/gridview-card.component';
import { buildCardLabel } from '@app/components/vehicle-card/vehicle-readings';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { LiveFleet } from '@app/services/live/live-fleet';
import { LiveRecord } from '@app/services/live/live-record';
import { isPhoneLayout } from '@app/services/phone/device';
import { edition } from '@env/editions';
import { GridRefresh } from '../grid-refresh';
import { VehicleActions } from '../vehicle-actions';
import { VehicleList } from '../vehicle-list';
import { ActionSheetComponent } from './action-sheet.component';
import { NoVehiclesComponent } from './no-vehicles.component';

/** Actions that get their own button on each card, in editions with such buttons. */
const actionsWithButton = [
  'Live Track',
  'Alerts',
  'Settings',
  'Track History',
  'Nearby',
  'GeoFence',
  'Odometer',
  'Edit vehicle',
];

/**
 * Shows the vehicles as cards, and renders more of them as the user scrolls. On phones, tapping a card opens the
 * vehicle's actions.
 */
@Component({
  selector: 'app-vehicle-cards',
  imports: [
    ActionSheetComponent,
    GridCardWebsiteComponent,
    GridviewCardComponent,
    IonContent,
    IonIcon,
    IonRefresher,
    IonRefresherContent,
    NodataImageComponent,
    NoVehiclesComponent,
    ScrollEndComponent,
  ],
  templateUrl: './vehicle-cards.component.html',
  styleUrl: './vehicle-cards.component.css',
})
export class VehicleCardsComponent {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly gridRefresh = inject(GridRefresh);
  protected readonly actions = inject(VehicleActions);
  protected readonly fleet = inject(LiveFleet);
  protected readonly list = inject(VehicleList);

  protected readonly buildCardLabel = buildCardLabel;
  protected readonly isPhone = isPhoneLayout;
  protected readonly buttonActionNames = edition().cardActions === 'direct' ? actionsWithButton : [];
  protected readonly isActionSheetOpen = signal(false);

  private readonly content = viewChild.required<unknown, ElementRef<HTMLIonContentElement>>(IonContent, {
    read: ElementRef,
  });

  constructor() {
    afterNextRender(async () => {
      const { viewState } = this.list;
      const content = this.content().nativeElement;
      const scroller = await content.getScrollElement();
      // Ionic sets `role="main"`, but the page already has a `main` element.
      content.removeAttribute('role');
      scroller.scrollTop = viewState.cardsTop ?? 0;
      scroller.addEventListener('scroll', () => (viewState.cardsTop = scroller.scrollTop), { passive: true });
    });
  }

  /** Selects a vehicle. On phones, also opens its actions. */
  protected selectVehicle(vehicle: LiveRecord) {
    if (this.isPhone()) this.openActionSheet(vehicle);
    else this.selectedVehicle.select(vehicle);
  }

  protected openActionSheet(vehicle: LiveRecord) {
    this.selectedVehicle.select(vehicle);
    this.isActionSheetOpen.set(true);
  }

  protected runAction(name: string, vehicle: LiveRecord) {
    this.selectedVehicle.select(vehicle);
    this.actions.actionsByName[name].run();
  }

  /** Starts a refresh, but hides the pull-to-refresh indicator right away instead of waiting for the response. */
  protected refreshFleet({ target }: RefresherCustomEvent) {
    void this.gridRefresh.refreshFleet();
    void target.complete();
  }
}
