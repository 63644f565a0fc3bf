let isReloadedByApp = false;

/** Reloads the app without a warning about unsaved changes. */
export function reloadApp() {
  isReloadedByApp = true;
  location.reload();
}

/**
 * Makes the browser ask for confirmation before the user leaves, closes or reloads the app, as long as `isNeeded`
 * returns `true`. Returns a function that removes this warning.
 */
export function warnBeforeUnload(isNeeded: () => boolean) {
  const handleUnload = (event: Event) => {
    if (!isReloadedByApp && isNeeded()) event.preventDefault();
  };
  addEventListener('beforeunload', handleUnload);
  return () => removeEventListener('beforeunload', handleUnload);
}
