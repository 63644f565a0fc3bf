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
  /** Whether ticked rows are unticked if they have changed, because an action must not use changed rows. */
  untickChangedRows: () => boolean;
}

/**
 * Runs the actions of a list on up-to-date rows, because other users may have changed them since the list was loaded.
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
   * Refreshes the list if it may be outdated, and returns whether it is up to date. The current and the ticked rows
   * stay selected. With `isListHidden`, a message reports a failure, because a popup covers the error message of the
   * list.
   */
  const refreshList = async ({ isListHidden = false } = {}) => {
    const refreshedResource = resource();
    const tickedRows = ticked();
    isRefreshing = true;
    const isFresh = await (isListHidden
      ? serverActions.ensureFresh(refreshedResource)
      : refreshedResource.ensureFresh());
    isRefreshing = false;
    // After a search without results, the resource is up to date but not loaded. The user has already read a message.
    if (!isFresh || !refreshedResource.loaded()) return false;
    const currentRow = current();
    ticked.set(findInList(tickedRows, { cancelIfRowsChanged: untickChangedRows() }).rows);
    if (currentRow) current.set(findInList([currentRow], {}).rows.at(0));
    return true;
  };

  /** Returns the up-to-date rows. If the action can't continue, tells the user why and returns `undefined`. */
  const refreshRows = async (chosenRows: readonly T[], change: Change, { isListHidden = false } = {}) => {
    const isFresh = await refreshList({ isListHidden });
    if (!isFresh) return undefined;
    const { rows, problem } = findInList(chosenRows, change);
    if (!problem) return rows;
    void dialogs.showAlert(problem, 'error');
    return undefined;
  };

  /**
   * Like `refreshRows`, but also stops the action if the user has started something else while the list was loading.
   */
  const refreshRowsUnlessBusy = async (chosenRows: readonly T[], change: Change) => {
    if (!changesData(change)) return chosenRows;
    const userActivity = watchUserActivity(host);
    const latestRows = await refreshRows(chosenRows, change);
    userActivity.stopWatching();
    return userActivity.hasStartedSomething() ? undefined : latestRows;
  };

  /**
   * Runs an action that may open a popup and take minutes. The rows are checked again right before its first change.
   */
  const runIfRowsUnchanged = ({ rows, change, run }: ChosenAction<T>) => {
    const maySendChange = async () => {
      // If the user has left this page, the request comes from another page and needs no check.
      const hasLeftPage = destroyRef.destroyed;
      if (hasLeftPage) return true;
      const latestRows = await refreshRows(rows, change, { isListHidden: true });
      return !!latestRows;
    };
    return serverActions.runIfUnchanged(maySendChange, () => run(rows));
  };

  const runAction = async ({ rows: chosenRows, change, confirm, run }: ChosenAction<T>) => {
    const rowsToConfirm = await refreshRowsUnlessBusy(chosenRows, change);
    if (!rowsToConfirm) return;
    const isConfirmed = !confirm || (await confirm(rowsToConfirm));
    if (!isConfirmed) return;
    // Refresh again, because the user may have taken minutes to answer the question.
    const rows = await refreshRowsUnlessBusy(rowsToConfirm, change);
    if (!rows) return;

    if (change.cancelIfRowsChanged) await runIfRowsUnchanged({ rows, change, run });
    else await run(rows);
  };

  return { run: runAction, refreshList, isRefreshing: () => isRefreshing };
}

/** Watches whether the user starts something else: types a text, or opens a popup or a question. */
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
