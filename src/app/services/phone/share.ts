import type { ShareOptions } from '@capacitor/share';

/** Opens the system's share sheet. Returns `false` if there is none, as in some browsers. */
export async function share(content: ShareOptions) {
  const { Share } = await import('@capacitor/share');
  if (!(await Share.canShare()).value) return false;
  // Ignore errors, because sharing also fails if the user closes the sheet without choosing anything.
  await Share.share(content).catch(() => undefined);
  return true;
}
