// How quick sounds are: from the play block to the first sample, and what fifty starts cost their frame.
import { chromium } from 'playwright-core';
import { block } from '#vorn/testing';
import { start_test_services } from '../../services/testing.ts';
import { tone_file } from '../../tests/features/sounds/audio_probe.ts';
import { on_key, sound_project } from '../../tests/features/sounds/sound_project.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { open_program } from './open_program.ts';
import { median, tell } from './report.ts';

const ROUNDS = 15;
const SOUNDS = 50;

type Timing = { starts: number; frame_time: number; latency: number };
declare global {
  /** Resolves when the next frame that starts sounds has been heard. */
  var next_timing: () => Promise<Timing>;
}

/** Runs in the page. The latency counts from the beginning of the frame in which the block runs. */
function install_stopwatch() {
  let analyser: AnalyserNode | undefined;
  let starts = 0;
  let report: ((timing: Timing) => void) | undefined;
  globalThis.next_timing = () => new Promise((resolve) => (report = resolve));

  const { connect } = GainNode.prototype;
  GainNode.prototype.connect = function (this: GainNode, target: AudioNode) {
    if (target instanceof AudioDestinationNode) {
      analyser = new AnalyserNode(this.context, { fftSize: 512 });
      Reflect.apply(connect, this, [analyser]);
    }
    return Reflect.apply(connect, this, [target]);
  } as typeof connect;
  const { start } = AudioBufferSourceNode.prototype;
  AudioBufferSourceNode.prototype.start = function (...args) {
    starts++;
    start.apply(this, args);
  };

  const request_frame = window.requestAnimationFrame;
  window.requestAnimationFrame = (callback) =>
    request_frame((time) => {
      starts = 0;
      const begin = performance.now();
      callback(time);
      if (!starts) return;
      const frame_time = performance.now() - begin;
      const samples = new Float32Array(512);
      do analyser?.getFloatTimeDomainData(samples);
      while (!samples.some(Boolean) && performance.now() - begin < 500);
      report?.({ starts, frame_time, latency: performance.now() - begin });
    });
}

const file = await tone_file(440, 0.2, 44100);
const files = Object.fromEntries(Array.from({ length: SOUNDS }, (_, index) => [`sound ${index}`, file]));
const plays = Array.from({ length: SOUNDS }, (_, index) => block('play_audio_2', { audio: index + 1 }));
const body = sound_project([on_key('a', block('play_audio_2', { audio: 1 })), on_key('b', ...plays)], files);

await build_all();
await using services = await start_test_services();
const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const page = await browser.newPage({ viewport: { width: 1440, height: 900 }, serviceWorkers: 'block' });
  await page.addInitScript(`globalThis.__name = (f) => f; localStorage.setItem('language', 'en')`);
  await page.addInitScript(install_stopwatch);
  await open_program(page, services.url, body);
  await page.getByRole('button', { name: 'Start', exact: true }).click();

  const measure = async (key: string, starts: number) => {
    const timings: Timing[] = [];
    while (timings.length < ROUNDS) {
      await page.waitForTimeout(500);
      const waiting = await page.evaluateHandle(() => ({ timing: next_timing() }));
      await page.keyboard.press(key);
      const timing = await waiting.evaluate(({ timing }) => timing);
      if (timing.starts !== starts) throw new Error(`${timing.starts} sounds were started instead of ${starts}.`);
      timings.push(timing);
    }
    return timings;
  };
  const [one, fifty] = [await measure('a', 1), await measure('b', SOUNDS)];
  tell('sounds', 'from the play block to the first sample', median(one.map(({ latency }) => latency)));
  tell('sounds', 'a frame that starts 50 sounds', median(fifty.map(({ frame_time }) => frame_time)));
} finally {
  await browser.close();
}
