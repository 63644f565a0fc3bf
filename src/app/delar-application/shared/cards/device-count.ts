import { formatCount } from '@app/services/numbers';

/** What a popup is about that acts on many devices: "1 device", "1,200 devices". */
export const deviceCount = ({ length }: readonly unknown[]) => formatCount(length, 'device');
