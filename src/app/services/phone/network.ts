const plugin = () => import('@capacitor/network');

export const isConnected = async () => (await (await plugin()).Network.getStatus()).connected;

export async function onNetworkLoss(callback: () => void) {
  const { Network } = await plugin();
  await Network.addListener('networkStatusChange', ({ connected }) => {
    if (!connected) callback();
  });
}
