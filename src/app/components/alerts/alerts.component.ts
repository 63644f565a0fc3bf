import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { of, tap } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { splitIntoParts } from '@app/blocks/scroll-end/in-steps';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { Alert } from '@app/components/alert-card/alert';
import { AlertCardComponent } from '@app/components/alert-card/alert-card.component';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { SearchAlertPipe } from '@app/services/filters/search-alert.pipe';
import { serverResource } from '@app/services/server-resource';
import { warnAboutMissingKeys } from '@app/services/server/response-warnings';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { utcToday } from '@app/services/today';
import { edition } from '@env/editions';

const batchSize = 30;

/**
 * List of alerts, newest first. Depending on `mode`, it either loads today's alerts or shows the ones passed in as
 * `commonData`.
 */
@Component({
  selector: 'app-alerts',
  imports: [AlertCardComponent, ResourceStatusComponent, NodataImageComponent, ScrollEndComponent],
  templateUrl: './alerts.component.html',
  styleUrl: './alerts.component.css',
})
export class AlertsComponent {
  private readonly selectedVehicle = inject(SelectedVehicle);
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly alertFilter = new SearchAlertPipe();

  /**
   * "all" for the fleet (or the selected child in the parent app), "vin" for the selected vehicle, or anything else for
   * the alerts in `commonData`.
   */
  readonly mode = input('all');
  readonly searchInput = input<string>();
  readonly commonData = input<Alert[]>();
  /** Opens an alert's vehicle when the user clicks its plate number. Without this, plate numbers are plain text. */
  readonly open = input<(alert: Alert) => unknown>();
  /** Emits the number of today's alerts once they've loaded, unless there are none. */
  readonly total = output<number>();

  protected readonly alerts = serverResource<Alert[]>(() => {
    const needsRequest = this.mode() === 'all' || this.mode() === 'vin';
    return needsRequest ? this.loadTodaysAlerts() : of(this.commonData() ?? []);
  }, []);

  /** Whether the alerts may come from several vehicles. If so, each card shows its plate number. */
  protected readonly hasSeveralVehicles = computed(() => {
    const [firstAlert, ...otherAlerts] = this.alerts.value();
    return this.mode() === 'all' || otherAlerts.some(({ plateNo }) => plateNo !== firstAlert.plateNo);
  });
  protected readonly matchingAlerts = computed(() =>
    this.alertFilter.transform(this.alerts.value(), this.searchInput()),
  );
  protected readonly batchSize = batchSize;
  /** How many alerts are shown so far. Resets to the first batch when the search text changes. */
  protected readonly shownCount = linkedSignal<unknown, number>({
    source: this.searchInput,
    computation: () => batchSize,
  });
  protected readonly batches = computed(() =>
    splitIntoParts(this.matchingAlerts().slice(0, this.shownCount()), batchSize),
  );

  private loadTodaysAlerts() {
    // In the parent app, "all" only covers the child that the user has selected.
    const isAboutChild = this.mode() === 'all' && edition().alerts === 'child';
    const isAboutFleet = this.mode() === 'all' && !isAboutChild;
    const today = utcToday();
    const body = {
      address: 'false',
      vin: isAboutFleet ? 'All' : this.selectedVehicle.vin(),
      userId: this.session.user().userId,
      fromDate: today,
      toDate: today,
    };
    const request = isAboutChild
      ? post('/parentapp/mobileAlert', { ...body, stin: this.session.getText('stin') })
      : post('/alert/mobileAlert', body);
    // Some servers send an empty string instead of an empty list if there are no alerts.
    const emptyListText = '';
    return this.server.loadList<Alert>(request, emptyListText).pipe(
      tap(alerts => {
        warnAboutMissingKeys(alerts ?? [], ['plateNo', 'alertTypes', 'description']);
        if (alerts?.length) this.total.emit(alerts.length);
      }),
    );
  }
}
