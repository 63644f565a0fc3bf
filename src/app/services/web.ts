import { environment } from '@env/environment';

/** An address on the main server. The query keeps its order, and its values may hold anything. */
export function web(path: string, query: Record<string, string | number> = {}) {
  const entries = Object.entries(query).map(([key, value]) => `${key}=${encodeURIComponent(value)}`);
  return environment.serverUrl.web + path + (entries.length ? `?${entries.join('&')}` : '');
}
