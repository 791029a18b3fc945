import { BASE_BPM, get_8n_time_by_bpm, type InstrumentEnum, key_of, OBB_TAIL } from '../piece.ts';
import { activate_audio_context, get_output } from './audio_output.ts';
import { instruments, type Sample } from './resources.ts';

/** Seconds in which a released sound dies away. */
const RELEASE = 0.1;
const SYNTH_GAIN = 0.15;
const OBB_VOL_PERCENT = 0.8;

/** One sound, from its start to its release. Times are those of the audio clock. */
export class Voice<Source extends AudioScheduledSourceNode = AudioScheduledSourceNode> {
  readonly source: Source;
  private readonly envelope: GainNode;

  constructor(source: Source, gain: number, destination: AudioNode) {
    this.source = source;
    this.envelope = new GainNode(source.context, { gain });
    source.connect(this.envelope).connect(destination);
    source.onended = () => this.envelope.disconnect();
  }

  release(time: number) {
    this.envelope.gain.setTargetAtTime(0, time, RELEASE / 5);
    this.source.stop(time + RELEASE);
  }
}

/** The nearest sample, repitched if the note has none of its own. */
function sampled_source(context: BaseAudioContext, samples: Sample[], key: number) {
  const nearest = samples.reduce((best, one) => (Math.abs(one.key - key) < Math.abs(best.key - key) ? one : best));
  return new AudioBufferSourceNode(context, { buffer: nearest.buffer, detune: 100 * (key - nearest.key) });
}

/** Nothing if the instrument is not ready, or the name is no pitch. */
export function start_note(instrument: InstrumentEnum, name: string, time: number, destination: AudioNode) {
  const { context } = destination;
  const samples = instruments.get(instrument);
  const key = key_of(name);
  if (!samples || Number.isNaN(key)) return undefined;
  const frequency = 440 * 2 ** ((key - 69) / 12);
  const voice: Voice =
    instrument === 'midi'
      ? new Voice(new OscillatorNode(context, { type: 'triangle', frequency }), SYNTH_GAIN, destination)
      : new Voice(sampled_source(context, samples, key), 1, destination);
  voice.source.start(time);
  return voice;
}

/** Loops a backing track, from `offset` seconds into it. */
export function start_backing(buffer: AudioBuffer, time: number, offset: number, destination: AudioNode) {
  const loopEnd = buffer.duration - OBB_TAIL;
  const source = new AudioBufferSourceNode(destination.context, { buffer, loop: true, loopEnd });
  const voice = new Voice(source, OBB_VOL_PERCENT, destination);
  source.start(time, offset % loopEnd);
  return voice;
}

/** Sounds one eighth note now. */
export function play_note(instrument: InstrumentEnum, name: string) {
  const { context, destination } = get_output();
  activate_audio_context();
  void instruments.init(instrument);
  const now = context.currentTime;
  start_note(instrument, name, now, destination)?.release(now + get_8n_time_by_bpm(BASE_BPM));
}
