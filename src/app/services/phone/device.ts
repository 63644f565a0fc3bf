/** A phone by its browser's own word: updates and push messages are for these only, whatever the layout. */
export const isPhone = () => /android|iphone|ipad|ipod/i.test(navigator.userAgent);

export const isApple = () => /iphone|ipad|ipod/i.test(navigator.userAgent);

/** Narrow screens get the phone layout; a tablet is treated as a desktop. */
export const phoneLayout = matchMedia('(max-width: 767px)');

/** The phone's lasting name for this app on it. */
export const deviceId = async () => (await (await import('@capacitor/device')).Device.getId()).identifier;
