import { expect, it } from 'vitest';
import type { ClusterMarker } from './auth-map.service';
import { groupMarkers, MarkerGroups } from './marker-groups';

const marker = (x: number, y: number) => ({ point: [x, y], payload: { plateNo: `${x},${y}` } as ClusterMarker });
const plates = (groups: ReturnType<typeof groupMarkers>) =>
  groups.map(({ members }) => members.map(({ payload }) => payload.plateNo).join(' '));

it('groups markers around the first of them, across the borders of any raster', () => {
  const markers = [marker(-1, 1), marker(9, 1), marker(19, 1), marker(1, -9), marker(-12, 1), marker(12, 0)];
  const groups = groupMarkers(markers, 10);
  expect(plates(groups)).toEqual(['-1,1 1,-9 9,1', '19,1 12,0', '-12,1']);
  expect(groups[0].point).toEqual([3, -7 / 3]);
});

it('only visible groups become features, labels need room, and every zoom level regroups the markers', () => {
  const groups = new MarkerGroups(40);
  groups.add([marker(0, 0), marker(30, 0), marker(1000, 0)]);
  const showAt = (resolution: number) => {
    groups.loadFeatures([], resolution);
    return groups.getFeaturesInExtent([-100, -100, 100, 100]).map(group => group.get('members').length);
  };
  expect(showAt(1)).toEqual([2]);
  expect(showAt(0.5)).toEqual([1, 1]);
  expect(groups.findNearest([900, 900])?.members).toHaveLength(1);
  expect(groups.getExtent()).toEqual([0, 0, 1000, 0]);
  groups.add([marker(0, 100), marker(60, 100)]);
  groups.loadFeatures([], 1);
  const haveLabels = groups.getFeaturesInExtent([-10, 90, 200, 110]).map(group => group.get('hasLabel') as boolean);
  expect(haveLabels).toEqual([false, true]);
  groups.empty();
  expect(showAt(0.5)).toEqual([]);
});
