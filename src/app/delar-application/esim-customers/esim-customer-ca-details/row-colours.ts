import { CellColours } from '@app/blocks/data-grid/column';
import { EsimDevice } from '../../shared/cards/esim-device';

const [white, darkBlue] = ['#fff', '#14285a'];

/** The server says which; the shades are those on which the text can be read. */
const bands: Record<string, CellColours> = {
  orange: { background: '#b35418', ink: white },
  yellow: { background: '#f5e08a', ink: darkBlue },
  red: { background: '#b3403c', ink: white },
  blue: { background: '#41618f', ink: white },
};
const replacedBand = { background: '#2f7a50', ink: white };

/** A replaced device is green, whatever else there is to say of it. */
export const rowColours = ({ rowcolor, replaced }: Pick<EsimDevice, 'rowcolor' | 'replaced'>) =>
  replaced === 'Replaced' ? replacedBand : rowcolor ? bands[rowcolor] : undefined;
