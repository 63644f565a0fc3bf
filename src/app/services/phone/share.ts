import type { ShareOptions } from '@capacitor/share';

/** Opens the phone's share sheet. Returns `false` if there is none, as in some browsers. */
export async function share(content: ShareOptions) {
  const { Share } = await import('@capacitor/share');
  if (!(await Share.canShare()).value) return false;
  // Ignore errors, because closing the sheet without a choice also causes one.
  await Share.share(content).catch(() => undefined);
  return true;
}
