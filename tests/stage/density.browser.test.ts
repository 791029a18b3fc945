import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { StageFacade } from '#stage/facade/stage_facade.ts';
import { open_page } from '../support/browser.ts';

declare global {
  interface Window {
    stage: StageFacade;
    /** All that a program can ask about the stage. */
    ask(): object;
  }
}

/** The stage on a display with two pixels for each of the page's, drawn by a card of this name. */
async function open_stage(card: string) {
  const opened = await open_page('dev/stage/', {
    viewport: { width: 1100, height: 960 },
    deviceScaleFactor: 2,
    prepare: async (page) => {
      await page.addInitScript(pretend_card, card);
    },
  });
  await opened.page.waitForFunction(() => document.title === 'Stage: ready');
  return opened;
}

function pretend_card(name: string) {
  const { prototype } = WebGL2RenderingContext;
  const { getParameter } = prototype;
  const UNMASKED_RENDERER = 37446;
  prototype.getParameter = function (what) {
    return what === UNMASKED_RENDERER ? name : getParameter.call(this, what);
  };
}

const view_pixels = (page: Page) =>
  page.locator('#theater-panel canvas').evaluate((view: HTMLCanvasElement) => view.width);

/** Waits until the actor has felt the press. */
async function press_actor(page: Page) {
  const { x, y } = await page.evaluate(() => {
    const { app, data, events } = window.stage.core;
    const [actor] = data.actors.values();
    if (!actor) throw new Error('There is no actor.');
    events.add_listener('actor:mousedown', () => document.body.setAttribute('data-pressed', ''));
    return app.stage_to_page_point(actor.get_graph_position());
  });
  await page.mouse.click(x, y);
  await page.locator('body[data-pressed]').waitFor();
}

test('the stage has the pixels of the display, as far as the card can draw them', async () => {
  await using opened = await open_stage('Radeon');
  const { page } = opened;
  const resize = (width: number, height: number) =>
    page.evaluate((size) => window.stage.view_resize(...size), [width, height] as const);
  await expect.poll(() => view_pixels(page)).toBe(1240);
  await resize(434, 630);
  await expect.poll(() => view_pixels(page)).toBe(868);
  await press_actor(page);
  await resize(217, 315); // smaller than it is drawn
  await expect.poll(() => view_pixels(page)).toBe(620);
  await resize(3100, 4500);
  await expect.poll(() => view_pixels(page)).toBe(1660);
  expect(opened.problems).toEqual([]);
});

test('without a card the stage has no more pixels than are seen, and a program can tell nothing of that', async () => {
  await using opened = await open_stage('SwiftShader');
  const { page } = opened;
  await page.evaluate(async () => {
    const { core } = window.stage;
    const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="41" height="40"><path fill="#f00" d="M0 0h20v40H0z"/></svg>`;
    await core.textures.load_texture('half', `data:image/svg+xml,${encodeURIComponent(drawing)}`);
    const add = (id: string, x: number, scale: number) => {
      core.actors.load_actor({ actor_id: id, parent_scene_id: core.scenes.get_current_scene() ?? '' });
      const actor = core.data.get_internal_actor(id);
      if (!actor) throw new Error('There is no actor.');
      actor.add_style({ style_id: 'half', texture_id: 'half', pivot: { x: 0, y: 0 } });
      actor.set_current_style('half');
      actor.set_scale(scale);
      actor.set_position(x, 300);
      return actor;
    };
    const [large, small] = [add('large', 0, 4), add('small', -50, 1)];
    core.components.get_actor_dialog_manager().load_actor_dialog('large', 'Am I the same?', 'saying');
    core.start_rendering();
    // The larger actor sets how finely their drawing is drawn.
    while (core.data.get_texture('half')?.source.resolution !== 4) await new Promise(requestAnimationFrame);

    let first_image: Uint8ClampedArray | undefined;
    const colors = ['ff0000', ...[...'0123456789abcdef'].map((digit) => digit.repeat(6))];
    window.ask = () => {
      const pen = large.get_brush();
      pen.clear();
      pen.color = '00ff00';
      pen.size = 10;
      large.set_position(0, 200);
      pen.set_pen_down();
      large.set_position(100, 200);
      pen.set_pen_up();
      large.set_position(-200, -200);
      pen.draw_image_stamp();
      large.set_position(0, 300);
      small.set_position(-50, 300);
      const image = core.extract_pixels(0, 0, 620, 900);
      first_image ??= image;
      return {
        size: [large.get_width(), large.get_height(), large.get_bounds_LTRB()],
        hits: [-81, -3, 3, 81].map((x) => large.hit_test(x, 300)),
        touches: [small, large].map((actor) => actor.check_bumped(actor === small ? 'large' : 'small').value),
        edges: [369, 370].map((y) => {
          large.set_position(0, y);
          return large.check_relation_with_edge('collision');
        }),
        // On the other actor, and behind the letters of its bubble, which nobody feels.
        colors: [-10, 40, 60, 80].map((x) => {
          small.set_position(x, x < 0 ? 300 : 425);
          return colors.filter((color) => small.check_bumped_color(color).value);
        }),
        pen: [...core.extract_pixels(350, 250, 1, 1)],
        // The renderer keeps letters in textures that depend on the view, which can round an edge by one.
        is_same_image: image.every((value, i) => Math.abs(value - (first_image?.[i] ?? 0)) <= 1),
      };
    };
  });
  const ask = () => page.evaluate(() => window.ask());
  const expected = await ask();
  expect(expected).toMatchObject({
    hits: [true, true, false, false],
    edges: [false, true],
    colors: [['ff0000'], [], [], []],
    pen: [0, 255, 0, 255],
    is_same_image: true,
  });
  // The display has two pixels for each of the page's.
  for (const [width, pixels] of [
    [310, 620],
    [150, 300],
    [900, 620],
    [62, 124],
  ] as const) {
    await page.evaluate((shown) => window.stage.view_resize(shown, (shown * 900) / 620), width);
    expect(await ask(), `at once at ${width}`).toEqual(expected);
    await expect.poll(() => view_pixels(page)).toBe(pixels);
    expect(await ask(), `at ${width}`).toEqual(expected);
  }
  expect(opened.problems).toEqual([]);
});

test('a drawing larger than any graphics card takes is shown, in its own size', async () => {
  await using opened = await open_stage('SwiftShader');
  const found = await opened.page.evaluate(async () => {
    const { core } = window.stage;
    const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="12000" height="9000"><path fill="#f00" d="M0 0h12000v9000H0z"/></svg>`;
    await core.textures.load_texture('huge', `data:image/svg+xml,${encodeURIComponent(drawing)}`);
    core.actors.load_actor({ actor_id: 'huge', parent_scene_id: core.scenes.get_current_scene() ?? '' });
    const actor = core.data.get_internal_actor('huge');
    actor?.add_style({ style_id: 'huge', texture_id: 'huge', pivot: { x: 0, y: 0 } });
    actor?.set_current_style('huge');
    actor?.set_scale(0.01);
    actor?.set_position(0, 300);
    core.render();
    return { width: actor?.get_width(), pixel: [...core.extract_pixels(310, 150, 1, 1)] };
  });
  expect(found).toEqual({ width: 120, pixel: [255, 0, 0, 255] });
});
