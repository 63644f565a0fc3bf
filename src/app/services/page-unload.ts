let isByApp = false;

/** Reloads the app without the browser's question. */
export function reloadApp() {
  isByApp = true;
  location.reload();
}

/** Has the browser ask before somebody leaves the app, closes its tab or reloads it. Hands back what ends that. */
export function warnBeforeUnload(isNeeded: () => boolean) {
  const onLeaving = (event: Event) => !isByApp && isNeeded() && event.preventDefault();
  addEventListener('beforeunload', onLeaving);
  return () => removeEventListener('beforeunload', onLeaving);
}
