import { expect, it } from 'vitest';
import { encodeWav } from './wav';

it('a WAV file interleaves the samples of both channels and clips loud ones', () => {
  const file = new DataView(encodeWav(new Float32Array([0, 1, 2]), new Float32Array([-1, 0.5, -3]), 22_050));
  const samples = Array.from({ length: 6 }, (_, i) => file.getInt16(44 + 2 * i, true));
  expect(samples).toEqual([0, -32_767, 32_767, 16_384, 32_767, -32_767]);
  expect([file.byteLength, file.getUint32(4, true), file.getUint32(40, true)]).toEqual([56, 48, 12]);
  expect([file.getUint16(22, true), file.getUint32(24, true), file.getUint32(28, true)]).toEqual([2, 22_050, 88_200]);
});
