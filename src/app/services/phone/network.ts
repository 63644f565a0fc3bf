const loadPlugin = () => import('@capacitor/network');

export async function isConnected() {
  const { Network } = await loadPlugin();
  const { connected } = await Network.getStatus();
  return connected;
}

export async function onNetworkLoss(callback: () => void) {
  const { Network } = await loadPlugin();
  await Network.addListener('networkStatusChange', ({ connected }) => {
    if (!connected) callback();
  });
}
