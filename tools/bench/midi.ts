// The piano roll: a drag among 2,000 notes, how far its clocks part in three minutes, and the memory of all its audio.
import { readdirSync } from 'node:fs';
import { chromium } from 'playwright-core';
import { get_8n_time_by_bpm, NOTES } from '#features/midi/piece.ts';
import { start_test_services } from '../../services/testing.ts';
import { midi_project, open_midi_panel, piano_roll, piece_of } from '../../tests/features/midi/midi_project.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { MIDI_FOLDER } from '../midi/folder.ts';
import { open_program } from './open_program.ts';
import { median, tell } from './report.ts';

/** Its steps are no round numbers, and its backing track is stretched. */
const BPM = 110;
const RECORDED_STEP = 0.25;
const STEP = get_8n_time_by_bpm(BPM);
const COLUMNS = 667;

type Probe = {
  frame_times: number[];
  /** When the notes of each column start. */
  columns: number[];
  backing?: { time: number; offset: number; rate: number };
  line: { column: number; time: number }[];
};
declare global {
  var midi_probe: Probe;
}

/** Runs in the page. */
function install_probe() {
  const probe: Probe = { frame_times: [], columns: [], line: [] };
  globalThis.midi_probe = probe;
  let context: BaseAudioContext | undefined;
  const { start } = AudioBufferSourceNode.prototype;
  AudioBufferSourceNode.prototype.start = function (time = 0, offset = 0) {
    context = this.context;
    start.call(this, time, offset);
    if (!this.loop) return void (probe.columns.at(-1) === time || probe.columns.push(time));
    const rate = this.playbackRate;
    rate.setValueAtTime = (value, at) => {
      probe.backing = { time, offset, rate: value };
      return AudioParam.prototype.setValueAtTime.call(rate, value, at);
    };
  };
  let has_drawn = false;
  const { fillRect } = CanvasRenderingContext2D.prototype;
  CanvasRenderingContext2D.prototype.fillRect = function (x, y, width, height) {
    has_drawn ||= this.canvas.id === 'canvas';
    if (width === 2 && context) probe.line.push({ column: x / 40, time: context.currentTime });
    fillRect.call(this, x, y, width, height);
  };

  let [begin, input_time] = [0, 0];
  addEventListener('pointermove', () => (begin = performance.now()), true);
  addEventListener('pointermove', () => (input_time += performance.now() - begin));
  const request_frame = window.requestAnimationFrame;
  window.requestAnimationFrame = (callback) =>
    request_frame((time) => {
      const before = performance.now();
      has_drawn = false;
      callback(time);
      if (!has_drawn) return;
      probe.frame_times.push(performance.now() - before + input_time);
      input_time = 0;
    });
}

const notes = Array.from({ length: 3 * COLUMNS }, (_, index) => ({
  name: NOTES[4 + ((index * 5) % 16)] ?? '',
  time: Math.floor(index / 3),
  duration: 1,
}));
const body = midi_project([], { tune: piece_of(notes, { bpm: BPM, obb: 'funk' }) });

await build_all();
await using services = await start_test_services();
await using browser = await chromium.launch({ executablePath: find_chromium() });
const page = await browser.newPage({ viewport: { width: 1440, height: 900 }, serviceWorkers: 'block' });
await page.addInitScript(
  `globalThis.__name = (f) => f; Object.assign(localStorage, { language: 'en', has_visited_midi_guide: true })`,
);
await page.addInitScript(install_probe);
await open_program(page, services.url, body);
await open_midi_panel(page);
await page.getByRole('button', { name: 'Edit: tune' }).click();
const roll = await piano_roll(page);

await roll.drag([10, 10], [1000, 650]);
await roll.move(20, 17 * 34 + 17);
await page.mouse.down();
await page.evaluate(() => midi_probe.frame_times.splice(0));
await roll.move(300, 500, 120);
await page.keyboard.press('Escape');
await page.mouse.up();
tell('midi', 'a frame of dragging among 2,000 notes', median(await page.evaluate(() => midi_probe.frame_times)));

await page.getByRole('button', { name: 'Play', exact: true }).click();
await page.waitForFunction((count) => midi_probe.columns.length >= count, COLUMNS, { timeout: 300_000, polling: 200 });
const { columns, backing, line } = await page.evaluate(() => midi_probe);
if (!backing) throw new Error('No backing track was played.');
const [last, last_time] = [COLUMNS - 1, columns[COLUMNS - 1] ?? 0];
const backing_column = (backing.offset + (last_time - backing.time) * backing.rate) / RECORDED_STEP;
// The track is four bars long.
const backing_lead = ((((backing_column - last) % 32) + 48) % 32) - 16;
tell('midi', 'backing track from notes after 3 minutes', Math.abs(backing_lead) * STEP * 1000);
const line_leads = line.slice(-20).map(({ column, time }) => (column - last) * STEP - (time - last_time));
tell('midi', 'play line from notes after 3 minutes', Math.abs(median(line_leads)) * 1000);

const files = readdirSync(MIDI_FOLDER, { recursive: true, encoding: 'utf8' }).filter((file) =>
  /^(soundfont|obb).*mp3$/.test(file),
);
const bytes = await page.evaluate(async (paths) => {
  const context = new OfflineAudioContext(1, 1, 48000);
  let sum = 0;
  for (const path of paths) {
    const buffer = await context.decodeAudioData(await (await fetch(`offline/tavlon/midi/${path}`)).arrayBuffer());
    sum += 4 * buffer.length * buffer.numberOfChannels;
  }
  return sum;
}, files);
tell('midi', 'all instruments and tracks, decoded', bytes / 1e6);
