import { environment } from './environment';

/**
 * The content security policy. Only allows scripts of the app and the commercial map, so that markup in data can't run
 * code. Images and requests may use any server, because the data contains the URLs of logos and message gateways.
 * Inline styles are allowed for the map and the grid.
 */
function buildContentPolicy() {
  const { protocol, href } = location;
  const { script, scriptHosts } = environment.map;
  // On iPhones, the app is loaded with a URL scheme that 'self' doesn't include.
  const appSource = /^https?:$/.test(protocol) ? "'self'" : `'self' ${protocol}`;
  const mapSources = script ? [new URL(script, href).origin, ...scriptHosts].join(' ') : '';
  return [
    `default-src ${appSource}`,
    `script-src ${appSource} ${mapSources}`,
    `style-src ${appSource} 'unsafe-inline' ${mapSources}`,
    `font-src ${appSource} data: ${mapSources}`,
    `worker-src ${appSource} blob:`,
    'img-src * data: blob:',
    'media-src * data: blob:',
    'connect-src * data: blob:',
    "object-src 'none'",
    `base-uri ${appSource}`,
  ].join('; ');
}

export function applyContentPolicy() {
  const meta = document.createElement('meta');
  meta.httpEquiv = 'Content-Security-Policy';
  meta.content = buildContentPolicy();
  document.head.append(meta);
}
