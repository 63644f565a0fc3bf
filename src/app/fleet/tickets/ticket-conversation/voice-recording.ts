import { encodeWav } from './wav';

/** Samples per second. Good enough for speech, and keeps a minute of audio under 6 MB. */
const sampleRate = 22_050;

/** A microphone recording in progress. */
export interface VoiceRecording {
  /** Ends the recording and returns it as a stereo WAV file. */
  stop(): Promise<File>;
  /** Discards the recording and releases the microphone. */
  discard(): void;
}

/** Starts recording from the microphone. Rejects if there is none, or if the user denies access to it. */
export async function startVoiceRecording(): Promise<VoiceRecording> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  const releaseMicrophone = () => stream.getTracks().forEach(track => track.stop());

  const recorder = new MediaRecorder(stream);
  const chunks: Blob[] = [];
  recorder.addEventListener('dataavailable', ({ data }) => chunks.push(data));
  const recorderStopped = new Promise(resolve => recorder.addEventListener('stop', resolve, { once: true }));
  recorder.start();

  return {
    discard: releaseMicrophone,
    async stop() {
      const stoppedAt = Date.now();
      if (recorder.state !== 'inactive') recorder.stop();
      await recorderStopped;
      releaseMicrophone();
      const wav = await convertToWav(new Blob(chunks));
      return new File([wav], 'recording.wav', { type: 'audio/wav', lastModified: stoppedAt });
    },
  };
}

async function convertToWav(recording: Blob) {
  const compressedAudio = await recording.arrayBuffer();
  // The context is only needed for decoding, so its length doesn't matter.
  const context = new OfflineAudioContext({ numberOfChannels: 2, length: 1, sampleRate });
  const audio = await context.decodeAudioData(compressedAudio);
  const left = audio.getChannelData(0);
  const right = audio.numberOfChannels > 1 ? audio.getChannelData(1) : left;
  return encodeWav(left, right, sampleRate);
}
