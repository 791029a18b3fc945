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
  const press = (name: string) => painter_button(page, name).click();

  /** Draws each way as one stroke. Gives the last one's times in ms, repaint included: per step for each hundred steps, and to lift. */
  const draw = (ways: XY[][]) =>
    page.evaluate(async (strokes) => {
      const surface = document.getElementById('rootCanvas') as HTMLElement;
      const { left, top, width, height } = surface.getBoundingClientRect();
      const send = (type: string, points: XY[]) => {
        for (const [x, y] of points) {
          const place = { clientX: left + width / 2 + x, clientY: top + height / 2 + y };
          surface.dispatchEvent(new PointerEvent(type, { pointerId: 1, ...place }));
        }
      };
      let times = { down: 0, steps: [0], lift: 0 };
      for (const way of strokes) {
        const hundreds = Array.from({ length: Math.ceil(way.length / 100) }, (_, at) =>
          way.slice(at * 100, at * 100 + 100),
        );
        const time = async (type: string, points: XY[]) => {
          const start = performance.now();
          send(type, points);
          if (way === strokes.at(-1)) await new Promise(requestAnimationFrame);
          return performance.now() - start;
        };
        const down = await time('pointerdown', way.slice(0, 1));
        const steps: number[] = [];
        for (const points of hundreds) steps.push((await time('pointermove', points)) / points.length);
        times = { down, steps, lift: await time('pointerup', way.slice(-1)) };
      }
      return times;
    }, ways);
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
  const { steps } = await draw(Array.from({ length: 500 }, (_, seed) => wave(seed)));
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
    const { steps: hundreds, lift } = await draw([scribble]);
    const pen = `${tool} ${width}`;
    tell('painter', 'step 2000 against step 100', median(hundreds.slice(-3)) / median(hundreds.slice(0, 3)), pen);
    tell('painter', 'lifting the pen', lift, pen);
    // The eraser cuts the strokes in the background, and undo does not wait for that.
    console.log(`      and undo straight afterwards: ${(await undo()).toFixed(0)} ms`);
  }

  await press('Style Frame');
  await press('Add a frame');
  await import_file(page, 'image/png', await ring_image(page, 2048));
  await press('Matting');
  tell('painter', 'wand click on 2048 × 2048', (await draw([[[-330, -330]]])).down);

  await press('Style Frame 1');
  await painter_button(page, 'Delete').first().click();
  await page.getByRole('dialog', { name: 'Delete “Style Frame 1”?' }).getByRole('button', { name: 'Delete' }).click();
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
