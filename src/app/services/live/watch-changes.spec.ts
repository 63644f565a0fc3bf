import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { of, throwError } from 'rxjs';
import { expect, it } from 'vitest';
import { SessionOver } from '../server/server';
import type { LiveRecord } from './live-record';
import { WatchChanges } from './watch-changes';

it('forgets what a session that has ended still wished, and sends what the next one does', async () => {
  TestBed.configureTestingModule({ providers: [provideIonicAngular(), provideHttpClient()] });
  const changes = TestBed.inject(WatchChanges);
  const vehicle = { vin: 'V1', watchmode: 0 } as LiveRecord;
  const wish = (answer = of('persisted')) => changes.change(vehicle.vin, 1, () => answer);
  const ended = [wish(throwError(() => new SessionOver())), wish()];
  expect(changes.watchmode(vehicle)).toBe(1);
  for (const each of ended) await expect(each).rejects.toThrow(SessionOver);
  expect(changes.watchmode(vehicle)).toBe(0);
  expect(await wish()).toBe(true);
});
