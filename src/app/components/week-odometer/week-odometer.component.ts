import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import { DistancePipe } from '@app/services/distance';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { isOn } from '@app/components/vehicle-card/vehicle-readings';
import { OrDashPipe } from '@app/services/missing-values';
import { serverResource, keepValueWhileLoading } from '@app/services/server-resource';
import { LiveFleet } from '@app/services/live/live-fleet';
import { parseLeadingNumber } from '@app/services/numbers';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { today } from '@app/services/today';

export interface OdometerDetails {
  /** Kilometres driven per day, latest day first. */
  odometer: { date: string; odometer: string }[];
  /** Whether the vehicle has a fuel sensor. Some servers send "true" or "false". */
  isFuel?: boolean | string;
  fuel?: string | number;
  /** Engine hours, as "hours:minutes:seconds". */
  engine?: { today: string; total: string };
}

/** Shows how far a vehicle has driven on each of the last few days, in a popup or as part of a page. */
@Component({
  selector: 'app-week-odometer',
  imports: [DistancePipe, ResourceStatusComponent, NgTemplateOutlet, OrDashPipe, PopupComponent],
  templateUrl: './week-odometer.component.html',
  styleUrl: './week-odometer.component.css',
})
export class WeekOdometerComponent {
  private readonly fleet = inject(LiveFleet);
  protected readonly popup = inject(Popup, { optional: true });
  private readonly server = inject(Server);

  readonly vin = input.required<string>();

  protected readonly loadedDetails = serverResource<OdometerDetails | undefined>(() => {
    // Read the date, so the data reloads at midnight.
    today();
    return this.server.loadRecordWithList<OdometerDetails>(
      get('/device/new/odometerdetails', { vin: this.vin() }),
      'odometer',
    );
  }, undefined);
  protected readonly details = keepValueWhileLoading(this.loadedDetails);

  protected readonly hasFuelSensor = computed(() => isOn(this.details()?.isFuel));
  private readonly isLoader = computed(() => this.fleet.getRecord(this.vin())?.icon === 'LOADER');
  /**
   * The days to show: only the latest three for loaders and vehicles with a fuel sensor, otherwise all that the server
   * sends.
   */
  protected readonly days = computed(() => {
    const days = this.details()?.odometer ?? [];
    const showsThreeDays = this.hasFuelSensor() || this.isLoader();
    return showsThreeDays ? days.slice(0, 3) : days;
  });
  /** In kilometres. At least 1, because `getBarLength` divides by it. */
  private readonly longestDistance = computed(() =>
    Math.max(1, ...this.days().map(day => parseLeadingNumber(day.odometer))),
  );

  /** Returns the length of a day's bar, as a percentage of the longest possible bar. */
  protected getBarLength(day: { odometer: string }) {
    return (100 * parseLeadingNumber(day.odometer)) / this.longestDistance();
  }
}
