import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { PageSearchComponent } from '@app/blocks/page-search/page-search.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { Alert } from '@app/components/alert-card/alert';
import { AlertsComponent } from '@app/components/alerts/alerts.component';
import { Dialogs } from '@app/services/dialogs';
import { LiveFleet } from '@app/services/live/live-fleet';
import { Session } from '@app/services/session/session';
import { utcToday } from '@app/services/today';
import { VehicleActions } from '../gridview-tab/vehicle-actions';

/** Today's alerts for the whole fleet. In the parents' app, only those for the selected child's bus. */
@Component({
  selector: 'app-alerts-tab',
  imports: [AlertsComponent, PageComponent, PageSearchComponent],
  template: `
    <app-page hasScrollArrows [heading]="heading()" [back]="backUrl">
      <app-page-search bar label="Plate or alert type" [(text)]="searchText" />
      <app-alerts mode="all" [searchInput]="searchText()" [open]="openVehicle" (total)="alertCount.set($event)" />
    </app-page>
  `,
  styles: `
    /* The tab bar below already leaves room for the phone's navigation buttons, so the page doesn't have to. */
    app-page {
      --space-below: 0;
    }
  `,
})
export class AlertsTabPage {
  private readonly actions = inject(VehicleActions);
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly isParent = inject(Session).visitor() === 'parent';

  protected readonly backUrl = this.isParent ? '/student-dashboard' : undefined;
  protected readonly searchText = signal('');
  /** Number of alerts today. Stays 0 until they have loaded, and resets at midnight UTC. */
  protected readonly alertCount = linkedSignal({ source: utcToday, computation: () => 0 });
  protected readonly heading = computed(() =>
    this.alertCount() ? `Alerts today (${this.alertCount()})` : 'Alerts today',
  );
  /** Opens the vehicle that an alert is about. Disabled for parents, who don't have a page for vehicles. */
  protected readonly openVehicle = this.isParent ? undefined : (alert: Alert) => this.showVehicle(alert);

  private showVehicle({ plateNo }: Alert) {
    const vehicle = this.fleet.findByPlate(plateNo);
    return vehicle ? this.actions.showVehicle(vehicle) : this.dialogs.presentToast('No data for this vehicle yet');
  }
}
