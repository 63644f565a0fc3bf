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
  /** Whether the action still needs a row. Unless `isDisabled` is set, a click asks the user to select one. */
  lacksSelection?: boolean;
  action: ButtonAction<T> | ListExport<T>;
}

interface ToolbarOptions<T> {
  actions?: readonly Action<T>[];
  exports?: readonly ListExport<T>[];
  actionGroups?: ActionGroups;
}

/**
 * The state of a list. Before anything is requested, all parts except `isPhone` and `hasCards` are `undefined` or
 * `false`.
 */
export interface ListState {
  isPhone?: boolean;
  hasCards?: boolean;
  loaded?: boolean;
  loading?: boolean;
  failed?: boolean;
  /** Whether the rows may be outdated. Actions that change rows are disabled then. */
  isStale?: boolean;
  tickedCount?: number;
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
  toolsNeedingTicks: Tool<T>[];
}

function getExportLabel({ kind }: ListExport<never>, { isOnlyExport }: { isOnlyExport: boolean }) {
  if (kind === 'paper') return { label: 'Print', icon: 'print-outline' };
  const fileType = { sheet: 'Excel', pdf: 'PDF' }[kind];
  return { label: isOnlyExport ? 'Export' : fileType, icon: 'download-outline' };
}

/** Returns the tools that a list shows in its current state, where they are shown, and which ones are disabled. */
export function buildToolbar<T>(
  { actions = [], exports = [], actionGroups }: ToolbarOptions<T>,
  state: ListState,
): Toolbar<T> {
  // Before the list is requested, there are no rows for actions.
  const isRequested = state.loaded || state.loading || state.failed;
  const needsRows = (action: Action<T>) => 'onRow' in action || 'onTicked' in action;
  const availableActions = actions.filter(
    action => (!action.when || action.when()) && (isRequested || !needsRows(action)),
  );
  const uploads = availableActions.flatMap(action => ('upload' in action ? [action.upload] : []));
  const buttonActions = availableActions.filter((action): action is ButtonAction<T> => !('upload' in action));

  // Exports with a message for empty lists also show it if the list is not requested yet.
  const availableExports = exports.filter(({ emptyMessage }) => isRequested || emptyMessage);
  const isOnlyExport = exports.length === 1;
  const exportTools = availableExports.map(listExport => toExportTool(listExport, state, { isOnlyExport }));

  const tickedText = getTickedText(state);
  if (actionGroups && !state.isPhone) {
    const groups = groupTools(buttonActions, exportTools, actionGroups, state);
    return { uploads, tools: [], groups, tickedText, menu: [], toolsNeedingTicks: [] };
  }
  return { uploads, tickedText, ...arrangeTools(buttonActions, exportTools, state) };
}

const getTickedText = ({ tickedCount }: ListState) =>
  tickedCount ? `${tickedCount.toLocaleString('en')} ticked` : 'Tick some rows';

function toExportTool<T>(
  listExport: ListExport<T>,
  { loaded, loading, failed }: ListState,
  options: { isOnlyExport: boolean },
): Tool<T> {
  return {
    ...getExportLabel(listExport, options),
    // A list that has not loaded must not be exported as an empty one.
    isDisabled: !loaded && (failed || (loading && !listExport.fileColumns)),
    action: listExport,
  };
}

function toTool<T>(action: ButtonAction<T>, state: ListState, { isGroupDisabled = false } = {}): Tool<T> {
  const { label, icon, primary, isDestructive } = action;
  // Actions with `run` get no rows, so they don't wait until the rows are up to date.
  const mustWait = !('run' in action) && mustWaitForRefresh(action, state.isStale, state.failed);
  return {
    label,
    icon,
    primary,
    isDestructive,
    isDisabled: isGroupDisabled || mustWait,
    lacksSelection: lacksSelection(action, state),
    action,
  };
}

function lacksSelection<T>(action: ButtonAction<T>, { currentRowName, tickedCount }: ListState) {
  if ('onRow' in action) return !action.orFirstRow && currentRowName === undefined;
  return 'onTicked' in action && !tickedCount;
}

/** Groups the tools by the rows that they work on: the whole list, the ticked rows, or the current row. */
function groupTools<T>(
  actions: ButtonAction<T>[],
  exportTools: Tool<T>[],
  groupNames: ActionGroups,
  state: ListState,
): ToolGroup<T>[] {
  const hasNoTickedRow = !state.tickedCount;
  const hasNoCurrentRow = state.currentRowName === undefined;
  const listTools = actions.filter(action => 'run' in action).map(action => toTool(action, state));
  const tickedTools = actions
    .filter(action => 'onTicked' in action)
    .map(action => toTool(action, state, { isGroupDisabled: hasNoTickedRow }));
  const rowTools = actions
    .filter(action => 'onRow' in action)
    .map(action => toTool(action, state, { isGroupDisabled: hasNoCurrentRow }));

  const groups: ToolGroup<T>[] = [
    { name: groupNames.list, tools: [...listTools, ...exportTools] },
    {
      name: groupNames.ticked,
      selectionText: getTickedText(state),
      lacksSelection: hasNoTickedRow,
      tools: tickedTools,
    },
    {
      name: groupNames.row,
      selectionText: state.currentRowName ?? 'Click a row',
      lacksSelection: hasNoCurrentRow,
      tools: rowTools,
    },
  ];
  return groups.filter(({ tools }) => tools.length);
}

type ToolArrangement<T> = Pick<Toolbar<T>, 'tools' | 'groups' | 'menu' | 'toolsNeedingTicks'>;

/**
 * Puts the tools into the toolbar, or on phones into a menu if there are several. Tools for ticked rows are separate.
 */
function arrangeTools<T>(actions: ButtonAction<T>[], exportTools: Tool<T>[], state: ListState): ToolArrangement<T> {
  const { isPhone, hasCards, tickedCount } = state;
  // With a message for missing ticks, an action is always enabled.
  const needsTicks = (action: ButtonAction<T>) => 'onTicked' in action && !action.noRowMessage;
  // Cards have no current row: a tap on a card runs its action at once.
  const isHiddenByCards = (action: ButtonAction<T>) => 'onRow' in action && hasCards;
  const toolsNeedingTicks = actions
    .filter(needsTicks)
    .map(action => toTool(action, state, { isGroupDisabled: !tickedCount }));
  const otherActions = actions.filter(action => !needsTicks(action) && !isHiddenByCards(action));
  const tools = [...otherActions.map(action => toTool(action, state)), ...exportTools];

  if (!isPhone) return arrangeForDesktop(tools, toolsNeedingTicks, state);
  return arrangeForPhone(tools, toolsNeedingTicks, state, { hasExports: exportTools.length > 0 });
}

/** Shows all tools in the toolbar, and those for ticked rows as a group. */
function arrangeForDesktop<T>(tools: Tool<T>[], toolsNeedingTicks: Tool<T>[], state: ListState): ToolArrangement<T> {
  if (!toolsNeedingTicks.length) return { tools, groups: [], menu: [], toolsNeedingTicks: [] };
  const tickedGroup: ToolGroup<T> = {
    selectionText: getTickedText(state),
    lacksSelection: !state.tickedCount,
    isPrimary: toolsNeedingTicks.every(({ primary }) => primary),
    tools: toolsNeedingTicks,
  };
  return { tools, groups: [tickedGroup], menu: [], toolsNeedingTicks: [] };
}

/** Shows the primary tool, and a menu with the others. A single other tool needs no menu, unless it is an export. */
function arrangeForPhone<T>(
  tools: Tool<T>[],
  toolsNeedingTicks: Tool<T>[],
  { isStale, failed }: ListState,
  { hasExports }: { hasExports: boolean },
): ToolArrangement<T> {
  const secondaryTools = tools.filter(({ primary }) => !primary);
  const needsMenu = secondaryTools.length > 1 || hasExports;
  if (!needsMenu) return { tools, groups: [], menu: [], toolsNeedingTicks };

  // Disabled tools are left out. During a refresh they stay, so that the menu doesn't disappear for a moment.
  const isRefreshing = isStale && !failed;
  const menu = secondaryTools.filter(({ isDisabled }) => !isDisabled || isRefreshing);
  return { tools: tools.filter(({ primary }) => primary), groups: [], menu, toolsNeedingTicks };
}
