import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { of, tap } from 'rxjs';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { inSteps } from '@app/blocks/scroll-end/in-steps';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { Alert } from '@app/components/alert-card/alert';
import { AlertCardComponent } from '@app/components/alert-card/alert-card.component';
import { NodataImageComponent } from '@app/blocks/nodata-image/nodata-image.component';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { SearchAlertPipe } from '@app/services/filters/search-alert.pipe';
import { serverResource } from '@app/services/server-resource';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { utcToday } from '@app/services/today';
import { edition } from '@env/editions';

const step = 30;

/** The alerts that match a search, newest first: today's of the fleet or of the chosen vehicle, or those given. */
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
  private readonly search = new SearchAlertPipe();

  /** "all", "vin" for the chosen vehicle, or anything else for the alerts in `commonData`. */
  readonly mode = input('all');
  readonly searchInput = input<string>();
  readonly commonData = input<Alert[]>();
  /** Leads to the vehicle of an alert of the fleet. */
  readonly open = input<(alert: Alert) => unknown>();
  /** How many alerts there are today, as soon as there are any. */
  readonly total = output<number>();

  protected readonly alerts = serverResource<Alert[]>(() => {
    const isAsked = this.mode() === 'all' || this.mode() === 'vin';
    return isAsked ? this.askForToday() : of(this.commonData() ?? []);
  }, []);

  /** Alerts of one vehicle need not name it. */
  protected readonly isOfFleet = computed(() => {
    const [first, ...others] = this.alerts.value();
    return this.mode() === 'all' || others.some(({ plateNo }) => plateNo !== first.plateNo);
  });
  protected readonly matching = computed(() => this.search.transform(this.alerts.value(), this.searchInput()));
  protected readonly step = step;
  protected readonly count = linkedSignal<unknown, number>({ source: this.searchInput, computation: () => step });
  protected readonly shown = computed(() => inSteps(this.matching().slice(0, this.count()), step));

  private askForToday() {
    const ofChild = this.mode() === 'all' && edition().alerts === 'child';
    const today = utcToday();
    const request = post(ofChild ? '/parentapp/mobileAlert' : '/alert/mobileAlert', {
      address: 'false',
      vin: this.mode() === 'all' && !ofChild ? 'All' : this.selectedVehicle.vin(),
      userId: this.session.user().userId,
      fromDate: today,
      toDate: today,
      ...(ofChild && { stin: this.session.text('stin') }),
    });
    return this.server.list<Alert>(request, '').pipe(tap(alerts => alerts?.length && this.total.emit(alerts.length)));
  }
}
