import { environment } from './environment';

/**
 * Forbids the page any code but the app's own and the commercial map's, whatever text finds its way into the markup.
 * Pictures and requests go where the servers' data says: logos and message gateways may be anywhere. Map and grid
 * bring styles of their own.
 */
function contentPolicy({ script, scriptHosts } = environment.map, { protocol, href } = location) {
  // iPhones serve the app under a scheme that 'self' does not cover.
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
