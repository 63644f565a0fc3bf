import { wav } from './wav';

/** Samples per second. Enough for speech, and a minute takes less than 6 MB. */
const sampleRate = 22_050;

/** A running recording from the microphone. */
export interface VoiceRecording {
  /** Ends the recording and returns it as a stereo WAV file. */
  stop(): Promise<File>;
  /** Discards the recording and releases the microphone. */
  drop(): void;
}

/** Starts a recording. Throws if there is no microphone, or the user doesn't allow its use. */
export async function recordVoice(): Promise<VoiceRecording> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  const recorder = new MediaRecorder(stream);
  const parts: Blob[] = [];
  recorder.addEventListener('dataavailable', ({ data }) => parts.push(data));
  const ended = new Promise(resolve => recorder.addEventListener('stop', resolve, { once: true }));
  const drop = () => stream.getTracks().forEach(track => track.stop());
  recorder.start();

  return {
    drop,
    async stop() {
      const lastModified = Date.now();
      if (recorder.state !== 'inactive') recorder.stop();
      await ended;
      drop();
      const recorded = await new Blob(parts).arrayBuffer();
      const sound = await new OfflineAudioContext(2, 1, sampleRate).decodeAudioData(recorded);
      const left = sound.getChannelData(0);
      const right = sound.numberOfChannels > 1 ? sound.getChannelData(1) : left;
      return new File([wav(left, right, sampleRate)], 'recording.wav', { type: 'audio/wav', lastModified });
    },
  };
}
