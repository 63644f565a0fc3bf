import { toSortableDate } from '../dates';
import { hasValue } from '../missing-values';
import type { MarkerInfo } from './auth-map.service';

/**
 * Builds the content of an info window. Inserts values as text, not HTML, because data from the servers may contain
 * markup.
 */
export function buildInfoContent(content: MarkerInfo | string) {
  const table = document.createElement('table');
  table.className = 'map-info';
  const rows = typeof content === 'string' ? [['', content]] : buildRows(content);
  for (const [name, value] of rows) {
    const row = table.insertRow();
    if (name) row.insertCell().textContent = name;
    row.insertCell().textContent = value;
  }
  return table;
}

function buildRows(info: MarkerInfo) {
  const { lat, lng } = info.latlng ?? { lat: info.latitude, lng: info.longitude };
  const durationOrSpeed = info.duration
    ? ['Duration', info.duration]
    : ['Speed', `${hasValue(info.speed) ? info.speed : '--'} km/h`];
  return [
    ['Status', info.status ?? info.vehicleStatus ?? '--'],
    durationOrSpeed,
    ['Position', `${lat}, ${lng}`],
    ['Time', toSortableDate(info.timeStamp) || '--'],
  ];
}
