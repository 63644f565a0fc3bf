import { Component, computed, input } from '@angular/core';
import { LiveRecord } from '@app/services/live/live-record';
import { isOn } from './vehicle-readings';

/** More facts about a vehicle, for screens that show a single one. */
@Component({
  selector: 'app-vehicle-facts',
  template: `
    <dl>
      @for (fact of facts(); track fact.name) {
        <div>
          <dt>{{ fact.name }}</dt>
          <dd>{{ fact.value ?? '–' }}</dd>
        </div>
      }
    </dl>
  `,
  styles: `
    /* In "ch", because phones may enlarge the text. Wide enough for an odometer reading in metres. */
    dl {
      display: grid;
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

    /* Date and time may wrap. */
    div:last-child dd {
      white-space: normal;
    }
  `,
})
export class VehicleFactsComponent {
  readonly vehicle = input.required<LiveRecord>();

  protected readonly facts = computed(() => {
    const vehicle = this.vehicle();
    const { engineId, distTrav, odometer, finalOdometer, engineHours, finalEngineValue, locationTimeStamp } = vehicle;
    const isIgnitionKnown = engineId !== null && engineId !== undefined;
    const ignition = isOn(engineId) ? 'On' : 'Off';
    return [
      { name: 'Ignition', value: isIgnitionKnown ? ignition : undefined },
      { name: 'Since last report', value: distTrav === undefined ? undefined : `${distTrav} km` },
      { name: 'Odometer', value: Number.isFinite(odometer) ? `${odometer.toFixed(3)} km` : undefined },
      { name: 'Total distance', value: finalOdometer },
      { name: 'Engine hours', value: engineHours },
      { name: 'Total engine hours', value: finalEngineValue },
      { name: 'Position at', value: locationTimeStamp },
    ];
  });
}
