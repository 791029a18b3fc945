// What stays behind when both painters, the lab, the library and a project are opened and closed again and again.
import { setTimeout as wait } from 'node:timers/promises';
import { chromium, type Page } from 'playwright-core';
import { start_test_services } from '../../services/testing.ts';
import { confirm, drag, paint_new_sprite, painter_button } from '../../tests/features/painter/painter_page.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { heap_size } from '../heap_size.ts';
import { tell } from './report.ts';

const ROUNDS = 20;
/** Workers end by themselves when they have been idle for a moment (ms). */
const IDLE_TIME = 5000;

declare const opened: { sockets: Set<WebSocket>; tracks: Set<MediaStreamTrack> };

/** Runs in the page before its scripts. */
function watch_sockets_and_tracks() {
  const [sockets, tracks] = [new Set<WebSocket>(), new Set<MediaStreamTrack>()];
  Object.assign(window, { opened: { sockets, tracks } });
  window.WebSocket = class extends WebSocket {
    constructor(url: string | URL, protocols?: string | string[]) {
      super(url, protocols);
      sockets.add(this);
      this.addEventListener('close', () => sockets.delete(this));
    }
  };
  const open_device = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
  navigator.mediaDevices.getUserMedia = async (constraints) => {
    const stream = await open_device(constraints);
    for (const track of stream.getTracks()) tracks.add(track);
    return stream;
  };
}

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const choose = (page: Page, name: string) => page.getByRole('menuitem', { name }).click();
const open_category = (page: Page, name: string) => page.getByRole('treeitem', { name }).click();

async function use_library(page: Page) {
  const library = page.getByRole('dialog');
  for (const name of ['Add sprites', 'Material']) await press(page, name);
  // A sprite of the project may have the same name.
  for (const name of ['Robot', 'Confirm(1)']) await library.getByRole('button', { name, exact: true }).click();
  await page.locator('.entity', { hasText: 'Robot' }).waitFor();
}

async function use_painter(page: Page) {
  await paint_new_sprite(page);
  await painter_button(page, 'Pen').click();
  await drag(page, [-100, 0], [100, 50]);
  await confirm(page);
}

async function use_lab(page: Page) {
  await press(page, 'Blocks Lab');
  for (const name of [/^Physics/, /^Cloud Variable/, /^MIDI/]) await page.getByRole('checkbox', { name }).click();
  await press(page, 'Confirm (3)');
  await page.getByRole('treeitem', { name: 'Physics' }).waitFor();
}

async function use_midi_painter(page: Page) {
  await open_category(page, 'MIDI');
  await press(page, 'MIDI Music');
  await choose(page, 'Create');
  await page.locator('#canvas').click({ position: { x: 100, y: 323 } });
  await press(page, 'Play');
  await press(page, 'Add');
  await page.locator('#canvas').waitFor({ state: 'detached' });
}

/** Leaves in the middle of a recording, with the microphone open. */
async function use_recorder(page: Page) {
  const dialog = page.getByRole('dialog', { name: 'Recorder' });
  await open_category(page, 'Sound');
  await page.locator('.add-sound').click();
  await choose(page, 'Record');
  await dialog.getByRole('button', { name: 'Start', exact: true }).click();
  await page.waitForFunction(() => [...opened.tracks].some(({ readyState }) => readyState === 'live'));
  // Until it records, there is nothing to discard.
  await dialog.getByRole('button', { name: 'Stop', exact: true }).waitFor();
  await dialog.getByRole('button', { name: 'Close' }).click();
  await press(page, 'Discard');
  await dialog.waitFor({ state: 'detached' });
}

/** A new cloud variable saves the work, and a run then opens its socket. */
async function run_with_cloud_variable(page: Page) {
  await open_category(page, 'Cloud Variable');
  await page.locator('.cloud-panel:visible header').getByText('Cloud Variable').click();
  await page.getByPlaceholder('Enter the name of cloud variable').fill('score');
  await press(page, 'Ok');
  await page.locator('.cloud-panel').getByText('score').waitFor({ state: 'attached' });
  await press(page, 'Start');
  await page.waitForFunction(() => opened.sockets.size > 0);
  await press(page, 'Stop');
}

async function open_new_project(page: Page) {
  await page.locator('#tv4-save-btn[aria-busy=false]').waitFor();
  await press(page, 'File');
  await choose(page, 'New Project');
  await press(page, 'New Blank Project');
  await page.locator('.entity', { hasText: 'Robot' }).waitFor({ state: 'detached' });
}

const ROUND = [
  use_library,
  use_painter,
  use_lab,
  use_midi_painter,
  use_recorder,
  run_with_cloud_variable,
  open_new_project,
];

async function measure(page: Page) {
  await wait(IDLE_TIME);
  const open = await page.evaluate(() => ({
    sockets: opened.sockets.size,
    tracks: [...opened.tracks].filter(({ readyState }) => readyState === 'live').length,
  }));
  return { ...open, workers: page.workers().length, heap: await heap_size(page) };
}

await build_all();
await using services = await start_test_services();
const args = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'];
const browser = await chromium.launch({ executablePath: find_chromium(), args });
try {
  const page = await browser.newPage({ viewport: { width: 1440, height: 900 }, serviceWorkers: 'block' });
  await page.context().addCookies([services.add_user().cookie]);
  await page.addInitScript(`globalThis.__name = (f) => f`);
  await page.addInitScript(() => Object.assign(localStorage, { language: 'en', has_visited_midi_guide: true }));
  await page.addInitScript(watch_sockets_and_tracks);
  await page.goto(services.url);
  await page.getByRole('button', { name: 'Child 1' }).waitFor();

  const at_start = await measure(page);
  for (let round = 0; round < ROUNDS; round++) for (const step of ROUND) await step(page);
  const at_end = await measure(page);
  tell('leaks', 'heap growth', at_end.heap - at_start.heap, `${ROUNDS} rounds`);
  for (const kind of ['workers', 'sockets', 'tracks'] as const) {
    tell('leaks', `${kind} left behind`, at_end[kind] - at_start[kind]);
  }
} finally {
  await browser.close();
}
