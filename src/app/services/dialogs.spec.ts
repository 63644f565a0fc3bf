import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { expect, it, vi } from 'vitest';
import { Dialogs } from './dialogs';
import { LoadingController } from './overlay-controllers';

it('takes away every loading sign, those too that are still on their way', async () => {
  const signs: { present(): Promise<void>; dismiss: () => void }[] = [];
  const create = async () => {
    const sign = { present: () => Promise.resolve(), dismiss: vi.fn() };
    signs.push(sign);
    return sign;
  };
  TestBed.configureTestingModule({
    providers: [provideIonicAngular(), { provide: LoadingController, useValue: { create } }],
  });
  const common = TestBed.inject(Dialogs);
  const [first, second] = [common.presentLoader(), common.presentLoader()];
  const dismissals = [common.dismissLoader(), common.dismissLoader(), common.dismissLoader()];
  await Promise.all([first, second, ...dismissals]);
  expect(signs).toHaveLength(2);
  for (const sign of signs) expect(sign.dismiss).toHaveBeenCalledOnce();
});
