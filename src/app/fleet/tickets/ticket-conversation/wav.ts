const channelCount = 2;
const bytesPerSample = 2;
const bitsPerSample = 8 * bytesPerSample;
/** A frame contains one sample of each channel. */
const bytesPerFrame = channelCount * bytesPerSample;
const headerLength = 44;
/** Length of the "RIFF" tag and the file length field after it. That field doesn't count these eight bytes. */
const riffHeaderLength = 8;
const formatLength = 16;
const uncompressedFormat = 1;

/** Encodes two channels as a 16-bit stereo WAV file. Samples range from -1 to 1, and anything louder is clipped. */
export function encodeWav(left: Float32Array, right: Float32Array, sampleRate: number) {
  const bytesPerSecond = sampleRate * bytesPerFrame;
  const dataLength = left.length * bytesPerFrame;
  const fileLength = headerLength + dataLength;
  const { buffer, writeText, writeUint16, writeUint32, writeInt16 } = createBinaryWriter(fileLength);

  writeText('RIFF');
  writeUint32(fileLength - riffHeaderLength);
  writeText('WAVE');

  writeText('fmt ');
  writeUint32(formatLength);
  writeUint16(uncompressedFormat);
  writeUint16(channelCount);
  writeUint32(sampleRate);
  writeUint32(bytesPerSecond);
  writeUint16(bytesPerFrame);
  writeUint16(bitsPerSample);

  writeText('data');
  writeUint32(dataLength);
  left.forEach((leftSample, i) => {
    writeInt16(toInteger(leftSample));
    writeInt16(toInteger(right[i]));
  });
  return buffer;
}

/** Creates a buffer, and functions that append values to it in the byte order of WAV files. */
function createBinaryWriter(length: number) {
  const buffer = new ArrayBuffer(length);
  const view = new DataView(buffer);
  const isLittleEndian = true;
  let position = 0;
  return {
    buffer,
    writeText(text: string) {
      for (const letter of text) view.setUint8(position++, letter.charCodeAt(0));
    },
    writeUint32(value: number) {
      view.setUint32(position, value, isLittleEndian);
      position += 4;
    },
    writeUint16(value: number) {
      view.setUint16(position, value, isLittleEndian);
      position += 2;
    },
    writeInt16(value: number) {
      view.setInt16(position, value, isLittleEndian);
      position += 2;
    },
  };
}

const toInteger = (sample: number) => Math.round(Math.max(-1, Math.min(1, sample)) * 0x7fff);
