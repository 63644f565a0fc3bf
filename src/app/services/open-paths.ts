/** Requests whose paths nobody else fixed. The app and the demo server both read them here. */
export const openPaths = {
  /** GET with `key`: the vehicle of a shared trip link, or a message why there is none. */
  tripLink: '/tracknow/link',
};
