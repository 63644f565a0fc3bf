import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { expect, it, vi } from 'vitest';
import { Dialogs } from './dialogs';
import { LoadingController } from './overlay-controllers';

const loaders: { present(): Promise<void>; dismiss: () => void }[] = [];

/** Creates the service with fake loaders, and collects them in `loaders`. */
function createDialogs() {
  loaders.length = 0;
  const create = async () => {
    const loader = { present: () => Promise.resolve(), dismiss: vi.fn() };
    loaders.push(loader);
    return loader;
  };
  TestBed.configureTestingModule({
    providers: [provideIonicAngular(), { provide: LoadingController, useValue: { create } }],
  });
  return TestBed.inject(Dialogs);
}

it('all loaders can be closed, also those that are still opening', async () => {
  const dialogs = createDialogs();
  const openings = [dialogs.presentLoader(), dialogs.presentLoader()];
  const dismissals = [dialogs.dismissLoader(), dialogs.dismissLoader(), dialogs.dismissLoader()];
  await Promise.all([...openings, ...dismissals]);
  expect(loaders).toHaveLength(2);
  for (const loader of loaders) expect(loader.dismiss).toHaveBeenCalledOnce();
});

it('a loader closes itself after ten minutes, without closing later ones', async () => {
  vi.useFakeTimers();
  const dialogs = createDialogs();
  await dialogs.presentLoader();
  await dialogs.dismissLoader();
  await vi.advanceTimersByTimeAsync(300_000);
  await dialogs.presentLoader();
  await vi.advanceTimersByTimeAsync(599_000);
  expect(dialogs.isLoading).toBe(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(dialogs.isLoading).toBe(false);
  expect(loaders[1].dismiss).toHaveBeenCalledOnce();
  vi.useRealTimers();
});
