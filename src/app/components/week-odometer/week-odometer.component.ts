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
  /** Distance of each day in kilometres, newest day first. */
  odometer: { date: string; odometer: string }[];
  /** Whether the vehicle has a fuel sensor. Some servers send "true" or "false". */
  isFuel?: boolean | string;
  fuel?: string | number;
  /** "hours:minutes:seconds" */
  engine?: { today: string; total: string };
}

/** Distances that a vehicle has driven on the last days, as a popup or as part of a page. */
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
    // Reload at midnight.
    today();
    return this.server.loadRecordWithList<OdometerDetails>(
      get('/device/new/odometerdetails', { vin: this.vin() }),
      'odometer',
    );
  }, undefined);
  protected readonly details = keepValueWhileLoading(this.loadedDetails);

  protected readonly isFuel = computed(() => isOn(this.details()?.isFuel));
  private readonly isLoader = computed(() => this.fleet.getRecord(this.vin())?.icon === 'LOADER');
  /** Days in the table: only three for loaders and for vehicles with a fuel sensor. */
  protected readonly days = computed(() => {
    const { odometer = [] } = this.details() ?? {};
    return this.isFuel() || this.isLoader() ? odometer.slice(0, 3) : odometer;
  });
  protected readonly parseKilometres = parseLeadingNumber;
  protected readonly longestDistance = computed(() =>
    Math.max(1, ...this.days().map(day => parseLeadingNumber(day.odometer))),
  );
}
