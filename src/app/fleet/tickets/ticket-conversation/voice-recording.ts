import { wav } from './wav';

/** Enough for speech, and a minute stays below six megabytes. */
const sampleRate = 22_050;

/** What is being recorded from the microphone. */
export interface VoiceRecording {
  /** Ends it, and hands over a stereo WAV file. */
  stop(): Promise<File>;
  /** Lets go of the microphone, and of what was recorded. */
  drop(): void;
}

/** Fails where there is no microphone, or the user does not allow it. */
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
