import capture_url from './capture_worklet.ts?worker&url';
import { open_microphone } from './microphone.ts';
import { resample } from './resample.ts';

/** One channel; samples go from -1 to 1. */
export type Recording = { samples: Float32Array; sample_rate: number };

/** Lets the browser keep what a take needs, so that it begins without the network. What `fetch` gets is kept apart. */
export const prepare_takes = () => new OfflineAudioContext(1, 1, 44_100).audioWorklet.addModule(capture_url);

/** Records the microphone. It is open only from `start_recording` to `stop_recording` or `dispose`. */
export class AudioRecorder {
  private readonly sample_rate: number;
  private take?: AbortController;
  /** Of the blocks. */
  private microphone_rate = 0;
  private readonly blocks: Float32Array[] = [];

  constructor({ sample_rate }: { sample_rate: number }) {
    this.sample_rate = sample_rate;
  }

  /** Resolves with false when it was disposed of meanwhile; rejects when the microphone is refused or missing. */
  async start_recording(): Promise<boolean> {
    this.dispose();
    const take = new AbortController();
    this.take = take;
    try {
      const source = await open_microphone(take.signal, this.sample_rate);
      await source.context.audioWorklet.addModule(capture_url);
      take.signal.throwIfAborted();
      const mono = { numberOfOutputs: 0, channelCount: 1, channelCountMode: 'explicit' } as const;
      const capture = new AudioWorkletNode(source.context, 'capture', mono);
      this.microphone_rate = source.context.sampleRate;
      const { blocks } = this;
      capture.port.onmessage = ({ data }: MessageEvent<Float32Array>) => blocks.push(data);
      take.signal.addEventListener('abort', () => capture.port.close());
      source.connect(capture);
      return true;
    } catch (error) {
      if (take.signal.aborted) return false;
      take.abort();
      throw error;
    }
  }

  stop_recording(): Recording {
    const samples = new Float32Array(this.blocks.reduce((length, block) => length + block.length, 0));
    let at = 0;
    for (const block of this.blocks) {
      samples.set(block, at);
      at += block.length;
    }
    this.dispose();
    return { samples: resample(samples, this.microphone_rate, this.sample_rate), sample_rate: this.sample_rate };
  }

  /** Releases the microphone and drops what was recorded. */
  dispose() {
    this.take?.abort();
    // Chromium keeps the closed port, and with it the list that it filled.
    this.blocks.length = 0;
  }
}
