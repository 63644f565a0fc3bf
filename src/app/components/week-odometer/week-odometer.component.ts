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
  /** Newest first; the kilometres of each day. */
  odometer: { date: string; odometer: string }[];
  /** Whether the vehicle has fuel sensing. Some servers write "true" or "false". */
  isFuel?: boolean | string;
  fuel?: string | number;
  /** Hours, minutes and seconds, joined by colons. */
  engine?: { today: string; total: string };
}

/** How far a vehicle went on the last days: a part of a page, or a popup. */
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

  protected readonly answer = serverResource<OdometerDetails | undefined>(() => {
    today();
    return this.server.recordWithList<OdometerDetails>(
      get('/device/new/odometerdetails', { vin: this.vin() }),
      'odometer',
    );
  }, undefined);
  protected readonly details = keepValueWhileLoading(this.answer);

  protected readonly isFuel = computed(() => isOn(this.details()?.isFuel));
  private readonly isLoader = computed(() => this.fleet.record(this.vin())?.icon === 'LOADER');
  protected readonly days = computed(() => {
    const { odometer = [] } = this.details() ?? {};
    return this.isFuel() || this.isLoader() ? odometer.slice(0, 3) : odometer;
  });
  protected readonly kilometres = parseLeadingNumber;
  protected readonly longest = computed(() => Math.max(1, ...this.days().map(day => parseLeadingNumber(day.odometer))));
}
