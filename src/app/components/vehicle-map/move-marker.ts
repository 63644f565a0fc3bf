import type { BoundMap } from '@app/services/maps/bound-map';
import type { Position } from '@app/services/phone/position';

/** Moves a marker, draws a line along its `trail`, and moves the map if the marker would no longer be visible. */
export function moveMarker(
  map: BoundMap,
  markerId: string,
  { position, icon, trail = [] }: { position: Position; icon: string; trail?: Position[] },
) {
  const unusedContent = '';
  map.moveMarker(markerId, position.lng, position.lat, icon, unusedContent, trail);
  map.keepInSight(position);
}
