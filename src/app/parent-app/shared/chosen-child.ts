import { computed, inject, Injectable, signal } from '@angular/core';
import { map } from 'rxjs';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { normalizeRecord } from '@app/services/live/live-fleet';
import type { LiveRecord } from '@app/services/live/live-record';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { Child, nameOf, SchoolBus } from './child';

/** Ignores a bus record without a vehicle. */
const withBus = (child: Child): Child => ({ ...child, SelectedVin: child.SelectedVin?.vin ? child.SelectedVin : null });

/** The child that the parent has selected in the list. All other pages show this child. */
@Injectable({ providedIn: 'root' })
export class ChosenChild {
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly vehicle = inject(SelectedVehicle);

  private readonly listed = signal<Child | undefined>(undefined);

  readonly stin = computed(() => this.session.getText('stin') ?? '');
  /** The child's record from the list. `undefined` if a page was opened by its URL. */
  readonly child = computed(() => (String(this.listed()?.stin) === this.stin() ? this.listed() : undefined));
  readonly name = computed(() => {
    const child = this.child();
    return child ? nameOf(child) : 'Your child';
  });
  readonly bus = computed(() => this.vehicle.record() as (LiveRecord & SchoolBus) | undefined);

  /** Loads all children of the logged-in parent. */
  family() {
    return this.server
      .loadList<Child>(get('/parentapp/dashboard', { parentId: this.session.user().userId }))
      .pipe(map(children => children && children.map(withBus)));
  }

  /** Updates the selected child from a reloaded list, because the school may have changed its bus or stop. */
  follow(family: readonly Child[]) {
    const child = family.find(({ stin }) => String(stin) === this.stin());
    if (!child) return;
    if (child.SelectedVin?.vin === this.bus()?.vin) this.listed.set(child);
    else this.choose(child);
  }

  /** Selects a child and its bus. Without a bus, no vehicle is selected, so that another child's bus isn't shown. */
  choose(child: Child) {
    this.listed.set(child);
    this.session.write('stin', child.stin);
    this.vehicle.select(child.SelectedVin ? normalizeRecord({ ...child.SelectedVin } as LiveRecord) : undefined);
  }
}
