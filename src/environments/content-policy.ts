import { environment } from './environment';

/**
 * The content security policy. Only allows scripts of the app and the commercial map, so that markup in data can't run
 * code. Images and requests may use any server, because the data contains the URLs of logos and message gateways.
 * Inline styles are allowed for the map and the grid.
 */
function contentPolicy({ script, scriptHosts } = environment.map, { protocol, href } = location) {
  // On iPhones, the app is loaded with a URL scheme that 'self' doesn't include.
  const own = /^https?:$/.test(protocol) ? "'self'" : `'self' ${protocol}`;
  const map = script ? [new URL(script, href).origin, ...scriptHosts].join(' ') : '';
  return [
    `default-src ${own}`,
    `script-src ${own} ${map}`,
    `style-src ${own} 'unsafe-inline' ${map}`,
    `font-src ${own} data: ${map}`,
    `worker-src ${own} blob:`,
    'img-src * data: blob:',
    'media-src * data: blob:',
    'connect-src * data: blob:',
    "object-src 'none'",
    `base-uri ${own}`,
  ].join('; ');
}

export function applyContentPolicy() {
  const meta = document.createElement('meta');
  meta.httpEquiv = 'Content-Security-Policy';
  meta.content = contentPolicy();
  document.head.append(meta);
}
