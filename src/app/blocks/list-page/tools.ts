import { mustWaitForRefresh } from '../data-grid/column';
import { ListExport } from '../grid-export';
import type { SheetUpload } from '../sheet/sheet-upload';
import { Action, ActionGroups, ButtonAction } from './action';

/** A button in a list's toolbar, or an entry in its menu. */
export interface Tool<T> {
  label: string;
  icon?: string;
  primary?: boolean;
  isDestructive?: boolean;
  /** Whether the button is disabled for now, for example while the list is loading. */
  isDisabled?: boolean;
  /**
   * Whether the user has yet to select a row for this action. Clicking the button then asks for one, unless it's
   * disabled.
   */
  lacksSelection?: boolean;
  action: ButtonAction<T> | ListExport<T>;
}

interface ToolbarOptions<T> {
  actions?: readonly Action<T>[];
  exports?: readonly ListExport<T>[];
  actionGroups?: ActionGroups;
}

/** The state of a list. Until its rows have been requested, everything except `isPhone` and `hasCards` is falsy. */
export interface ListState {
  isPhone?: boolean;
  hasCards?: boolean;
  loaded?: boolean;
  loading?: boolean;
  failed?: boolean;
  /**
   * Whether the rows may be outdated. If so, we disable actions on rows. After a failed reload, we only disable the
   * ones that change data.
   */
  isStale?: boolean;
  tickedCount?: number;
  currentRowName?: string;
}

/** Tools that work on the same rows. */
interface ToolGroup<T> {
  name?: string;
  /** Describes the selection, e.g. "3 ticked", or asks for one, e.g. "Click a row". */
  selectionText?: string;
  /** Whether the group needs a selection and there is none. */
  lacksSelection?: boolean;
  /** Whether all tools in the group are primary. */
  isPrimary?: boolean;
  tools: Tool<T>[];
}

interface Toolbar<T> {
  uploads: SheetUpload[];
  tools: Tool<T>[];
  groups: ToolGroup<T>[];
  /** The number of ticked rows, e.g. "3 ticked", or "Tick some rows" if there are none. */
  tickedText: string;
  /** Tools that go into a menu on phones, where the toolbar doesn't have much room. */
  menu: Tool<T>[];
  /** Tools that stay hidden until a row is ticked. Only used on phones. */
  toolsNeedingTicks: Tool<T>[];
}

function getExportLabel({ kind }: ListExport<never>, { isOnlyExport }: { isOnlyExport: boolean }) {
  if (kind === 'paper') return { label: 'Print', icon: 'print-outline' };
  const fileType = { sheet: 'Excel', pdf: 'PDF' }[kind];
  return { label: isOnlyExport ? 'Export' : fileType, icon: 'download-outline' };
}

/** Works out which tools a list offers in its current state, where they go and which of them are disabled. */
export function buildToolbar<T>(
  { actions = [], exports = [], actionGroups }: ToolbarOptions<T>,
  state: ListState,
): Toolbar<T> {
  // Until the list has been requested, there are no rows to act on.
  const isRequested = state.loaded || state.loading || state.failed;
  const needsRows = (action: Action<T>) => 'onRow' in action || 'onTicked' in action;
  const availableActions = actions.filter(
    action => (!action.when || action.when()) && (isRequested || !needsRows(action)),
  );
  const uploads = availableActions.flatMap(action => ('upload' in action ? [action.upload] : []));
  const buttonActions = availableActions.filter((action): action is ButtonAction<T> => !('upload' in action));

  // Until the list has been requested, only offer exports with an `emptyMessage`, which they show if there are no rows.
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
    // Disable exports if the list is still loading or has failed to load, because they would make it look empty.
    // Exports with `fileColumns` stay enabled while it's loading, although the file may then contain nothing but
    // headings.
    isDisabled: !loaded && (failed || (loading && !listExport.fileColumns)),
    action: listExport,
  };
}

function toTool<T>(action: ButtonAction<T>, state: ListState, { isGroupDisabled = false } = {}): Tool<T> {
  const { label, icon, primary, isDestructive } = action;
  // Actions with `run` don't receive any rows, so they don't have to wait for a refresh.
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

/** Groups the tools by what they work on: the whole list, the ticked rows or the current row. */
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
 * Puts the tools in the toolbar. On phones, secondary tools may go into a menu instead. Tools that are disabled until a
 * row is ticked are kept separate.
 */
function arrangeTools<T>(actions: ButtonAction<T>[], exportTools: Tool<T>[], state: ListState): ToolArrangement<T> {
  const { isPhone, hasCards, tickedCount } = state;
  // An action with a `noRowMessage` stays clickable when nothing is ticked, because it then shows that message.
  const needsTicks = (action: ButtonAction<T>) => 'onTicked' in action && !action.noRowMessage;
  // Tapping a card runs its action right away instead of selecting it, so there's no current row for these tools.
  const isHiddenByCards = (action: ButtonAction<T>) => 'onRow' in action && hasCards;
  const toolsNeedingTicks = actions
    .filter(needsTicks)
    .map(action => toTool(action, state, { isGroupDisabled: !tickedCount }));
  const otherActions = actions.filter(action => !needsTicks(action) && !isHiddenByCards(action));
  const tools = [...otherActions.map(action => toTool(action, state)), ...exportTools];

  if (!isPhone) return arrangeForDesktop(tools, toolsNeedingTicks, state);
  return arrangeForPhone(tools, toolsNeedingTicks, state, { hasExports: exportTools.length > 0 });
}

/** Puts all tools in the toolbar, with `toolsNeedingTicks` in a group of their own. */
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

/**
 * Keeps the primary tool in the toolbar and moves the others into a menu. If there's only one other tool, it stays in
 * the toolbar, too, unless it's an export.
 */
function arrangeForPhone<T>(
  tools: Tool<T>[],
  toolsNeedingTicks: Tool<T>[],
  { isStale, failed }: ListState,
  { hasExports }: { hasExports: boolean },
): ToolArrangement<T> {
  const secondaryTools = tools.filter(({ primary }) => !primary);
  const needsMenu = secondaryTools.length > 1 || hasExports;
  if (!needsMenu) return { tools, groups: [], menu: [], toolsNeedingTicks };

  // Leave disabled tools out of the menu. Keep them during a refresh, though, or the menu could disappear for a moment.
  const isRefreshing = isStale && !failed;
  const menu = secondaryTools.filter(({ isDisabled }) => !isDisabled || isRefreshing);
  return { tools: tools.filter(({ primary }) => primary), groups: [], menu, toolsNeedingTicks };
}
