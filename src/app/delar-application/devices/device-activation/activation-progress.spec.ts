import { expect, it } from 'vitest';
import { calculateActivationProgress, emptyActivation } from './activation-progress';

const completeActivation = {
  imeiNO: '860000000000001',
  customerName: 'Asha',
  address: '4 Ridge Road',
  mobile: '9000000001',
  mail: 'asha@acme.example',
  proof: 'PASSPORT NO',
  proofNumber: 'P1234567',
  vehNo: 'KA01',
  ChassisNo: 'CH123',
  EngineNo: 'EN12',
};

it.each([
  ['nothing', emptyActivation, 0.14],
  ['a wrong e-mail address alone', { ...emptyActivation, mail: 'asha' }, 0.04],
  ['everything', completeActivation, 0.94],
  ['a mobile number with its country', { ...completeActivation, mobile: '+919000000001' }, 0.84],
  ['a short IMEI', { ...completeActivation, imeiNO: '86000000000000' }, 0.84],
])('calculates the progress of a form with %s', (_, entries, progress) => {
  expect(calculateActivationProgress(entries)).toBe(progress);
});
