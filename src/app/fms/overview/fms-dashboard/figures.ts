/** The slices of a pie chart with their colours. */
export interface PieData {
  color: string[];
  type: [name: string, value: number][];
}

export interface TripCount {
  open: number;
  close: number;
}

export interface TripPieData extends PieData {
  count?: TripCount[] | null;
}
