import { DestroyRef, ElementRef, inject, Signal, WritableSignal } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { Latest } from '@app/services/latest';
import { Answers } from '../answers';
import { Change } from '../data-grid/column';
import { Act } from '../data-grid/data-grid.component';
import { Popups } from '../popup/popups';
import { foundAgain, Look } from './as-of-now';

interface List<T> {
  answer: Signal<Pick<Latest<unknown>, 'known' | 'loading' | 'failed' | 'renew'>>;
  rows: Signal<readonly T[]>;
  look: () => Look<T>;
  current: WritableSignal<T | undefined>;
  ticked: WritableSignal<readonly T[]>;
}

/** What people have chosen in a list, and act on. Meanwhile somebody else may have changed it. */
export function chosenRows<T extends object>({ answer, rows, look, current, ticked }: List<T>) {
  const answers = inject(Answers);
  const dialogs = inject(Dialogs);
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const place = inject(DestroyRef);
  const popups = inject(Popups);
  let isRenewing = false;

  const find = (chosen: readonly T[], change: Change) => foundAgain(chosen, rows(), change, look());

  /** Loads the list again where it is old. What was chosen stays so, as far as it is still there. */
  const renew = async (change: Change, isOld = false, isCovered = false) => {
    const [asked, former] = [answer(), ticked()];
    isRenewing = true;
    const renewing = asked.renew(isOld);
    // Nobody sees the list load beneath a popup.
    const isNew = await (isCovered ? answers.behindLateLoader(renewing) : renewing);
    isRenewing = false;
    // A search that finds nothing any more has said so.
    if (!isNew || !asked.known()) return false;
    const row = current();
    ticked.set(find(former, change).rows);
    if (row) current.set(find([row], {}).rows.at(0));
    return true;
  };

  /** The rows as they are now. Where nothing may come of it, the user has read why, or the list says so. */
  const renewed = async (chosen: readonly T[], change: Change, isCovered = false) => {
    if (!(await renew(change, false, isCovered))) return undefined;
    const { rows, problem } = find(chosen, change);
    if (!problem) return rows;
    void dialogs.showConfirm(problem, 'refusal');
    return undefined;
  };

  /** Whether somebody has gone on to a field, a popup or a question, where nothing may come in between. */
  const isElsewhere = (before: Element | null) => {
    const at = document.activeElement;
    if (!at || at === before) return false;
    const overlay = at.closest('ion-modal, ion-alert');
    return at.matches('input, select, textarea') || (!!overlay && !overlay.contains(host));
  };

  const asOfNow = async (chosen: readonly T[], change: Change) => {
    if (!change.edits && !change.decides && !change.removes) return chosen;
    const before = document.activeElement;
    const present = await renewed(chosen, change);
    return isElsewhere(before) ? undefined : present;
  };

  const act: Act<T> = async (chosen, change, act, allow) => {
    const seen = await asOfNow(chosen, change);
    if (!seen || (allow && !(await allow(seen)))) return;
    // Somebody may have taken his time for the answer, and may do so for a popup that asks for more.
    const present = await asOfNow(seen, change);
    if (!present) return;
    const check = async () => {
      // A popup of another page may have been opened since.
      if (place.destroyed) return true;
      const isStanding = !!(await renewed(present, change, true));
      if (answer().failed()) void dialogs.presentSilence();
      return isStanding;
    };
    await popups.checked(change.decides ? check : undefined, () => act(present));
  };

  return { act, renew, isRenewing: () => isRenewing };
}
