import { environment } from './environment';

/**
 * Builds the content security policy. Scripts may only come from the app itself and the commercial map, so that markup
 * in our data can't run code. Images and requests may use any server, because the data contains the URLs of logos and
 * message gateways. Angular, the map and the data grid need inline styles.
 */
function buildContentPolicy() {
  const { protocol, href } = location;
  const { script, scriptHosts } = environment.map;
  // The iPhone app is loaded from a custom URL scheme, which 'self' doesn't cover.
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
