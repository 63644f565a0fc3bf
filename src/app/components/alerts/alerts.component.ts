import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { map, tap } from 'rxjs';
import { readReply } from '@app/blocks/answers';
import { inSteps } from '@app/blocks/scroll-end/in-steps';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { Alert } from '@app/components/alert-card/alert';
import { AlertCardComponent } from '@app/components/alert-card/alert-card.component';
import { NodataImageComponent } from '@app/components/nodata-image/nodata-image.component';
import { AjaxService } from '@app/services/server/ajax.service';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { utcDayText } from '@app/services/dates';
import { SearchAlertPipe } from '@app/services/filters/search-alert.pipe';
import { latest } from '@app/services/latest';
import { Session } from '@app/services/session/session';
import { edition } from '@env/editions';
import { environment } from '@env/environment';

const step = 30;

/** The alerts that match a search, newest first: today's of the fleet or of the chosen vehicle, or those given. */
@Component({
  selector: 'app-alerts',
  imports: [AlertCardComponent, IonButton, IonSpinner, NodataImageComponent, ScrollEndComponent],
  templateUrl: './alerts.component.html',
  styleUrl: './alerts.component.css',
})
export class AlertsComponent {
  private readonly ajax = inject(AjaxService);
  private readonly chosen = inject(ChosenVehicle);
  private readonly session = inject(Session);
  private readonly search = new SearchAlertPipe();

  /** "all", "vin" for the chosen vehicle, or anything else for the alerts in `commonData`. */
  readonly mode = input('all');
  readonly searchInput = input<string>();
  readonly commonData = input<Alert[]>();
  /** How many alerts there are today, as soon as there are any. */
  readonly total = output<number>();

  protected readonly received = latest<Alert[]>(() => this.getAlerts(), []);

  private readonly fullData = computed(() => (this.isAsked() ? this.received.value() : (this.commonData() ?? [])));
  /** Alerts of one vehicle need not name it. */
  protected readonly isOfFleet = computed(() => {
    const [first, ...others] = this.fullData();
    return this.mode() === 'all' || others.some(({ plateNo }) => plateNo !== first.plateNo);
  });
  protected readonly alertData = computed(() => this.search.transform(this.fullData(), this.searchInput()));
  protected readonly count = linkedSignal<unknown, number>({ source: this.searchInput, computation: () => step });
  protected readonly alertShow = computed(() => inSteps(this.alertData().slice(0, this.count()), step));

  private isAsked() {
    return this.mode() === 'all' || this.mode() === 'vin';
  }

  private getAlerts() {
    if (!this.isAsked()) return undefined;
    const ofChild = this.mode() === 'all' && edition().alerts === 'child';
    const today = utcDayText(new Date());
    const request = {
      address: 'false',
      vin: this.mode() === 'all' && !ofChild ? 'All' : this.chosen.vin(),
      userId: this.session.text('userName'),
      fromDate: today,
      toDate: today,
      ...(ofChild && { stin: this.session.text('stin') }),
    };
    const path = ofChild ? '/parentapp/mobileAlert' : '/alert/mobileAlert';
    return this.ajax.ajaxPostMethod<Alert[]>(environment.serverUrl.web + path, request).pipe(
      map(answer => {
        const reply = readReply(answer ?? []);
        return reply.answered ? (Array.isArray(reply.value) ? reply.value : []) : null;
      }),
      tap(alerts => alerts?.length && this.total.emit(alerts.length)),
    );
  }

  protected loadMoreData() {
    this.count.update(count => count + step);
  }
}
