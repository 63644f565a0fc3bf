export interface DealerRecord {
  dealerId: string;
  dealerName: string;
  /** The id of the dealer above. For the top dealer, this id is not in the list, or is the dealer's own. */
  parentId: string;
  companies: number;
  devices: number;
  stocks: number;
}

export interface TreeRow {
  dealer: DealerRecord;
  /** The ids of all dealers above, from the top. */
  above: string[];
  isParent: boolean;
}

/** Returns the rows of the tree. Each dealer is followed by the dealers below, in the server's order. */
export function buildDealerTree(dealers: readonly DealerRecord[]): TreeRow[] {
  const beneath = new Map<string, DealerRecord[]>();
  for (const dealer of dealers) beneath.set(dealer.parentId, [...(beneath.get(dealer.parentId) ?? []), dealer]);

  const placed = new Set<DealerRecord>();
  const rowsOf = (dealer: DealerRecord, above: string[]): TreeRow[] => {
    placed.add(dealer);
    const children = (beneath.get(dealer.dealerId) ?? []).filter(child => !placed.has(child));
    const row = { dealer, above, isParent: children.length > 0 };
    return [row, ...children.flatMap(child => rowsOf(child, [...above, dealer.dealerId]))];
  };
  const ids = new Set(dealers.map(({ dealerId }) => dealerId));
  const tops = dealers.filter(({ dealerId, parentId }) => parentId === dealerId || !ids.has(parentId));
  // Dealers in a circle have no top. Add them at the end, so that they are shown, too.
  return [...tops, ...dealers].flatMap(dealer => (placed.has(dealer) ? [] : rowsOf(dealer, [])));
}
