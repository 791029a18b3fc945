import type { Page } from 'playwright-core';
import { encode_wav } from '#features/sounds/microphone/wav.ts';

declare global {
  /** What `install_audio_probe` offers inside the page. */
  var audio_probe: {
    /** The strongest frequency at the audio output, to 50 Hz; 0 for silence. */
    pitch(): number;
    /** As browsers keep the output until the user has pressed something; presses of tests come too early. */
    fall_asleep(): Promise<unknown>;
    /** Of the microphone's tone, from 0 to 1. */
    loudness: number;
    is_microphone_refused: boolean;
    live_tracks(): number;
    /** The lengths of the sounds that were decoded as a whole. */
    decoded_seconds: number[];
  };
}

export const MICROPHONE_PITCH = 1000;

/** Runs in the page before its scripts: puts an analyser on the audio output, and a tone into the microphone. */
export function install_audio_probe(microphone_pitch: number) {
  const analysers: AnalyserNode[] = [];
  const tracks: MediaStreamTrack[] = [];
  const { connect } = GainNode.prototype;
  GainNode.prototype.connect = function (this: GainNode, target: AudioNode) {
    if (target instanceof AudioDestinationNode) {
      const analyser = new AnalyserNode(this.context, { fftSize: 8192, smoothingTimeConstant: 0 });
      analysers.push(analyser);
      Reflect.apply(connect, this, [analyser]);
    }
    return Reflect.apply(connect, this, [target]);
  } as typeof connect;

  const { decodeAudioData } = BaseAudioContext.prototype;
  BaseAudioContext.prototype.decodeAudioData = async function (file) {
    const buffer: AudioBuffer = await Reflect.apply(decodeAudioData, this, [file]);
    audio_probe.decoded_seconds.push(buffer.duration);
    return buffer;
  };

  navigator.mediaDevices.getUserMedia = async () => {
    if (audio_probe.is_microphone_refused) throw new DOMException('Refused', 'NotAllowedError');
    const context = new AudioContext();
    const [tone, gain] = [new OscillatorNode(context, { frequency: microphone_pitch }), context.createGain()];
    const microphone = context.createMediaStreamDestination();
    tone.connect(gain).connect(microphone);
    gain.gain.value = audio_probe.loudness;
    setInterval(() => gain.gain.setValueAtTime(audio_probe.loudness, context.currentTime), 20);
    tone.start();
    tracks.push(...microphone.stream.getTracks());
    return microphone.stream;
  };

  globalThis.audio_probe = {
    loudness: 0.5,
    is_microphone_refused: false,
    decoded_seconds: [],
    live_tracks: () => tracks.filter(({ readyState }) => readyState === 'live').length,
    fall_asleep: () => Promise.all(analysers.map(({ context }) => (context as AudioContext).suspend())),
    pitch() {
      for (const analyser of analysers) {
        const levels = new Float32Array(analyser.frequencyBinCount);
        analyser.getFloatFrequencyData(levels);
        const loudest = Math.max(...levels);
        const hertz = (levels.indexOf(loudest) * analyser.context.sampleRate) / analyser.fftSize;
        if (loudest > -60) return Math.round(hertz / 50) * 50;
      }
      return 0;
    },
  };
}

/** A WAV file of one steady tone. */
export async function tone_file(hertz: number, seconds: number, sample_rate = 8000) {
  const wave = (_: unknown, index: number) => Math.sin((2 * Math.PI * hertz * index) / sample_rate) / 2;
  const samples = Float32Array.from({ length: seconds * sample_rate }, wave);
  return Buffer.from(await encode_wav({ samples, sample_rate }).arrayBuffer());
}

export const hear = (page: Page, pitch: number) =>
  page.waitForFunction((hertz) => audio_probe.pitch() === hertz, pitch);
