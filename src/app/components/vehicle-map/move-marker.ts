import type { BoundMap } from '@app/services/maps/bound-map';
import type { Position } from '@app/services/phone/position';

/** Moves a marker and draws its `trail`. Recentres the map if the marker would otherwise be out of view. */
export function moveMarker(
  map: BoundMap,
  markerId: string,
  { position, icon, trail = [] }: { position: Position; icon: string; trail?: Position[] },
) {
  const unusedContent = '';
  map.moveMarker(markerId, position.lng, position.lat, icon, unusedContent, trail);
  map.keepInSight(position);
}
