const network = async () => (await import('@capacitor/network')).Network;

export const isConnected = async () => (await (await network()).getStatus()).connected;

export async function onNetworkLoss(lost: () => void) {
  await (await network()).addListener('networkStatusChange', ({ connected }) => void (connected || lost()));
}
