import type { ShareOptions } from '@capacitor/share';

/** Opens the phone's share sheet. False where there is none, as in some browsers. */
export async function share(content: ShareOptions) {
  const { Share } = await import('@capacitor/share');
  if (!(await Share.canShare()).value) return false;
  // A sheet closed without a choice ends in an error too.
  await Share.share(content).catch(() => undefined);
  return true;
}
