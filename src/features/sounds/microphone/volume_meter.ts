import { show_audio_notice } from '../audio_notice.ts';
import { open_microphone } from './microphone.ts';
import { meter_notice } from './microphone_notices.ts';

const FFT_SIZE = 1024;

/** Also after a refusal: a loop that switches the meter on must not ask again in every frame. */
let started: AbortController | undefined;

/** Reports the microphone's loudness, from 0 to 255, about once per 1024 samples. A second start changes nothing. */
export async function start_volume_meter(on_volume: (volume: number) => void) {
  if (started) return;
  started = new AbortController();
  const { signal } = started;
  try {
    const source = await open_microphone(signal);
    signal.throwIfAborted();
    const analyser = new AnalyserNode(source.context, { fftSize: FFT_SIZE, smoothingTimeConstant: 0.5 });
    source.connect(analyser);
    const bins = new Uint8Array(analyser.frequencyBinCount);
    const measure = () => {
      analyser.getByteFrequencyData(bins);
      on_volume(Math.round(bins.reduce((sum, bin) => sum + bin, 0) / bins.length));
    };
    const timer = setInterval(measure, (1000 * FFT_SIZE) / source.context.sampleRate);
    signal.addEventListener('abort', () => clearInterval(timer));
  } catch (error) {
    if (!signal.aborted) show_audio_notice(meter_notice(error), 'notice');
  }
}

export function stop_volume_meter() {
  started?.abort();
  started = undefined;
}
