import { Component, computed, input } from '@angular/core';
import { LiveRecord } from '@app/services/live/live-record';
import { isOn } from './vehicle-readings';

/** A vehicle's detailed readings, such as its engine hours. Meant for views of a single vehicle, not for lists. */
@Component({
  selector: 'app-vehicle-facts',
  template: `
    <dl>
      @for (reading of readings(); track reading.label) {
        <div>
          <dt>{{ reading.label }}</dt>
          <dd>{{ reading.value ?? '–' }}</dd>
        </div>
      }
    </dl>
  `,
  styles: `
    dl {
      display: grid;
      /* Sized in ch so that the columns grow with the text, which phones may enlarge. 13ch fits "123456.789 km". */
      grid-template-columns: repeat(auto-fit, minmax(13ch, 1fr));
      gap: 8px 16px;
    }

    dt {
      color: var(--ink-soft);
      font-size: var(--text-small);
      line-height: 16px;
    }

    dd {
      font-variant-numeric: tabular-nums;
      white-space: nowrap;
    }

    /* The last reading is a date and time, which may wrap. */
    div:last-child dd {
      white-space: normal;
    }
  `,
})
export class VehicleFactsComponent {
  readonly vehicle = input.required<LiveRecord>();

  protected readonly readings = computed(() => {
    const vehicle = this.vehicle();
    const { engineId, distTrav, odometer, finalOdometer, engineHours, finalEngineValue, locationTimeStamp } = vehicle;
    const isIgnitionKnown = engineId !== null && engineId !== undefined;
    const ignitionState = isOn(engineId) ? 'On' : 'Off';
    return [
      { label: 'Ignition', value: isIgnitionKnown ? ignitionState : undefined },
      { label: 'Since last report', value: distTrav === undefined ? undefined : `${distTrav} km` },
      { label: 'Odometer', value: Number.isFinite(odometer) ? `${odometer.toFixed(3)} km` : undefined },
      { label: 'Total distance', value: finalOdometer },
      { label: 'Engine hours', value: engineHours },
      { label: 'Total engine hours', value: finalEngineValue },
      { label: 'Position at', value: locationTimeStamp },
    ];
  });
}
