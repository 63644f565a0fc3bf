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
  ancestorIds: string[];
  isParent: boolean;
}

/** Returns the rows of the tree. Each dealer is followed by the dealers below, in the server's order. */
export function buildDealerTree(dealers: readonly DealerRecord[]): TreeRow[] {
  const childrenByParent = new Map<string, DealerRecord[]>();
  for (const dealer of dealers) {
    const siblings = childrenByParent.get(dealer.parentId) ?? [];
    childrenByParent.set(dealer.parentId, [...siblings, dealer]);
  }

  const addedDealers = new Set<DealerRecord>();

  const buildBranch = (dealer: DealerRecord, ancestorIds: string[]): TreeRow[] => {
    addedDealers.add(dealer);
    // Leave out dealers that are already in the tree, because a dealer can be its own parent or part of a cycle.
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
  // Dealers whose parent ids form a cycle are below no top dealer. Add them at the end, so that they are shown, too.
  addMissingBranches(dealers);
  return rows;
}
