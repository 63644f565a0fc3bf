import { computed, inject, Injectable, signal } from '@angular/core';
import { map, tap } from 'rxjs';
import { SelectedVehicle } from '@app/services/live/selected-vehicle';
import { normalizeInPlace } from '@app/services/live/live-fleet';
import type { LiveRecord } from '@app/services/live/live-record';
import { get } from '@app/services/server/request';
import { warnAboutMissingKeys } from '@app/services/server/response-warnings';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { Child, getChildName, SchoolBus } from './child';

/** Sets the bus to `null` if its record has no VIN, which means that the child has no bus. */
const removeEmptyBus = (child: Child): Child => ({
  ...child,
  SelectedVin: child.SelectedVin?.vin ? child.SelectedVin : null,
});

/** The child that the parent picked from the list, shared by the pages that show the child's data. */
@Injectable({ providedIn: 'root' })
export class SelectedChild {
  private readonly server = inject(Server);
  private readonly session = inject(Session);
  private readonly selectedVehicle = inject(SelectedVehicle);

  private readonly listedChild = signal<Child | undefined>(undefined);

  readonly stin = computed(() => this.session.getText('stin') ?? '');
  /**
   * The child's record from the list. `undefined` if we don't have one, for example because no child is selected, or
   * because the list hasn't loaded yet after a page reload.
   */
  readonly record = computed(() => {
    const child = this.listedChild();
    return String(child?.stin) === this.stin() ? child : undefined;
  });
  readonly name = computed(() => {
    const child = this.record();
    return child ? getChildName(child) : 'Your child';
  });
  readonly bus = computed(() => this.selectedVehicle.record() as (LiveRecord & SchoolBus) | undefined);

  /** Emits the parent's children, or `null` if there was no usable response. */
  loadChildren() {
    return this.server.loadList<Child>(get('/parentapp/dashboard', { parentId: this.session.user().userId })).pipe(
      tap(children => warnAboutMissingKeys(children ?? [], ['stin'])),
      map(children => children && children.map(removeEmptyBus)),
    );
  }

  /** Updates the selected child from a reloaded list, because the school may have changed the child's bus or stops. */
  updateFrom(children: readonly Child[]) {
    const child = children.find(({ stin }) => String(stin) === this.stin());
    if (!child) return;
    const hasSameBus = child.SelectedVin?.vin === this.bus()?.vin;
    // Don't select the same bus again, or the open page would reload its data.
    if (hasSameBus) this.listedChild.set(child);
    else this.select(child);
  }

  /**
   * Selects a child and their bus. If the child has no bus, we deselect the current vehicle, so that we don't show
   * another child's bus.
   */
  select(child: Child) {
    this.listedChild.set(child);
    this.session.write('stin', child.stin);
    // Copy the bus, because `normalizeInPlace` changes the record.
    const bus = child.SelectedVin ? normalizeInPlace({ ...child.SelectedVin } as LiveRecord) : undefined;
    this.selectedVehicle.select(bus);
  }
}
