import { expect, it } from 'vitest';
import type { ClusterMarker } from './auth-map.service';
import { groupMarkers, MarkerGroups } from './marker-groups';

const createMarker = (x: number, y: number) => ({ point: [x, y], payload: { plateNo: `${x},${y}` } as ClusterMarker });
const getPlateNumbers = (groups: ReturnType<typeof groupMarkers>) =>
  groups.map(({ members }) => members.map(({ payload }) => payload.plateNo).join(' '));

it('markers are grouped around the first of them, also across the cells of the grid', () => {
  const markers = [
    createMarker(-1, 1),
    createMarker(9, 1),
    createMarker(19, 1),
    createMarker(1, -9),
    createMarker(-12, 1),
    createMarker(12, 0),
  ];
  const groups = groupMarkers(markers, 10);
  expect(getPlateNumbers(groups)).toEqual(['-1,1 1,-9 9,1', '19,1 12,0', '-12,1']);
  expect(groups[0].point).toEqual([3, -7 / 3]);
});

it('only visible groups become features, labels need room, and every zoom level regroups the markers', () => {
  const groups = new MarkerGroups(40);
  groups.add([createMarker(0, 0), createMarker(30, 0), createMarker(1000, 0)]);
  const showAt = (resolution: number) => {
    groups.loadFeatures([], resolution);
    return groups.getFeaturesInExtent([-100, -100, 100, 100]).map(group => group.get('members').length);
  };
  expect(showAt(1)).toEqual([2]);
  expect(showAt(0.5)).toEqual([1, 1]);
  expect(groups.findNearest([900, 900])?.members).toHaveLength(1);
  expect(groups.getExtent()).toEqual([0, 0, 1000, 0]);
  groups.add([createMarker(0, 100), createMarker(60, 100)]);
  groups.loadFeatures([], 1);
  const haveLabels = groups.getFeaturesInExtent([-10, 90, 200, 110]).map(group => group.get('hasLabel') as boolean);
  expect(haveLabels).toEqual([false, true]);
  groups.empty();
  expect(showAt(0.5)).toEqual([]);
});
