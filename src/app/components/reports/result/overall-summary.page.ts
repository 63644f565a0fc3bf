import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ChartComponent } from '@app/blocks/chart/chart.component';
import { Popups } from '@app/blocks/popup/popups';
import { ExecutiveSummary, buildSummaryChart } from '@app/components/executive-summary-card/executive-summary';
import { ExecutiveSummaryCardComponent } from '@app/components/executive-summary-card/executive-summary-card.component';
import { LiveFleet } from '@app/services/live/live-fleet';
import type { LiveRecord } from '@app/services/live/live-record';
import { RowTrackPage } from './row-track.page';

/** Shows the overall summary report: how long a vehicle spent in each status, its distance and its alerts. */
@Component({
  selector: 'app-overall-summary',
  imports: [ChartComponent, ExecutiveSummaryCardComponent, IonButton],
  template: `
    <div>
      <app-executive-summary-card [commonData]="rows()[0]" />
      @if (vehicle(); as vehicle) {
        <ion-button class="tool" fill="outline" (click)="showTrackingHistory(vehicle)">Track history</ion-button>
      }
    </div>
    <app-chart label="Status in days" [chart]="chart()" />
  `,
  styles: `
    :host {
      --chart-height: 320px;

      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(320px, 100%), 1fr));
      align-items: start;
      gap: 16px;
    }

    ion-button {
      margin-top: 8px;
    }
  `,
})
export class OverallSummaryPage {
  private readonly fleet = inject(LiveFleet);
  private readonly popups = inject(Popups);

  readonly rows = input.required<readonly ExecutiveSummary[]>();

  protected readonly chart = computed(() => buildSummaryChart('Status in days', this.rows()[0]));

  /**
   * The summary only has a plate number, not a VIN, so we look the vehicle up in the live fleet. `undefined` if it
   * isn't there.
   */
  protected readonly vehicle = computed(() => this.fleet.findByPlate(this.rows()[0].plateNo));

  protected showTrackingHistory({ vin, plateNo }: LiveRecord) {
    const { begin: begintime, end: endtime } = this.rows()[0];
    void this.popups.open(RowTrackPage, { report: { vin, plateNo, begintime, endtime } });
  }
}
