/** Records the clips of the painter's help in the built editor: all, or those named on the command line. */
import { chromium, type Page } from 'playwright-core';
import type { ToneNote } from '#features/midi/piece.ts';
import { COLUMN_WIDTH, getRowNoteNames, MidiPainterMode, ROW_HEIGHT } from '#features/midi_painter/grid/rows.ts';
import { EXAMPLES } from '#features/midi_painter/help/chapters.ts';
import { start_test_services } from '../../services/testing.ts';
import { midi_project, open_midi_panel, piano_roll, piece_of } from '../../tests/features/midi/midi_project.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { Film } from '../film/film.ts';
import { audio_clock, prepare_studio, recorded_sound } from './audio_clock.ts';
import { MIDI_FOLDER } from './folder.ts';

/** Parts of a window of 1172 × 600, and the painter in one of 1355 × 841. */
const GRID = { x: 50, y: 80, width: 480, height: 320 };
const PANEL = { x: 50, y: 120, width: 690, height: 460 };
const WHOLE = { x: 50, y: 20, width: 1255, height: 801 };

const cell = (name: string, column: number) => ({
  x: 89 + (column + 0.5) * COLUMN_WIDTH,
  y: 107 + (getRowNoteNames(MidiPainterMode.COMPLEX).indexOf(name) + 0.5) * ROW_HEIGHT,
});
const tune = (names: string, duration: number) =>
  names.split(' ').map((name, index): ToneNote => ({ name, time: 1 + index * duration, duration }));
const SHORT_TUNE = tune('E5 G5 A5 F5', 2);
const LONG_TUNE = tune('E5 G5 A5 G5 E5 D5 C5', 2);
const SCALE = ['C5', 'D5', 'E5', 'F5', 'G5', 'A5', 'B5', 'C6'];

const choice = (title: string) => `.choice:has-text("${title}")`;
const menu_item = (title: string) => `role=menuitem[name="${title}"]`;

async function slide_tempo(film: Film, by: number) {
  await film.press('#midi-bpm');
  const { x, y } = await film.middle_of('.midi-popup input');
  await film.drag({ x: x - 14, y }, { x: x + by, y });
}

const lessons: Record<string, [area: typeof GRID, notes: ToneNote[], act: (film: Film) => Promise<void>]> = {
  'help1-1': [
    GRID,
    [],
    async (film) => {
      await film.drag(cell('B5', 1));
      await film.drag(cell('G5', 1), cell('G5', 2));
      await film.drag(cell('E5', 1), cell('E5', 4));
      await film.drag(cell('C5', 1), cell('C5', 8));
    },
  ],
  'help1-2': [
    GRID,
    [],
    async (film) => {
      for (const [column, name] of SCALE.entries()) await film.drag(cell(name, column + 1));
    },
  ],
  'help1-3': [
    PANEL,
    LONG_TUNE,
    async (film) => {
      for (const title of ['Piano', 'Guitar']) {
        await film.press('#midi-instrument');
        await film.press(choice(title));
      }
    },
  ],
  'help1-4': [
    PANEL,
    LONG_TUNE,
    async (film) => {
      await film.press('.midi-play');
      await film.wait(2);
      await slide_tempo(film, 100);
      await film.press('.midi-play');
      await film.wait(1);
    },
  ],
  'help2-1': [
    GRID,
    SHORT_TUNE,
    async (film) => {
      await film.drag(cell('F5', 7));
      await film.drag(cell('C6', 0), cell('D5', 4));
      await film.drag(cell('G5', 3), undefined, 'right');
      await film.press(menu_item('Delete'));
    },
  ],
  'help2-2': [
    GRID,
    tune('A5 G5', 2),
    async (film) => {
      await film.drag(cell('G5', 3), cell('F5', 2));
      await film.drag(cell('F5', 3), cell('F5', 4));
      await film.drag(cell('C6', 0), cell('D5', 4));
      await film.drag(cell('A5', 1), undefined, 'right');
      await film.press(menu_item('Copy'));
      await film.drag(cell('B5', 5), undefined, 'right');
      await film.press(menu_item('Paste'));
      await film.drag(cell('G5', 7));
    },
  ],
  'help2-3': [
    PANEL,
    LONG_TUNE,
    async (film) => {
      await film.press('#midi-instrument');
      await film.press(choice('Dream'));
      await film.press('#midi-obb');
      await film.press(choice('Jazz'));
      await slide_tempo(film, 40);
    },
  ],
};

await build_all();
await using services = await start_test_services();
await using browser = await chromium.launch({ executablePath: find_chromium(), args: ['--disable-gpu-compositing'] });

async function open_painter(notes: ToneNote[], width: number, height: number) {
  const page = await browser.newPage({ viewport: { width, height }, serviceWorkers: 'block' });
  await page.addInitScript(
    `globalThis.__name = (f) => f; Object.assign(localStorage, { language: 'en', has_visited_midi_guide: true })`,
  );
  await prepare_studio(page);
  const body = midi_project([], { tune: piece_of(notes) });
  await page.route('**/program.tpx4', (route) => route.fulfill({ body, contentType: 'application/json' }));
  await page.goto(`${services.url}/?tpx_url=program.tpx4`);
  await open_midi_panel(page);
  await page.getByRole('button', { name: 'Edit: tune' }).click();
  await piano_roll(page);
  // The blurred editor is not in the clips, and would take most of a frame's time.
  await page.addStyleTag({ content: '.blur { visibility: hidden; filter: none !important; opacity: 0 }' });
  return page;
}

async function film_example(page: Page, index: number) {
  await page.locator('button.dancer').click();
  await page.getByRole('button', { name: 'Examples' }).click();
  await page.locator('.midi-docs section button').nth(index).click();
  await page.locator('.midi-docs').waitFor({ state: 'detached' });
  await page.locator('.midi-play').click();
  await page.mouse.move(0, 0);
  const playing = page.locator('.midi-play[aria-label=Stop]');
  await playing.waitFor();
  const film = new Film(page, WHOLE, audio_clock(page));
  while (await playing.isVisible()) await film.wait(0.2);
  return film;
}

const is_wanted = (name: string) => process.argv.length < 3 || process.argv.includes(name);
const file_of = (name: string) => `${MIDI_FOLDER}/docs/videos/${name}.mp4`;

for (const [name, [area, notes, act]] of Object.entries(lessons)) {
  if (!is_wanted(name)) continue;
  await using page = await open_painter(notes, 1172, 600);
  const film = new Film(page, area, audio_clock(page));
  await act(film);
  await film.wait(1);
  film.save(file_of(name), area.width);
}
for (const [index, example] of EXAMPLES.entries()) {
  if (!is_wanted(`demo_${example}`)) continue;
  await using page = await open_painter([], 1355, 841);
  const film = await film_example(page, index);
  film.save(file_of(`demo_${example}`), 800, await recorded_sound(page, film.seconds));
}
