import { formatCount } from '@app/services/numbers';

/** Returns the number of devices for the text of a popup: "1 device", "1,200 devices". */
export const formatDeviceCount = ({ length }: readonly unknown[]) => formatCount(length, 'device');
