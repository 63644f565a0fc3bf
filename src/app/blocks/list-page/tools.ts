import { mustWait } from '../data-grid/column';
import { ListExport } from '../grid-export';
import type { SheetUpload } from '../sheet/sheet-upload';
import { Action, ActionGroups, ButtonAction } from './action';

/** A button above or beneath a list, or an entry of its menu. */
export interface Tool<T> {
  label: string;
  icon?: string;
  primary?: boolean;
  removes?: boolean;
  /** Out of reach for now. */
  isWaiting?: boolean;
  /** Whether the action needs a row and none is selected. Its button still works, and says what is missing. */
  rests?: boolean;
  action: ButtonAction<T> | ListExport<T>;
}

interface Offer<T> {
  actions?: readonly Action<T>[];
  exports?: readonly ListExport<T>[];
  sets?: ActionGroups;
}

/** How things are with the list. Before it is asked for, none of these is so. */
export interface ListState {
  isPhone?: boolean;
  hasCards?: boolean;
  loaded?: boolean;
  loading?: boolean;
  failed?: boolean;
  /** Whether its rows may be old ones, which nothing acts on. */
  isOld?: boolean;
  ticked?: number;
  /** The name of the current row. */
  current?: string;
}

interface Toolbar<T> {
  uploads: SheetUpload[];
  tools: Tool<T>[];
  /** What works on the same rows. Where a page puts its many actions in order, all of them stand so. */
  sets: { name?: string; chosen?: string; rests?: boolean; isMain?: boolean; tools: Tool<T>[] }[];
  /** How many rows are ticked, or that there should be some. */
  ticked: string;
  /** Phones show what people come for, and the rest as a menu, which waits for what is in it. */
  menu: Tool<T>[];
  /** On phones what acts on ticked rows alone is out of sight before there are any. */
  forTicked: Tool<T>[];
}

function lookOf({ kind }: ListExport<never>, isOnly: boolean) {
  if (kind === 'paper') return { label: 'Print', icon: 'print-outline' };
  return { label: isOnly ? 'Export' : { sheet: 'Excel', pdf: 'PDF' }[kind], icon: 'download-outline' };
}

/** Which tools a list shows, where they stand, and which of them wait. */
export function toolbar<T>({ actions = [], exports = [], sets }: Offer<T>, state: ListState): Toolbar<T> {
  const { isPhone, hasCards, loaded, loading, failed, isOld, ticked, current } = state;
  // Until then there is nothing to act on, and no file to write.
  const isAsked = loaded || loading || failed;
  const offered = actions.filter(
    action => (!action.when || action.when()) && (isAsked || 'run' in action || 'upload' in action),
  );
  const toolsFor = (isMeant: (action: ButtonAction<T>) => boolean, waits = false) =>
    offered.flatMap((action): Tool<T>[] => {
      if ('upload' in action || !isMeant(action)) return [];
      const { label, icon, primary, removes } = action;
      const needsRow = 'onRow' in action ? !action.orFirstRow && current === undefined : 'onTicked' in action && !ticked;
      return [
        {
          label,
          icon,
          primary,
          removes,
          rests: needsRow,
          isWaiting: waits || (!('run' in action) && mustWait(action, isOld, failed)),
          action,
        },
      ];
    });
  // Some have words for a list that nobody has asked for.
  const files = exports
    .filter(({ whenEmpty }) => isAsked || whenEmpty)
    .map((file): Tool<T> => ({
      ...lookOf(file, exports.length === 1),
      // A list that did not come is not an empty one, and no file may look so.
      isWaiting: !loaded && (failed || (loading && !file.columns)),
      action: file,
    }));

  const uploads = offered.flatMap(action => ('upload' in action ? [action.upload] : []));
  const tickedRows = ticked ? `${ticked.toLocaleString('en')} ticked` : 'Tick some rows';
  if (sets && !isPhone) {
    const inOrder = [
      { name: sets.list, tools: [...toolsFor(action => 'run' in action), ...files] },
      {
        name: sets.ticked,
        chosen: tickedRows,
        rests: !ticked,
        tools: toolsFor(action => 'onTicked' in action, !ticked),
      },
      {
        name: sets.row,
        chosen: current ?? 'Click a row',
        rests: current === undefined,
        tools: toolsFor(action => 'onRow' in action, current === undefined),
      },
    ];
    const filled = inOrder.filter(({ tools }) => tools.length);
    return { uploads, tools: [], sets: filled, ticked: tickedRows, menu: [], forTicked: [] };
  }
  // Cards have no current row; a tap on one does what its look says.
  const standing = [
    ...toolsFor(action => 'run' in action || ('onRow' in action ? !hasCards : !!action.noRowMessage)),
    ...files,
  ];
  const rest = standing.filter(({ primary }) => !primary);
  const forTicked = toolsFor(action => 'onTicked' in action && !action.noRowMessage, !ticked);
  const folds = isPhone && (rest.length > 1 || files.length > 0);
  return {
    uploads,
    tools: standing.filter(({ primary }) => primary || !folds),
    sets:
      forTicked.length && !isPhone
        ? [{ chosen: tickedRows, rests: !ticked, isMain: forTicked.every(({ primary }) => primary), tools: forTicked }]
        : [],
    ticked: tickedRows,
    menu: folds ? rest.filter(({ isWaiting }) => !isWaiting || (isOld && !failed)) : [],
    forTicked: isPhone ? forTicked : [],
  };
}
