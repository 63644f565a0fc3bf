import { DestroyRef, ElementRef, inject, Signal, WritableSignal } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { ServerResource } from '@app/services/server-resource';
import { ServerActions } from '../server-actions';
import { Change, changesData } from '../data-grid/column';
import { ChosenAction } from '../data-grid/data-grid.component';
import { findLatestRows, RowNaming } from './find-latest-rows';

interface ListState<T> {
  resource: Signal<Pick<ServerResource<unknown>, 'loaded' | 'loading' | 'failed' | 'ensureFresh'>>;
  rows: Signal<readonly T[]>;
  naming: () => RowNaming<T>;
  current: WritableSignal<T | undefined>;
  ticked: WritableSignal<readonly T[]>;
  /** Whether to untick rows that have changed, because one of the list's actions must not run on changed rows. */
  untickChangedRows: () => boolean;
}

/**
 * Runs the actions of a list. Actions that change data get up-to-date rows, because other users may have edited them
 * since the list was loaded.
 */
export function createRowActions<T extends object>({
  resource,
  rows,
  naming,
  current,
  ticked,
  untickChangedRows,
}: ListState<T>) {
  const serverActions = inject(ServerActions);
  const dialogs = inject(Dialogs);
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const destroyRef = inject(DestroyRef);
  let isRefreshing = false;

  const findInList = (chosenRows: readonly T[], change: Change) => findLatestRows(chosenRows, rows(), change, naming());

  /**
   * Refreshes the list if it may be stale, and returns whether it's up to date. Keeps the current row and the ticked
   * rows selected where possible. Set `isListHidden` if a popup covers the list and its error message, so that a
   * failure is reported in a separate message.
   */
  const refreshList = async ({ isListHidden = false } = {}) => {
    const refreshedResource = resource();
    const tickedRows = ticked();
    isRefreshing = true;
    const isFresh = await (isListHidden
      ? serverActions.ensureFresh(refreshedResource)
      : refreshedResource.ensureFresh());
    isRefreshing = false;
    // If a search was refused or found nothing, the resource can be up to date but not loaded. The user has already
    // seen a message about that.
    if (!isFresh || !refreshedResource.loaded()) return false;
    const currentRow = current();
    ticked.set(findInList(tickedRows, { cancelIfRowsChanged: untickChangedRows() }).rows);
    if (currentRow) current.set(findInList([currentRow], {}).rows.at(0));
    return true;
  };

  /**
   * Refreshes the list and returns the latest versions of the chosen rows. If `findLatestRows` reports a problem, shows
   * it to the user and returns `undefined`. Also returns `undefined` if the refresh fails.
   */
  const refreshRows = async (chosenRows: readonly T[], change: Change, { isListHidden = false } = {}) => {
    const isFresh = await refreshList({ isListHidden });
    if (!isFresh) return undefined;
    const { rows, problem } = findInList(chosenRows, change);
    if (!problem) return rows;
    void dialogs.showAlert(problem, 'error');
    return undefined;
  };

  /**
   * Like `refreshRows`, but also cancels the action if the user has started something else while the list was loading.
   * Actions that don't change any data skip the refresh.
   */
  const refreshRowsUnlessBusy = async (chosenRows: readonly T[], change: Change) => {
    if (!changesData(change)) return chosenRows;
    const userActivity = watchUserActivity(host);
    const latestRows = await refreshRows(chosenRows, change);
    userActivity.stopWatching();
    return userActivity.hasStartedSomething() ? undefined : latestRows;
  };

  /**
   * Runs an action that may open a popup and take several minutes. We check the rows again right before the action
   * sends its first change.
   */
  const runIfRowsUnchanged = ({ rows, change, run }: ChosenAction<T>) => {
    const maySendChange = async () => {
      // If the user has left this page, the request comes from another page and doesn't need this check.
      const hasLeftPage = destroyRef.destroyed;
      if (hasLeftPage) return true;
      const latestRows = await refreshRows(rows, change, { isListHidden: true });
      return !!latestRows;
    };
    return serverActions.runIfUnchanged(maySendChange, () => run(rows));
  };

  const runAction = async ({ rows: chosenRows, change, confirm, run }: ChosenAction<T>) => {
    const isForTickedRows = chosenRows === ticked();
    const rowsToConfirm = await refreshRowsUnlessBusy(chosenRows, change);
    if (!rowsToConfirm) return;
    // If the user has selected another row while the list was loading, they would think that the action applies to that
    // one.
    const currentRow = current();
    const hasSelectedAnotherRow = !isForTickedRows && !!currentRow && currentRow !== rowsToConfirm[0];
    if (hasSelectedAnotherRow) return;
    const isConfirmed = !confirm || (await confirm(rowsToConfirm));
    if (!isConfirmed) return;
    // Refresh again, because the user may have taken several minutes to answer the confirmation prompt.
    const rows = await refreshRowsUnlessBusy(rowsToConfirm, change);
    if (!rows) return;

    if (change.cancelIfRowsChanged) await runIfRowsUnchanged({ rows, change, run });
    else await run(rows);
  };

  return { run: runAction, refreshList, isRefreshing: () => isRefreshing };
}

/**
 * Detects whether the user starts something else, such as typing in a field or opening a popup. Ticking a checkbox
 * doesn't count.
 */
function watchUserActivity(host: HTMLElement) {
  const initialFocus = document.activeElement;
  const abortController = new AbortController();
  let hasTyped = false;
  const handleInput = ({ target }: Event) => {
    const isTick = (target as Element).matches('[type=checkbox]');
    if (!isTick) hasTyped = true;
  };
  addEventListener('input', handleInput, { capture: true, signal: abortController.signal });
  const hasOpenedOverlay = () => {
    const focused = document.activeElement;
    const focusedOverlay = focused?.closest('ion-modal, ion-alert');
    return focused !== initialFocus && !!focusedOverlay && !focusedOverlay.contains(host);
  };
  return {
    stopWatching: () => abortController.abort(),
    hasStartedSomething: () => hasTyped || hasOpenedOverlay(),
  };
}
