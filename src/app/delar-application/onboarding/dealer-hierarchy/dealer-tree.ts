export interface DealerRecord {
  dealerId: string;
  dealerName: string;
  /** ID of the dealer one level up. For a dealer at the top, it's either their own ID or one that isn't in the list. */
  parentId: string;
  companies: number;
  devices: number;
  stocks: number;
}

export interface TreeRow {
  dealer: DealerRecord;
  /** IDs of all dealers above this one, starting at the top. */
  ancestorIds: string[];
  isParent: boolean;
}

/** Flattens the dealer tree into rows. Each dealer is followed by the dealers below them, in the server's order. */
export function buildDealerTree(dealers: readonly DealerRecord[]): TreeRow[] {
  const childrenByParent = new Map<string, DealerRecord[]>();
  for (const dealer of dealers) {
    const siblings = childrenByParent.get(dealer.parentId) ?? [];
    childrenByParent.set(dealer.parentId, [...siblings, dealer]);
  }

  const addedDealers = new Set<DealerRecord>();

  const buildBranch = (dealer: DealerRecord, ancestorIds: string[]): TreeRow[] => {
    addedDealers.add(dealer);
    // Skip dealers that are already in the tree. Otherwise we'd recurse forever if a dealer is their own parent or part
    // of a cycle.
    const children = (childrenByParent.get(dealer.dealerId) ?? []).filter(child => !addedDealers.has(child));
    const row = { dealer, ancestorIds, isParent: children.length > 0 };
    return [row, ...children.flatMap(child => buildBranch(child, [...ancestorIds, dealer.dealerId]))];
  };

  const dealerIds = new Set(dealers.map(({ dealerId }) => dealerId));
  const topDealers = dealers.filter(({ dealerId, parentId }) => parentId === dealerId || !dealerIds.has(parentId));
  const rows: TreeRow[] = [];
  const addMissingBranches = (branchTops: readonly DealerRecord[]) => {
    for (const dealer of branchTops) {
      if (!addedDealers.has(dealer)) rows.push(...buildBranch(dealer, []));
    }
  };
  addMissingBranches(topDealers);
  // Dealers whose parent IDs form a cycle can't be reached from the top, so add them at the end.
  addMissingBranches(dealers);
  return rows;
}
