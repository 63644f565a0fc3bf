import { Component, computed, DestroyRef, inject, input, output } from '@angular/core';
import type { SharedVehicle } from '@app/services/session/login-response';

const tripFields = [
  { label: 'Vehicle', key: 'plateNo' },
  { label: 'Trip', key: 'tripid' },
  { label: 'Start', key: 'tripstartdate' },
] as const;

/** Details of a shared trip. Emits `timeout` after 30 seconds so that the parent can hide them. */
@Component({
  selector: 'app-vts-trip-details',
  template: `
    <h3>Shared trip</h3>
    <dl>
      @for (detail of details(); track detail.label) {
        <dt>{{ detail.label }}</dt>
        <dd>{{ detail.value }}</dd>
      }
    </dl>
  `,
  styles: `
    :host {
      display: block;
      padding: 12px 16px;
      border-radius: var(--radius);
      background: var(--surface);
      box-shadow: var(--shadow);
    }

    h3 {
      margin-bottom: 8px;
      font-size: var(--text);
    }

    dl {
      display: grid;
      grid-template-columns: auto 1fr;
      gap: 4px 16px;
      font-size: var(--text-note);
    }

    dt {
      color: var(--ink-soft);
    }
  `,
})
export class VtsTripDetailsComponent {
  readonly timeout = output();

  readonly trip = input.required<SharedVehicle>();
  protected readonly details = computed(() =>
    tripFields.map(({ label, key }) => ({ label, value: this.trip()[key] })).filter(({ value }) => value),
  );

  constructor() {
    const timer = setTimeout(() => this.timeout.emit(), 30_000);
    inject(DestroyRef).onDestroy(() => clearTimeout(timer));
  }
}
