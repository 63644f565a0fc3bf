import { environment } from '@env/environment';

// The map libraries come in here, with the first map.

export async function tileMap() {
  const { OpenlayerMapService } = await import('./openlayer-map.service');
  return new OpenlayerMapService();
}

/** Takes the company's key for the commercial map. */
export async function commercialMap(key = '') {
  const [{ GoogleMapService }] = await Promise.all([import('./google-map.service'), loadExternalScript(key)]);
  return new GoogleMapService();
}

let script: Promise<void> | undefined;

/** Once per page; after a failure the next map tries again. */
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
