import { Component, computed, input } from '@angular/core';
import { parseWatchmode } from '@app/components/overall-settings/watchmode';
import { LiveRecord } from '@app/services/live/live-record';
import { BarColour, iconColor, isOn } from './vehicle-readings';

/**
 * Status icons for a vehicle: signal, GPS, battery and main power, plus one each if it is immobilized or in watch mode.
 */
@Component({
  selector: 'app-vehicle-signs',
  template: `
    <svg class="bars" viewBox="0 0 14 12" role="img" [attr.aria-label]="'Signal ' + signalLevel() + ' of 5'">
      @for (bar of bars(); track bar.x; let i = $index) {
        <rect [attr.x]="bar.x" [attr.y]="9 - 2 * i" width="2" [attr.height]="3 + 2 * i" [attr.fill]="bar.color" />
      }
    </svg>
    <span class="gps" [class.none]="!vehicle().gps" title="GPS reception">
      <svg viewBox="0 0 16 16" role="img" aria-label="GPS"><path d="M14 2 2 7.3l5.3 1.4L8.7 14z" /></svg>
      {{ vehicle().gps ?? '–' }}
    </span>
    <svg
      viewBox="0 0 16 16"
      role="img"
      [attr.aria-label]="batteryLabel()"
      [style.color]="iconColor(vehicle().batteryvoltage)"
    >
      <title>{{ batteryLabel() }}</title>
      <path d="M1 4h12v2.5h2v3h-2V12H1zM3 6v4h8V6z" fill-rule="evenodd" />
      <path d="M4 7h4v2H4z" />
    </svg>
    <svg
      viewBox="0 0 16 16"
      role="img"
      [attr.aria-label]="powerLabel()"
      [style.color]="iconColor(vehicle().powerSupplyVoltage)"
    >
      <title>{{ powerLabel() }}</title>
      <path d="M4.5 1h1.6v4h3.8V1h1.6v4H13v3.2A5 5 0 0 1 8.8 13v2H7.2v-2A5 5 0 0 1 3 8.2V5h1.5z" />
    </svg>
    @if (isOn(vehicle().lockstatus)) {
      <svg class="locked" viewBox="0 0 16 16" role="img" aria-label="Immobilized">
        <title>Immobilized</title>
        <path d="M4.5 7V5a3.5 3.5 0 0 1 7 0v2H13v8H3V7zM6.2 7h3.6V5a1.8 1.8 0 0 0-3.6 0z" />
      </svg>
    }
    @if (isWatched()) {
      <svg class="watched" viewBox="0 0 16 16" role="img" aria-label="Watch mode is on">
        <title>Watch mode is on</title>
        <path
          d="M8 3c3.6 0 6 2.6 7.2 5C14 10.4 11.6 13 8 13S2 10.4.8 8C2 5.6 4.4 3 8 3zm0 2a3 3 0 1 0 0 6 3 3 0 0 0 0-6z"
        />
      </svg>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 8px;
      color: var(--ink-soft);
      font-size: var(--text-small);
      line-height: 16px;
      font-variant-numeric: tabular-nums;
    }

    svg {
      flex: none;
      width: 14px;
      height: 14px;
      fill: currentColor;
    }

    .bars {
      height: 12px;
    }

    [fill='gray'] {
      opacity: 0.35;
    }

    .gps {
      display: flex;
      align-items: center;
      gap: 2px;
      min-width: 32px;
    }

    .none {
      color: var(--ink-faint);
    }

    .locked {
      color: var(--danger);
    }

    .watched {
      color: var(--accent);
    }
  `,
})
export class VehicleSignsComponent {
  readonly vehicle = input.required<LiveRecord>();
  readonly bars = input.required<{ x: number; color: BarColour }[]>();

  protected readonly iconColor = iconColor;
  protected readonly isOn = isOn;

  protected readonly signalLevel = computed(() => this.bars().filter(({ color }) => color !== 'gray').length);
  protected readonly batteryLabel = computed(() => `Battery ${describeOnOff(this.vehicle().batteryvoltage)}`);
  protected readonly powerLabel = computed(() => `Main power ${describeOnOff(this.vehicle().powerSupplyVoltage)}`);
  protected readonly isWatched = computed(() => parseWatchmode(this.vehicle().watchmode).isOn);
}

function describeOnOff(reading: unknown) {
  if (reading === null || reading === undefined) return 'unknown';
  return isOn(reading) ? 'on' : 'off';
}
