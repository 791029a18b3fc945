// How the painter keeps up with a child: a full canvas, a scribble without end, a large photo, many costumes.
import { chromium } from 'playwright-core';
import { start_test_services } from '../../services/testing.ts';
import {
  confirm,
  import_file,
  paint_new_sprite,
  paint_style,
  painter_button,
  ring_image,
  show_styles,
  type XY,
} from '../../tests/features/painter/painter_page.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { median, tell } from './report.ts';

type PenEvent = [type: string, place: XY];

await build_all();
await using services = await start_test_services();
const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
  await page.addInitScript(`globalThis.__name = (f) => f; localStorage.setItem('language', 'en')`);
  await page.goto(services.url);
  await page.locator('#tavlon-loader-wrap').waitFor({ state: 'detached' });
  const session = await page.context().newCDPSession(page);
  const heap = async () => {
    await session.send('HeapProfiler.collectGarbage');
    return (await session.send('Runtime.getHeapUsage')).usedSize / 1e6;
  };
  const system = await browser.newBrowserCDPSession();
  const processor_time = async () => {
    const { processInfo } = await system.send('SystemInfo.getProcessInfo');
    return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, 0);
  };
  /** The processor time of the whole browser: until the next frame it would mostly wait, and other programs disturb it. */
  const work_of = async (act: () => Promise<unknown>) => {
    const before = await processor_time();
    await act();
    return (await processor_time()) - before;
  };
  const press = (name: string) => painter_button(page, name).click();

  /** Sends the canvas pointer events, a hundred a frame. Gives the time in ms until the last of them are painted. */
  const send = (events: PenEvent[]) =>
    page.evaluate(async (all) => {
      const surface = document.getElementById('rootCanvas') as HTMLElement;
      const { left, top, width, height } = surface.getBoundingClientRect();
      const start = performance.now();
      for (let at = 0; at < all.length; at += 100) {
        for (const [type, [x, y]] of all.slice(at, at + 100)) {
          const place = { clientX: left + width / 2 + x, clientY: top + height / 2 + y };
          surface.dispatchEvent(new PointerEvent(type, { pointerId: 1, ...place }));
        }
        await new Promise(requestAnimationFrame);
      }
      return performance.now() - start;
    }, events);
  const stroke = (way: XY[]): PenEvent[] => [
    ['pointerdown', way[0] ?? [0, 0]],
    ...way.map((place): PenEvent => ['pointermove', place]),
    ['pointerup', [0, 0]],
  ];
  const press_pen = (place: XY) => send([['pointerdown', place]]);
  const move_pen = (way: XY[]) => send(way.map((place) => ['pointermove', place]));
  const lift_pen = () => send([['pointerup', [0, 0]]]);
  const undo = () =>
    painter_button(page, 'Undo').evaluate(async (button: HTMLElement) => {
      const start = performance.now();
      button.click();
      await new Promise(requestAnimationFrame);
      return performance.now() - start;
    });
  const wave = (seed: number) =>
    Array.from(
      { length: 20 },
      (_, at): XY => [((seed * 137) % 800) - 450 + at * 5, ((seed * 59) % 640) - 320 + 20 * Math.sin(at / 3 + seed)],
    );
  const scribble = Array.from(
    { length: 2000 },
    (_, at): XY => [400 * Math.sin(at * 0.031) + 30 * Math.sin(at * 0.2), 300 * Math.sin(at * 0.0437 + 1)],
  );

  await paint_new_sprite(page);
  await press('Pen');
  const heap_before = await heap();
  const strokes = Array.from({ length: 500 }, (_, seed) => stroke(wave(seed)));
  await send(strokes.flat());
  const steps: number[] = [];
  for (let seed = 0; seed < 5; seed++) {
    await press_pen([0, 0]);
    steps.push((await move_pen(wave(seed))) / 20);
    await lift_pen();
  }
  tell('painter', 'brush step beside 500 strokes', median(steps));
  tell('painter', '500 strokes and their undo history', (await heap()) - heap_before);
  tell('painter', 'undo beside 500 strokes', median([await undo(), await undo(), await undo()]));

  for (const [tool, width] of [
    ['Pen', 200],
    ['Eraser', 200],
    ['Eraser', 40],
  ] as const) {
    await press(tool);
    await page.locator('.painter').getByRole('textbox', { name: 'Size' }).fill(String(width));
    const work = { begin: 0, end: 0 };
    const lifts: number[] = [];
    const undos: number[] = [];
    for (let stroke = 0; stroke < 5; stroke++) {
      await press_pen([0, 252]);
      work.begin += await work_of(() => move_pen(scribble.slice(0, 500)));
      await move_pen(scribble.slice(500, -500));
      work.end += await work_of(() => move_pen(scribble.slice(-500)));
      lifts.push(await lift_pen());
      undos.push(await undo());
    }
    const pen = `${tool} ${width}`;
    tell('painter', 'last 500 of 2,000 steps against the first', work.end / work.begin, pen);
    tell('painter', 'lifting the pen', median(lifts), pen);
    // The eraser cuts the strokes in the background, and undo does not wait for that.
    console.log(`      and undo straight afterwards: ${median(undos).toFixed(0)} ms`);
  }

  await press('Style Frame');
  await press('Add a frame');
  await import_file(page, 'image/png', await ring_image(page, 2048));
  await press('Matting');
  const undo_wand = painter_button(page, 'Undo').and(page.locator(':enabled'));
  await undo_wand.waitFor({ state: 'detached' });
  tell('painter', 'wand click on 2048 × 2048', await press_pen([-250, -250]));
  await undo_wand.waitFor();
  await lift_pen();

  await press('Style Frame 1');
  await painter_button(page, 'Delete').first().click();
  await page.getByRole('dialog', { name: 'Delete “Style Frame 1”?' }).getByRole('button', { name: 'Delete' }).click();
  // Its buttons show below the pointer.
  await painter_button(page, 'Style Frame 1').hover();
  for (let frames = 1; frames < 50; frames++) await painter_button(page, 'Copy').first().dispatchEvent('click');
  await painter_button(page, 'Style Frame 50').waitFor();
  await confirm(page);
  await show_styles(page, '.entity:has-text("New")');
  const start = performance.now();
  await paint_style(page);
  tell('painter', 'opening an actor with 50 styles', performance.now() - start);
} finally {
  await browser.close();
}
