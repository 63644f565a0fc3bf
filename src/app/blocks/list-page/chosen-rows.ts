import { DestroyRef, ElementRef, inject, Signal, WritableSignal } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { Latest } from '@app/services/latest';
import { Answers } from '../answers';
import { Change, isChange } from '../data-grid/column';
import { Act } from '../data-grid/data-grid.component';
import { foundAgain, Look } from './as-of-now';

interface List<T> {
  answer: Signal<Pick<Latest<unknown>, 'known' | 'loading' | 'failed' | 'renew'>>;
  rows: Signal<readonly T[]>;
  look: () => Look<T>;
  current: WritableSignal<T | undefined>;
  ticked: WritableSignal<readonly T[]>;
  /** Whether ticked rows are decided on. Others may hold what changes by itself. */
  decides: () => boolean;
}

/** What people have chosen in a list, and act on. Meanwhile somebody else may have changed it. */
export function chosenRows<T extends object>({ answer, rows, look, current, ticked, decides }: List<T>) {
  const answers = inject(Answers);
  const dialogs = inject(Dialogs);
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const place = inject(DestroyRef);
  let isRenewing = false;

  const find = (chosen: readonly T[], change: Change) => foundAgain(chosen, rows(), change, look());

  /** Loads the list again where it is old. Rows stay ticked, unless they are decided on and somebody has changed them. */
  const renew = async (isCovered = false) => {
    const [asked, former] = [answer(), ticked()];
    isRenewing = true;
    // Nobody sees the list load beneath a popup, nor that it did not come.
    const isNew = await (isCovered ? answers.renewed(asked) : asked.renew());
    isRenewing = false;
    // A search that finds nothing any more has said so.
    if (!isNew || !asked.known()) return false;
    const row = current();
    ticked.set(find(former, { decides: decides() }).rows);
    if (row) current.set(find([row], {}).rows.at(0));
    return true;
  };

  /** The rows as they are now. Where nothing may come of it, the user has read why, or the list says so. */
  const renewed = async (chosen: readonly T[], change: Change, isCovered = false) => {
    if (!(await renew(isCovered))) return undefined;
    const { rows, problem } = find(chosen, change);
    if (!problem) return rows;
    void dialogs.showConfirm(problem, 'refusal');
    return undefined;
  };

  const asOfNow = async (chosen: readonly T[], change: Change) => {
    if (!isChange(change)) return chosen;
    const hasGoneOn = watchPerson(host);
    const present = await renewed(chosen, change);
    return hasGoneOn() ? undefined : present;
  };

  const act: Act<T> = async (chosen, change, act, allow) => {
    const seen = await asOfNow(chosen, change);
    if (!seen || (allow && !(await allow(seen)))) return;
    // Somebody may have taken his time for the answer, and may do so for a popup that asks for more.
    const present = await asOfNow(seen, change);
    if (!present) return;
    // Once this page is left, it is another one that sends.
    const isStanding = async () => place.destroyed || !!(await renewed(present, change, true));
    await (change.decides ? answers.carryOut(isStanding, () => act(present)) : act(present));
  };

  return { act, renew, isRenewing: () => isRenewing };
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
