const headerLength = 44;
const bytesPerSample = 2;

/** Encodes two channels with samples between -1 and 1 as a stereo WAV file. Louder samples are clipped. */
export function wav(left: Float32Array, right: Float32Array, sampleRate: number) {
  const bytesPerFrame = 2 * bytesPerSample;
  const length = left.length * bytesPerFrame;
  const file = new DataView(new ArrayBuffer(headerLength + length));
  const write = (at: number, text: string) => [...text].forEach((c, i) => file.setUint8(at + i, c.charCodeAt(0)));
  write(0, 'RIFF');
  file.setUint32(4, headerLength - 8 + length, true);
  write(8, 'WAVEfmt ');
  file.setUint32(16, 16, true);
  file.setUint16(20, 1, true);
  file.setUint16(22, 2, true);
  file.setUint32(24, sampleRate, true);
  file.setUint32(28, sampleRate * bytesPerFrame, true);
  file.setUint16(32, bytesPerFrame, true);
  file.setUint16(34, bytesPerSample * 8, true);
  write(36, 'data');
  file.setUint32(40, length, true);
  left.forEach((sample, i) => {
    const at = headerLength + i * bytesPerFrame;
    file.setInt16(at, toInteger(sample), true);
    file.setInt16(at + bytesPerSample, toInteger(right[i]), true);
  });
  return file.buffer;
}

const toInteger = (sample: number) => Math.round(Math.max(-1, Math.min(1, sample)) * 0x7fff);
