/** The slices of a pie chart with their colours. */
export interface Figures {
  color: string[];
  type: [name: string, value: number][];
}

export interface TripCount {
  open: number;
  close: number;
}

export interface TripFigures extends Figures {
  count?: TripCount[] | null;
}
