import { expect, it } from 'vitest';
import { understood } from '@app/services/server/server';
import { readTrack } from './track';

it.each([
  ['No Data', []],
  [[], []],
  [{ routeGeometry: null }, []],
  [{ message: 'Try later' }, undefined],
])('reads %j as the track %j', (answer, track) => expect(understood(answer, readTrack)).toEqual(track));
