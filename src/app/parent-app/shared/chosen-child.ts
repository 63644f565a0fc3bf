import { computed, inject, Injectable, signal } from '@angular/core';
import { map } from 'rxjs';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { normalizeRecord } from '@app/services/live/live-fleet';
import type { LiveRecord } from '@app/services/live/live-record';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { Child, nameOf, SchoolBus } from './child';

/** A record that names no vehicle is no bus. */
const withBus = (child: Child): Child => ({ ...child, SelectedVin: child.SelectedVin?.vin ? child.SelectedVin : null });

/** The child that the pages behind the list are about. */
@Injectable({ providedIn: 'root' })
export class ChosenChild {
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly vehicle = inject(SelectedVehicle);

  private readonly listed = signal<Child | undefined>(undefined);

  readonly stin = computed(() => this.session.text('stin') ?? '');
  /** As the list told of it; nothing in a page that was opened by its address. */
  readonly child = computed(() => (String(this.listed()?.stin) === this.stin() ? this.listed() : undefined));
  readonly name = computed(() => {
    const child = this.child();
    return child ? nameOf(child) : 'Your child';
  });
  readonly bus = computed(() => this.vehicle.record() as (LiveRecord & SchoolBus) | undefined);

  /** All children of the logged-in parent, as the school has them now. */
  family() {
    return this.server
      .list<Child>(get('/parentapp/dashboard', { parentId: this.session.user().userId }))
      .pipe(map(children => children && children.map(withBus)));
  }

  /** The school may have given the child another bus or stop since it was chosen. */
  follow(family: readonly Child[]) {
    const child = family.find(({ stin }) => String(stin) === this.stin());
    if (!child) return;
    if (child.SelectedVin?.vin === this.bus()?.vin) this.listed.set(child);
    else this.choose(child);
  }

  /** Without a bus of its own, a child must not be shown that of another. */
  choose(child: Child) {
    this.listed.set(child);
    this.session.write('stin', child.stin);
    this.vehicle.select(child.SelectedVin ? normalizeRecord({ ...child.SelectedVin } as LiveRecord) : undefined);
  }
}
