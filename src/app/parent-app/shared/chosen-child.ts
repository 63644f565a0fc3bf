import { computed, inject, Injectable, signal } from '@angular/core';
import { ChosenVehicle } from '@app/services/live/chosen-vehicle';
import { convert } from '@app/services/live/live-fleet';
import type { LiveRecord } from '@app/services/live/live-record';
import { Session } from '@app/services/session/session';
import { Child, nameOf, SchoolBus } from './child';

/** The child that the pages behind the list are about. */
@Injectable({ providedIn: 'root' })
export class ChosenChild {
  private readonly session = inject(Session);
  private readonly vehicle = inject(ChosenVehicle);

  private readonly listed = signal<Child | undefined>(undefined);

  readonly stin = computed(() => this.session.text('stin') ?? '');
  /** As the list told of it; nothing in a page that was opened by its address. */
  readonly child = computed(() => (String(this.listed()?.stin) === this.stin() ? this.listed() : undefined));
  readonly name = computed(() => {
    const child = this.child();
    return child ? nameOf(child) : 'Your child';
  });
  readonly bus = computed(() => this.vehicle.record() as (LiveRecord & SchoolBus) | undefined);

  /** Without a bus of its own, a child must not be shown that of another. */
  choose(child: Child) {
    this.listed.set(child);
    this.session.write('stin', child.stin);
    this.vehicle.choose(child.SelectedVin ? convert({ ...child.SelectedVin } as LiveRecord) : undefined);
  }
}
