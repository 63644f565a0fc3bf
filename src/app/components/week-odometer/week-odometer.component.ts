import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import { DistancePipe } from '@app/services/distance';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { latest, steady } from '@app/services/latest';
import { get } from '@app/services/server/request';
import { isRecordList, Server } from '@app/services/server/server';

export interface OdometerDetails {
  /** Newest first; the kilometres of each day. */
  odometer: { date: string; odometer: string }[];
  isFuel?: boolean;
  fuel?: string | number;
  /** Hours, minutes and seconds, joined by colons. */
  engine?: { today: string; total: string };
}

/** How far a vehicle went on the last days. Without a vehicle of its own it is a popup for the chosen one. */
@Component({
  selector: 'app-week-odometer',
  imports: [DistancePipe, AnswerComponent, NgTemplateOutlet, PopupComponent],
  templateUrl: './week-odometer.component.html',
  styleUrl: './week-odometer.component.css',
})
export class WeekOdometerComponent {
  private readonly chosen = inject(ChosenVehicle);
  private readonly server = inject(Server);

  readonly vin = input<string>();

  protected readonly answer = latest<OdometerDetails | undefined>(() => {
    const vin = this.vin() ?? this.chosen.vin();
    return vin ? this.server.ask(get('/device/new/odometerdetails', { vin }), readDetails) : undefined;
  }, undefined);
  protected readonly details = steady(this.answer);

  protected readonly days = computed(() => {
    const { odometer = [], isFuel } = this.details() ?? {};
    return isFuel || this.chosen.record()?.icon === 'LOADER' ? odometer.slice(0, 3) : odometer;
  });
  protected readonly longest = computed(() => Math.max(1, ...this.days().map(day => Number(day.odometer))));
}

const readDetails = (answer: unknown) =>
  isRecordList((answer as OdometerDetails).odometer) ? (answer as OdometerDetails) : undefined;
