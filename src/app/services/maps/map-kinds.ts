import { environment } from '@env/environment';

// The map libraries are only loaded when the first map is shown.

export async function tileMap() {
  const { OpenlayerMapService } = await import('./openlayer-map.service');
  return new OpenlayerMapService();
}

/** Loads the commercial map. `key` is the company's API key. */
export async function commercialMap(key = '') {
  const [{ GoogleMapService }] = await Promise.all([import('./google-map.service'), loadExternalScript(key)]);
  return new GoogleMapService();
}

let script: Promise<void> | undefined;

/** Loads the script once. If that fails, the next map retries. */
function loadExternalScript(key: string) {
  script ??= new Promise((resolve, reject) => {
    const element = document.createElement('script');
    element.className = 'googleMap';
    element.src = `${environment.map.script}?key=${encodeURIComponent(key)}`;
    element.onload = () => resolve();
    element.onerror = () => {
      element.remove();
      script = undefined;
      reject(new Error('The script of the commercial map did not load'));
    };
    document.body.append(element);
  });
  return script;
}
