import { formatCount } from '@app/services/numbers';

/** Formats the number of devices for display, e.g. "1 device" or "1,200 devices". */
export const formatDeviceCount = ({ length }: readonly unknown[]) => formatCount(length, 'device');
