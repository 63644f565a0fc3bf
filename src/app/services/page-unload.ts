let isReloadedByApp = false;

/** Reloads the app without a warning about unsaved changes. */
export function reloadApp() {
  isReloadedByApp = true;
  location.reload();
}

/**
 * Makes the browser ask before the user leaves, closes or reloads the app while `isNeeded`. Returns a function that
 * stops this.
 */
export function warnBeforeUnload(isNeeded: () => boolean) {
  const handleUnload = (event: Event) => {
    if (!isReloadedByApp && isNeeded()) event.preventDefault();
  };
  addEventListener('beforeunload', handleUnload);
  return () => removeEventListener('beforeunload', handleUnload);
}
