import { inject, OnDestroy, Pipe, PipeTransform } from '@angular/core';
import { LiveRecord } from '../live/live-record';
import { Session } from '../session/session';

/** Milliseconds between two writes; live messages come far more often. */
const pause = 1000;
/** Lists longer than the first are written only when the grid is left, and never more than the second says. */
const sizes = { quick: 100, kept: 1000 };

/**
 * The vehicles that the grid shows. The map and the next start of the grid find them, and their number, in the
 * session. Those keys follow behind the screen, since drawing must neither write nor wait; when the grid is left
 * they are up to date.
 */
@Pipe({ name: 'status' })
export class FilterPipe implements PipeTransform, OnDestroy {
  private readonly session = inject(Session);

  private latest?: { selected: number; shown: LiveRecord[] };
  private timer?: ReturnType<typeof setTimeout>;
  private written = -Infinity;
  private readonly store = () => this.write();

  constructor() {
    addEventListener('pagehide', this.store);
  }

  /** `terms` is a status, "All", or "Vin" for the vehicles of `statusGrid` in its order. */
  transform(
    items: LiveRecord[] | null | undefined,
    terms: string | null | undefined,
    count: number,
    statusGrid: string[] = [],
    manualFilter: LiveRecord[] = [],
  ): LiveRecord[] | undefined {
    if (!items) return [];
    if (!terms) return undefined;
    if (manualFilter.length) return manualFilter;

    const selected = select(items, terms, statusGrid);
    const shown = selected.slice(0, count);
    this.latest = { selected: selected.length, shown };
    if (shown.length <= sizes.quick)
      this.timer ??= setTimeout(this.store, Math.max(0, this.written + pause - performance.now()));
    return shown;
  }

  ngOnDestroy() {
    removeEventListener('pagehide', this.store);
    this.write();
  }

  private write() {
    const { session, latest } = this;
    clearTimeout(this.timer);
    this.timer = undefined;
    this.latest = undefined;
    // A log-out empties the session before the grid is left; nothing of the company may return to it.
    if (!latest || !session.text('corpId')) return;

    const length = String(latest.shown.length);
    session.write('gridData', latest.shown.slice(0, sizes.kept));
    session.write('maxLength', String(latest.selected));
    if (session.text('gridDataLength') !== length) session.write('updateGridData', 'true');
    session.write('gridDataLength', length);
    this.written = performance.now();
  }
}

function select(items: LiveRecord[], terms: string, vins: string[]) {
  if (terms === 'All') return items;
  if (terms !== 'Vin') return items.filter(({ status }) => status === terms);
  const byVin = new Map<string, LiveRecord[]>();
  for (const item of items) byVin.set(item.vin, [...(byVin.get(item.vin) ?? []), item]);
  return vins.flatMap(vin => byVin.get(vin) ?? []);
}
