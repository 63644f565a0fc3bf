import { mustWaitForRefresh } from '../data-grid/column';
import { ListExport } from '../grid-export';
import type { SheetUpload } from '../sheet/sheet-upload';
import { Action, ActionGroups, ButtonAction } from './action';

/** A button of a list, or an entry of its menu. */
export interface Tool<T> {
  label: string;
  icon?: string;
  primary?: boolean;
  isDestructive?: boolean;
  /** Whether the button is disabled for now, for example while the list is loading. */
  isDisabled?: boolean;
  /** Whether the action needs a row and none is selected. The button still works, and says what is missing. */
  lacksSelection?: boolean;
  action: ButtonAction<T> | ListExport<T>;
}

interface ToolbarOptions<T> {
  actions?: readonly Action<T>[];
  exports?: readonly ListExport<T>[];
  actionGroups?: ActionGroups;
}

/** The state of a list. Before anything is requested, all parts except `isPhone` and `hasCards` are `undefined` or `false`. */
export interface ListState {
  isPhone?: boolean;
  hasCards?: boolean;
  loaded?: boolean;
  loading?: boolean;
  failed?: boolean;
  /** Whether the rows may be outdated. Actions that change rows are disabled then. */
  isStale?: boolean;
  tickedCount?: number;
  /** Name of the current row. */
  currentRowName?: string;
}

/** Tools that work on the same rows. */
interface ToolGroup<T> {
  name?: string;
  /** Describes the selected rows, such as "3 ticked", or says what to select. */
  selectionText?: string;
  /** Whether the group needs a selection and there is none. */
  lacksSelection?: boolean;
  /** Whether all tools of the group are primary. */
  isPrimary?: boolean;
  tools: Tool<T>[];
}

interface Toolbar<T> {
  uploads: SheetUpload[];
  tools: Tool<T>[];
  groups: ToolGroup<T>[];
  /** Number of ticked rows, or a request to tick some. */
  tickedText: string;
  /** Tools that phones show in a menu, because there is only room for the primary action. */
  menu: Tool<T>[];
  /** Tools for ticked rows on phones. They are hidden while no row is ticked. */
  tickedTools: Tool<T>[];
}

function getExportLabel({ kind }: ListExport<never>, isOnlyExport: boolean) {
  if (kind === 'paper') return { label: 'Print', icon: 'print-outline' };
  return { label: isOnlyExport ? 'Export' : { sheet: 'Excel', pdf: 'PDF' }[kind], icon: 'download-outline' };
}

/** Returns the tools that a list shows in its current state, where they are shown, and which ones are disabled. */
export function buildToolbar<T>(
  { actions = [], exports = [], actionGroups }: ToolbarOptions<T>,
  state: ListState,
): Toolbar<T> {
  const { isPhone, hasCards, loaded, loading, failed, isStale, tickedCount, currentRowName } = state;
  const isRequested = loaded || loading || failed;
  // Before the list is requested, there are no rows for actions.
  const availableActions = actions.filter(
    action => (!action.when || action.when()) && (isRequested || 'run' in action || 'upload' in action),
  );
  const lacksSelection = (action: ButtonAction<T>) => {
    if ('onRow' in action) return !action.orFirstRow && currentRowName === undefined;
    return 'onTicked' in action && !tickedCount;
  };
  const toTool = (action: ButtonAction<T>, isGroupDisabled = false): Tool<T> => {
    const { label, icon, primary, isDestructive } = action;
    const isDisabled = isGroupDisabled || (!('run' in action) && mustWaitForRefresh(action, isStale, failed));
    return {
      label,
      icon,
      primary,
      isDestructive,
      isDisabled,
      lacksSelection: lacksSelection(action),
      action,
    };
  };
  const buttonActions = availableActions.filter((action): action is ButtonAction<T> => !('upload' in action));
  const uploads = availableActions.flatMap(action => ('upload' in action ? [action.upload] : []));

  const exportTools = exports
    // Some exports have a message for a list that is not requested yet.
    .filter(({ whenEmpty }) => isRequested || whenEmpty)
    .map((listExport): Tool<T> => ({
      ...getExportLabel(listExport, exports.length === 1),
      // A list that has not loaded must not be exported as an empty one.
      isDisabled: !loaded && (failed || (loading && !listExport.columns)),
      action: listExport,
    }));

  const tickedText = tickedCount ? `${tickedCount.toLocaleString('en')} ticked` : 'Tick some rows';
  if (actionGroups && !isPhone) {
    const hasNoCurrentRow = currentRowName === undefined;
    const groups: ToolGroup<T>[] = [
      {
        name: actionGroups.list,
        tools: [...buttonActions.filter(action => 'run' in action).map(action => toTool(action)), ...exportTools],
      },
      {
        name: actionGroups.ticked,
        selectionText: tickedText,
        lacksSelection: !tickedCount,
        tools: buttonActions.filter(action => 'onTicked' in action).map(action => toTool(action, !tickedCount)),
      },
      {
        name: actionGroups.row,
        selectionText: currentRowName ?? 'Click a row',
        lacksSelection: hasNoCurrentRow,
        tools: buttonActions.filter(action => 'onRow' in action).map(action => toTool(action, hasNoCurrentRow)),
      },
    ];
    const filledGroups = groups.filter(({ tools }) => tools.length);
    return { uploads, tools: [], groups: filledGroups, tickedText, menu: [], tickedTools: [] };
  }

  const needsTickedRows = (action: ButtonAction<T>) => 'onTicked' in action && !action.noRowMessage;
  // Cards have no current row: a tap on a card runs its action at once.
  const isHiddenByCards = (action: ButtonAction<T>) => 'onRow' in action && hasCards;
  const tools = [
    ...buttonActions
      .filter(action => !needsTickedRows(action) && !isHiddenByCards(action))
      .map(action => toTool(action)),
    ...exportTools,
  ];
  const tickedTools = buttonActions.filter(needsTickedRows).map(action => toTool(action, !tickedCount));
  const secondaryTools = tools.filter(({ primary }) => !primary);
  const hasMenu = isPhone && (secondaryTools.length > 1 || exportTools.length > 0);
  // During a reload the menu keeps its disabled entries, so that it doesn't disappear for a moment.
  const isReloading = isStale && !failed;
  const tickedGroup: ToolGroup<T> = {
    selectionText: tickedText,
    lacksSelection: !tickedCount,
    isPrimary: tickedTools.every(({ primary }) => primary),
    tools: tickedTools,
  };
  return {
    uploads,
    tools: hasMenu ? tools.filter(({ primary }) => primary) : tools,
    groups: tickedTools.length && !isPhone ? [tickedGroup] : [],
    tickedText,
    menu: hasMenu ? secondaryTools.filter(({ isDisabled }) => !isDisabled || isReloading) : [],
    tickedTools: isPhone ? tickedTools : [],
  };
}
