import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { beforeEach, expect, it } from 'vitest';
import { Dialogs } from '../dialogs';
import { readReply, SessionEndedError } from '../server/server';
import type { LiveRecord } from './live-record';
import { WatchChanges } from './watch-changes';

const vehicle = { vin: 'V1', watchmode: 0 } as LiveRecord;
const answered = (text: string) => of(readReply({ status: 200, text }));
let changes: WatchChanges;

beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), { provide: Dialogs, useValue: { presentToast: () => undefined } }],
  });
  changes = TestBed.inject(WatchChanges);
});

it("pending watch mode changes end with the session and don't block those of the next one", async () => {
  const wish = (answer = answered('persisted')) => changes.change(vehicle.vin, 1, () => answer);
  const ended = [wish(throwError(() => new SessionEndedError())), wish()];
  expect(changes.watchmode(vehicle)).toBe(1);
  for (const each of ended) await expect(each).rejects.toThrow(SessionEndedError);
  expect(changes.watchmode(vehicle)).toBe(0);
  expect(await wish()).toBe(true);
});

it.each([
  // Whether the response counts as success, first without and then with `mayBeShort`.
  ['ok', true, true],
  ['1', false, true],
  ['', false, true],
  ['{"vin":"V1"}', true, true],
  ['{"message":"Invalid VIN"}', false, false],
  ['null', false, false],
])('takes %s for a yes: %o, and of a tick: %o', async (text, ...accepted) => {
  const change = (mayBeShort: boolean) => changes.change(vehicle.vin, 1, () => answered(text), mayBeShort);
  expect([await change(false), await change(true)]).toEqual(accepted);
});
