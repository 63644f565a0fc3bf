import { DestroyRef, ElementRef, inject, Signal, WritableSignal } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { ServerResource } from '@app/services/server-resource';
import { ServerActions } from '../server-actions';
import { Change, isChange } from '../data-grid/column';
import { RunAction } from '../data-grid/data-grid.component';
import { foundAgain, Look } from './as-of-now';

interface List<T> {
  answer: Signal<Pick<ServerResource<unknown>, 'loaded' | 'loading' | 'failed' | 'ensureFresh'>>;
  rows: Signal<readonly T[]>;
  look: () => Look<T>;
  current: WritableSignal<T | undefined>;
  ticked: WritableSignal<readonly T[]>;
  /** Whether ticked rows are decided on. Others may hold what changes by itself. */
  ifUnchanged: () => boolean;
}

/** What people have chosen in a list, and act on. Meanwhile somebody else may have changed it. */
export function chosenRows<T extends object>({ answer, rows, look, current, ticked, ifUnchanged }: List<T>) {
  const serverActions = inject(ServerActions);
  const dialogs = inject(Dialogs);
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const place = inject(DestroyRef);
  let isRefreshing = false;

  const find = (chosen: readonly T[], change: Change) => foundAgain(chosen, rows(), change, look());

  /** Loads the list again where it is old. Rows stay ticked, unless they are decided on and somebody has changed them. */
  const ensureFresh = async (isCovered = false) => {
    const [asked, former] = [answer(), ticked()];
    isRefreshing = true;
    // Nobody sees the list load beneath a popup, nor that it did not come.
    const isNew = await (isCovered ? serverActions.ensureFresh(asked) : asked.ensureFresh());
    isRefreshing = false;
    // A search that finds nothing any more has said so.
    if (!isNew || !asked.loaded()) return false;
    const row = current();
    ticked.set(find(former, { ifUnchanged: ifUnchanged() }).rows);
    if (row) current.set(find([row], {}).rows.at(0));
    return true;
  };

  /** The rows as they are now. Where nothing may come of it, the user has read why, or the list says so. */
  const refreshed = async (chosen: readonly T[], change: Change, isCovered = false) => {
    if (!(await ensureFresh(isCovered))) return undefined;
    const { rows, problem } = find(chosen, change);
    if (!problem) return rows;
    void dialogs.showConfirm(problem, 'refusal');
    return undefined;
  };

  const asOfNow = async (chosen: readonly T[], change: Change) => {
    if (!isChange(change)) return chosen;
    const hasGoneOn = watchPerson(host);
    const present = await refreshed(chosen, change);
    return hasGoneOn() ? undefined : present;
  };

  const act: RunAction<T> = async (chosen, change, act, allow) => {
    const seen = await asOfNow(chosen, change);
    if (!seen || (allow && !(await allow(seen)))) return;
    // Somebody may have taken his time for the answer, and may do so for a popup that asks for more.
    const present = await asOfNow(seen, change);
    if (!present) return;
    // Once this page is left, it is another one that sends.
    const isStanding = async () => place.destroyed || !!(await refreshed(present, change, true));
    await (change.ifUnchanged ? serverActions.runIfUnchanged(isStanding, () => act(present)) : act(present));
  };

  return { act, ensureFresh, isRefreshing: () => isRefreshing };
}

/** Tells later whether somebody has begun to type, or has opened a popup or a question. Nothing may come in between. */
function watchPerson(host: HTMLElement) {
  const before = document.activeElement;
  const watch = new AbortController();
  let isTyping = false;
  const note = ({ target }: Event) => (isTyping ||= !(target as Element).matches('[type=checkbox]'));
  addEventListener('input', note, { capture: true, signal: watch.signal });
  return () => {
    watch.abort();
    const at = document.activeElement;
    const overlay = at !== before && at?.closest('ion-modal, ion-alert');
    return isTyping || (!!overlay && !overlay.contains(host));
  };
}
