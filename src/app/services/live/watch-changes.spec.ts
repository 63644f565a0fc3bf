/*
 * Checks how `WatchChanges` queues requests and judges replies, with the real `SelectedVehicle`
 * behind it. Each request is a ready-made observable, so no watch mode request reaches a server,
 * and `readReply` turns raw text into the reply that the service judges.
 */
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { beforeEach, expect, it } from 'vitest';
import { Dialogs } from '../dialogs';
import { readReply, SessionEndedError } from '../server/server';
import type { LiveRecord } from './live-record';
import { WatchChanges } from './watch-changes';

const vehicle = { vin: 'V1', watchmode: 0 } as LiveRecord;
const createReply = (text: string) => of(readReply({ status: 200, text }));
let changes: WatchChanges;

beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), { provide: Dialogs, useValue: { presentToast: () => undefined } }],
  });
  changes = TestBed.inject(WatchChanges);
});

it("pending watch mode changes end with the session and don't block those of the next one", async () => {
  const sendChange = (reply = createReply('persisted')) => changes.changeWatchmode(vehicle.vin, 1, () => reply);
  // The second request is queued behind the first, so it's never sent and rejects with the same
  // error.
  const pendingChanges = [sendChange(throwError(() => new SessionEndedError())), sendChange()];
  expect(changes.watchmode(vehicle)).toBe(1);
  for (const pendingChange of pendingChanges) await expect(pendingChange).rejects.toThrow(SessionEndedError);
  expect(changes.watchmode(vehicle)).toBe(0);
  // Succeeds only because the queue was reset when its last request failed. Otherwise this would
  // reject with the old error.
  expect(await sendChange()).toBe(true);
});

// The check for single characters skips objects, and `typeof null` is 'object', so `null` has to
// be refused before that check.
it.each([
  ['ok', true, true],
  ['1', false, true],
  ['', false, true],
  ['{"vin":"V1"}', true, true],
  ['{"message":"Invalid VIN"}', false, false],
  ['null', false, false],
])(
  'whether the response %s counts as success: %o, or with `acceptsSingleCharacter`: %o',
  async (text, ...expectedResults) => {
    const sendChange = (acceptsSingleCharacter: boolean) =>
      changes.changeWatchmode(vehicle.vin, 1, () => createReply(text), acceptsSingleCharacter);
    expect([await sendChange(false), await sendChange(true)]).toEqual(expectedResults);
  },
);
