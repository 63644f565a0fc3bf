import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { expect, it, vi } from 'vitest';
import { Dialogs } from './dialogs';
import { LoadingController } from './overlay-controllers';

const signs: { present(): Promise<void>; dismiss: () => void }[] = [];

function dialogs() {
  signs.length = 0;
  const create = async () => {
    const sign = { present: () => Promise.resolve(), dismiss: vi.fn() };
    signs.push(sign);
    return sign;
  };
  TestBed.configureTestingModule({
    providers: [provideIonicAngular(), { provide: LoadingController, useValue: { create } }],
  });
  return TestBed.inject(Dialogs);
}

it('all loaders can be closed, also those that are still opening', async () => {
  const common = dialogs();
  const [first, second] = [common.presentLoader(), common.presentLoader()];
  const dismissals = [common.dismissLoader(), common.dismissLoader(), common.dismissLoader()];
  await Promise.all([first, second, ...dismissals]);
  expect(signs).toHaveLength(2);
  for (const sign of signs) expect(sign.dismiss).toHaveBeenCalledOnce();
});

it('a loader closes itself after ten minutes, without closing later ones', async () => {
  vi.useFakeTimers();
  const common = dialogs();
  await common.presentLoader();
  await common.dismissLoader();
  await vi.advanceTimersByTimeAsync(300_000);
  await common.presentLoader();
  await vi.advanceTimersByTimeAsync(599_000);
  expect(common.isLoading).toBe(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(common.isLoading).toBe(false);
  expect(signs[1].dismiss).toHaveBeenCalledOnce();
  vi.useRealTimers();
});
