import { environment } from '@env/environment';

// Import the map libraries dynamically to keep them out of the initial bundle.

export async function loadTileMap() {
  const { OpenlayerMapService } = await import('./openlayer-map.service');
  return new OpenlayerMapService();
}

/** Loads the commercial map with the company's own API key. */
export async function loadCommercialMap(apiKey = '') {
  const [{ GoogleMapService }] = await Promise.all([import('./google-map.service'), loadCommercialMapScript(apiKey)]);
  return new GoogleMapService();
}

let pendingScript: Promise<void> | undefined;

/** Loads the script once for all maps. If that fails, the next map tries again. */
function loadCommercialMapScript(apiKey: string) {
  pendingScript ??= new Promise((resolve, reject) => {
    const element = document.createElement('script');
    element.className = 'googleMap';
    element.src = `${environment.map.script}?key=${encodeURIComponent(apiKey)}`;
    element.onload = () => resolve();
    element.onerror = () => {
      element.remove();
      pendingScript = undefined;
      reject(new Error('The script of the commercial map did not load'));
    };
    document.body.append(element);
  });
  return pendingScript;
}
