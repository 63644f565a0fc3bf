export interface DealerRecord {
  dealerId: string;
  dealerName: string;
  /** The dealer above; at the top of the list it is one that the list does not hold, or the dealer itself. */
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

/** Every dealer beneath the one above, and otherwise in the server's order. */
export function asTree(dealers: readonly DealerRecord[]): TreeRow[] {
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
  // Whoever stands above himself by way of others is shown all the same.
  return [...tops, ...dealers].flatMap(dealer => (placed.has(dealer) ? [] : rowsOf(dealer, [])));
}
