import { CellColours } from '@app/blocks/data-grid/column';
import { EsimDevice } from '../../shared/cards/esim-device';

const white = '#fff';
const darkBlue = '#14285a';

/**
 * Row colours, keyed by the colour name that the server sends. The shades are chosen to give the text enough contrast.
 */
const coloursByName: Record<string, CellColours> = {
  orange: { background: '#b35418', ink: white },
  yellow: { background: '#f5e08a', ink: darkBlue },
  red: { background: '#b3403c', ink: white },
  blue: { background: '#41618f', ink: white },
};
const coloursOfReplaced = { background: '#2f7a50', ink: white };

/** Returns the colours of a device's row, or `undefined` for the default colours. Replaced devices are always green. */
export function findRowColours({
  rowcolor,
  replaced,
}: Pick<EsimDevice, 'rowcolor' | 'replaced'>): CellColours | undefined {
  if (replaced === 'Replaced') return coloursOfReplaced;
  return rowcolor ? coloursByName[rowcolor] : undefined;
}
