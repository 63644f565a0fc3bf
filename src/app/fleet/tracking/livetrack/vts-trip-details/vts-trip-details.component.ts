import { Component, computed, DestroyRef, inject, input, output } from '@angular/core';
import type { SharedVehicle } from '@app/services/session/login-response';

const shown = [
  ['Vehicle', 'plateNo'],
  ['Trip', 'tripid'],
  ['Start', 'tripstartdate'],
] as const;

/** Details of a shared trip. Emits `read` after half a minute, so that the parent can hide them. */
@Component({
  selector: 'app-vts-trip-details',
  template: `
    <h3>Shared trip</h3>
    <dl>
      @for (fact of facts(); track fact.name) {
        <dt>{{ fact.name }}</dt>
        <dd>{{ fact.value }}</dd>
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
  readonly read = output();

  readonly trip = input.required<SharedVehicle>();
  protected readonly facts = computed(() =>
    shown.map(([name, key]) => ({ name, value: this.trip()[key] })).filter(({ value }) => value),
  );

  constructor() {
    const timer = setTimeout(() => this.read.emit(), 30_000);
    inject(DestroyRef).onDestroy(() => clearTimeout(timer));
  }
}
