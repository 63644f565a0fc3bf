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

/** Today's alerts of the whole fleet. In the parents' app: of the selected child's bus. */
@Component({
  selector: 'app-alerts-tab',
  imports: [AlertsComponent, PageComponent, PageSearchComponent],
  template: `
    <app-page [heading]="heading()" [back]="back">
      <app-page-search bar label="Plate or alert type" [(text)]="search" />
      <app-alerts mode="all" [searchInput]="search()" [open]="open" (total)="count.set($event)" />
    </app-page>
  `,
})
export class AlertsTabPage {
  private readonly actions = inject(VehicleActions);
  private readonly dialogs = inject(Dialogs);
  private readonly fleet = inject(LiveFleet);
  private readonly isParent = inject(Session).visitor() === 'parent';

  protected readonly back = this.isParent ? '/student-dashboard' : undefined;
  protected readonly search = signal('');
  /** Number of alerts. 0 while they load, and reset at midnight. */
  protected readonly count = linkedSignal(() => (utcToday(), 0));
  protected readonly heading = computed(() => (this.count() ? `Alerts today (${this.count()})` : 'Alerts today'));
  /** Opens the vehicle of an alert. Not available to parents, who have no page for it. */
  protected readonly open = this.isParent ? undefined : (alert: Alert) => this.openVehicle(alert);

  private openVehicle({ plateNo }: Alert) {
    const vehicle = this.fleet.findByPlate(plateNo);
    return vehicle ? this.actions.show(vehicle) : this.dialogs.presentToast('No data for this vehicle yet');
  }
}
