import type { Text } from 'pixi.js';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { project_doc_ops as ProjectDocOps } from '#document/edit/project_doc_ops.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import type { StageEffects } from '#stage/effects/stage_effects.ts';
import type { StageFacade } from '#stage/facade/stage_facade.ts';
import { at_rest, begin_presses, open_page } from '../support/browser.ts';

declare global {
  interface Window {
    stage: StageFacade;
    project_doc_ops: typeof ProjectDocOps;
    open_document: () => ProjectDocument;
  }
}

/** The page of the stage with a new project, at one page pixel for each stage unit. */
async function open_stage() {
  const opened = await open_page('dev/stage/', { viewport: { width: 1100, height: 960 } });
  await opened.page.waitForFunction(() => document.title === 'Stage: ready');
  const view = await opened.page.locator('#theater-panel canvas').boundingBox();
  if (!view) throw new Error('The stage does not show.');
  /** From stage coordinates to the page's. */
  const at = (x: number, y: number) => [view.x + 310 + x, view.y + 450 - y] as const;
  return { ...opened, view, at, [Symbol.asyncDispose]: () => opened[Symbol.asyncDispose]() };
}

const read_actor = (page: Page) =>
  page.evaluate(() => {
    const [record] = Object.values(window.open_document().theatre.actors);
    const actor = record && window.stage.get_actor_by_id(record.id);
    if (!record || !actor) throw new Error('There is no actor.');
    const { x, y } = record;
    return { x, y, shown: actor.get_position(), alpha: actor.get_alpha() };
  });

test('the coordinate bar counts from the middle of the stage, and is never where the pointer goes', async () => {
  await using opened = await open_stage();
  const { page, view } = opened;
  const bar = page.locator('.stage-coordinates');
  await page.mouse.move(view.x, view.y);
  await expect.poll(() => bar.innerText()).toBe('X: -310\nY: 450');
  await page.mouse.move(view.x + view.width / 2, view.y + view.height / 2);
  await expect.poll(() => bar.innerText()).toBe('X: 0\nY: 0');
  for (const [side, x] of [1, view.width - 1].entries()) {
    await page.mouse.move(view.x + x, view.y + view.height - 12);
    const is_at_left = async () => ((await bar.boundingBox())?.x ?? 0) < view.x + view.width / 2;
    await expect.poll(is_at_left).toBe(side === 1);
  }
});

test('a drag changes the project once, at its end, and the arrow keys go on from there', async () => {
  await using opened = await open_stage();
  const { page, at } = opened;
  const start = await read_actor(page);
  const [x, y] = at(start.x, start.y);
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + 60, y);
  await expect.poll(() => read_actor(page)).toMatchObject({ x: start.x, alpha: 0.5, shown: { x: start.x + 60 } });
  await page.mouse.move(x + 100, y);
  await page.mouse.up();
  await expect.poll(() => read_actor(page)).toMatchObject({ alpha: 1, y: start.y });
  const end = await read_actor(page);
  expect(end.x).toBeCloseTo(start.x + 100);

  for (const key of ['ArrowUp', 'ArrowUp', 'ArrowUp', 'ArrowLeft']) await page.keyboard.press(key);
  const moved = { x: end.x - 1, y: end.y + 3 };
  await expect.poll(() => read_actor(page)).toMatchObject({ ...moved, shown: moved });

  await page.mouse.down();
  await page.mouse.move(x + 50, y);
  await expect.poll(() => read_actor(page)).toMatchObject({ alpha: 0.5 });
  const moves = await page.context().newCDPSession(page);
  // The button was let go in another window, which alone has heard of it.
  await moves.send('Input.dispatchMouseEvent', { type: 'mouseMoved', x: x + 80, y, buttons: 0 });
  await expect.poll(() => read_actor(page)).toMatchObject({ alpha: 1 });
  expect((await read_actor(page)).x).toBeCloseTo(moved.x - 50);
  expect(opened.problems).toEqual([]);
});

test('a click on what covers an actor does not look for it; a drag that ends there lets go of it', async () => {
  await using opened = await open_stage();
  const { page, at } = opened;
  const start = await read_actor(page);
  const [x, y] = at(start.x, start.y);
  const cover_from = (left: number) =>
    page.evaluate((place) => {
      const cover = document.querySelector('#cover') ?? document.body.appendChild(document.createElement('div'));
      cover.id = 'cover';
      cover.setAttribute('style', `position: fixed; inset: 0 0 0 ${place}px; z-index: 99999`);
    }, left);
  await page.evaluate(() => {
    const [actor] = window.stage.core.data.actors.values();
    if (!actor) throw new Error('There is no actor.');
    const is_hit = () => document.body.toggleAttribute('data-searched', true);
    actor.sprite.hitArea = { contains: is_hit };
  });
  await cover_from(0);
  await page.mouse.click(x + 20, y);
  expect(await page.locator('body[data-searched]').count()).toBe(0);

  await cover_from(x + 60);
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + 100, y);
  await expect.poll(() => read_actor(page)).toMatchObject({ alpha: 0.5 });
  await page.mouse.up();
  await expect.poll(() => read_actor(page)).toMatchObject({ alpha: 1 });
});

test('a bubble without a text is none, and none of its lines begins with a full stop', async () => {
  await using opened = await open_stage();
  const bubbles = await opened.page.evaluate(() => {
    const { core } = window.stage;
    const [actor] = core.data.actors.values();
    return ['', '飞蛾爱月亮飞蛾爱月亮飞', '飞蛾爱月亮飞蛾爱月亮飞蛾。'].map((text) => {
      core.components.get_actor_dialog_manager().load_actor_dialog(actor?.id ?? '', text, 'saying');
      const bubble = actor?.wrapper.children.at(-1);
      return { is_shown: bubble?.visible, text_width: bubble?.children.at(-1)?.width };
    });
  });
  expect(bubbles.map(({ is_shown }) => is_shown)).toEqual([false, true, true]);
  expect(bubbles[2]?.text_width).toBe(bubbles[1]?.text_width);
});

test('a question stands above the input or the choices for its answer, however low its actor is', async () => {
  await using opened = await open_stage();
  const { page } = opened;
  /** Between the question and the lower edge, in pixels of the page. */
  const ask = (kind: 'saying' | 'question' | 'choices') =>
    page.evaluate((kind) => {
      const { app, components, data } = window.stage.core;
      const [actor] = data.actors.values();
      actor?.set_position(0, -app.height / 2);
      if (kind === 'choices') components.get_selection_dialog().show(['a', 'b', 'c'], '', () => {});
      const on_unseen = kind === 'saying' ? undefined : () => {};
      components.get_actor_dialog_manager().load_actor_dialog(actor?.id ?? '', 'Who?', 'saying', on_unseen);
    }, kind);
  const room_below = () =>
    page.evaluate(() => {
      const { app, data } = window.stage.core;
      const { maxY = 0 } = [...data.actors.values()][0]?.wrapper.children.at(-1)?.getBounds() ?? {};
      return (app.height - maxY) / app.get_theatre_panel_scale();
    });
  await ask('saying');
  expect(await room_below()).toBeLessThan(80);
  await ask('question');
  expect(await room_below()).toBeGreaterThan(80);
  await page.evaluate(() => window.stage.view_resize(310, 450));
  await expect.poll(room_below).toBeGreaterThan(80);
  await page.evaluate(() => window.stage.view_resize(620, 900));
  await ask('choices');
  expect(await room_below()).toBeGreaterThan(240);
});

test('what is said and what can be chosen is as large on a wide stage, and only a long choice is smaller', async () => {
  await using opened = await open_stage();
  const long = 'up the hill and down again on its other side';
  const [upright, wide] = await opened.page.evaluate((long) => {
    const { core } = window.stage;
    const { app, components, data } = core;
    const [actor] = data.actors.values();
    return [620, 1280].map((width) => {
      core.resize(width, 720);
      components.get_actor_dialog_manager().load_actor_dialog(actor?.id ?? '', 'Who?', 'saying');
      components.get_selection_dialog().show(['me', long], '', () => {});
      const slots = app.root.getChildByLabel('selection_dialog')?.children.slice(2, 4) ?? [];
      return [actor?.wrapper.children.at(-1), ...slots].map((part) => {
        const text = part?.children.at(-1) as Text;
        return [text.text, Math.round((100 * text.getBounds().height) / width)];
      });
    });
  }, long);
  expect(wide?.slice(0, 2)).toEqual(upright?.slice(0, 2));
  expect(wide?.[2]?.[0]).toBe(long);
});

test('an actor at the top of a wide stage is not hidden by what it says', async () => {
  await using opened = await open_stage();
  const hidden_widths = await opened.page.evaluate(() => {
    const { core } = window.stage;
    const [actor] = core.data.actors.values();
    if (!actor) throw new Error('There is no actor.');
    core.resize(1280, 720);
    core.components.get_actor_dialog_manager().load_actor_dialog(actor.id, 'Up here!', 'saying');
    return [-640, 0, 640].map((x) => {
      actor.set_position(x, 300);
      const { minX = 0, maxX = 0 } = actor.wrapper.children.at(-1)?.getBounds() ?? {};
      const { min_x, max_x } = actor.get_bounds();
      return Math.min(maxX - 640, max_x) - Math.max(minX - 640, min_x);
    });
  });
  expect(Math.max(...hidden_widths)).toBeLessThan(5);
});

test('an actor that begins to speak in the hand is let go of outside, too', async () => {
  await using opened = await open_stage();
  const { page, at, view } = opened;
  const start = await read_actor(page);
  const [x, y] = at(start.x, start.y);
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + 60, y);
  await expect.poll(() => read_actor(page)).toMatchObject({ alpha: 0.5 });
  await page.evaluate(() => {
    const { components, data } = window.stage.core;
    for (const id of data.actors.keys())
      components.get_actor_dialog_manager().load_actor_dialog(id, 'Put me down!', 'saying');
  });
  await page.mouse.move(view.x + view.width + 40, y);
  await page.mouse.up();
  await expect.poll(() => read_actor(page)).toMatchObject({ alpha: 1 });
});

test('an actor hears its drop also under another one, which hears nothing', async () => {
  await using opened = await open_stage();
  const { page, at } = opened;
  const start = await read_actor(page);
  const [x, y] = at(start.x, start.y);
  await page.evaluate(({ x, y }) => {
    const { data, events } = window.stage.core;
    const [actor] = data.actors.values();
    actor?.clone('in front').set_position(x + 200, y);
    events.add_listener('actor:mouseup', ({ target_id }) => {
      document.body.append(target_id === actor?.id ? 'The dragged one is dropped.' : 'Another one is dropped.');
    });
  }, start);
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + 200, y);
  await page.mouse.up();
  await page.getByText('The dragged one is dropped.').waitFor({ state: 'attached' });
  expect(await page.getByText('Another one is dropped.').count()).toBe(0);
});

test('transparent ink gets no darker where an actor rests', async () => {
  await using opened = await open_stage();
  const is_same = await opened.page.evaluate(() => {
    const { core } = window.stage;
    const [actor] = core.data.actors.values();
    if (!actor) throw new Error('There is no actor.');
    const pen = actor.get_brush();
    Object.assign(pen, { alpha: 0.5, size: 21 });
    actor.set_visible(false);
    const rest = (frames: number) => {
      for (let i = 0; i < frames; i++) actor.set_position(100, 300);
      return core.extract_pixels(380, 120, 60, 60).join();
    };
    actor.set_position(0, 300);
    pen.set_pen_down();
    const arrived = rest(1);
    return rest(50) === arrived;
  });
  expect(is_same).toBe(true);
});

test('a small actor is moved by each of its corners, also while it has its frame, and a click there opens nothing', async () => {
  await using opened = await open_stage();
  const { page, at } = opened;
  const shape = () =>
    page.evaluate(() => {
      const [record] = Object.values(window.open_document().theatre.actors);
      return record && { x: record.x, y: record.y, scale: record.scale, rotation: record.rotation };
    });
  await page.evaluate(async () => {
    const { stage, project_doc_ops, open_document } = window;
    const [record] = Object.values(open_document().theatre.actors);
    if (!record) throw new Error('There is no actor.');
    const canvas = Object.assign(document.createElement('canvas'), { width: 40, height: 40 });
    canvas.getContext('2d')?.fillRect(0, 0, 40, 40);
    const [style_id, rotate_center] = [record.current_style_id, { x: 0, y: 0 }];
    await stage.edit_style({ style_id, style_url: canvas.toDataURL(), rotate_center }, record.id);
    project_doc_ops.actor.set_actor_props(record.id, { x: 0, y: 0, scale: 100 });
  });
  let x = 0;
  for (const [dx, dy] of [
    [14, 14],
    [14, -14],
    [-14, 14],
    [-14, -14],
  ] as const) {
    // The actor and its frame take presses where they were drawn last.
    await at_rest(page);
    await page.mouse.click(...at(x + dx, dy));
    await at_rest(page);
    await page.mouse.move(...at(x + dx, dy));
    await page.mouse.down();
    await page.mouse.move(...at(x + dx + 10, dy), { steps: 4 });
    await page.mouse.up();
    x += 10;
    await expect.poll(shape).toEqual({ x, y: 0, scale: 100, rotation: 0 });
  }
  expect(await page.locator('.context-menu-frame').count()).toBe(0);
});

test('a click is one however late a busy page hears of its end', async () => {
  await using opened = await open_stage();
  const { page, at } = opened;
  await page.evaluate(() => {
    const { events } = window.stage.core;
    events.add_listener('stage:click', () => document.body.setAttribute('data-clicked', ''));
    events.add_listener('stage:mousedown', () => {
      const start = performance.now();
      while (performance.now() - start < 1200);
    });
  });
  await page.mouse.move(...at(-250, 300));
  await Promise.all([page.mouse.down(), page.mouse.up()]);
  await page.locator('body[data-clicked]').waitFor();
});

test('a click on an actor that moves on meanwhile is one; no click is a press from which the hand has slid off', async () => {
  await using opened = await open_stage();
  const { page, at } = opened;
  const start = await read_actor(page);
  await page.evaluate(() => {
    const { data, events } = window.stage.core;
    const [actor] = data.actors.values();
    // As in a running program.
    events.add_listener('actor:selected', () => actor?.set_draggable(false));
    for (const name of ['click', 'mouseup', 'mouseupoutside'] as const) {
      events.add_listener(`actor:${name}`, () => document.body.append(`<${name}>`));
    }
  });
  const heard = () => page.evaluate(() => document.body.textContent?.match(/<\w+>/g)?.join(' '));
  const move_actor = (x: number, y: number) =>
    page.evaluate(
      ([x, y]) => {
        for (const actor of window.stage.core.data.actors.values()) actor.set_position(x, y);
        window.stage.core.app.draw();
      },
      [x, y] as const,
    );
  const press = async () => {
    await move_actor(start.x, start.y);
    await page.mouse.move(...at(start.x, start.y));
    await page.mouse.down();
  };
  await press();
  await page.mouse.move(...at(start.x + 250, start.y));
  await page.mouse.up();
  await expect.poll(heard).toBe('<mouseupoutside>');
  await press();
  await move_actor(start.x, start.y + 250);
  await page.mouse.move(...at(start.x + 250, start.y));
  await page.mouse.up();
  await expect.poll(heard).toBe('<mouseupoutside> <mouseupoutside>');
  await press();
  await move_actor(start.x + 250, start.y);
  await page.mouse.up();
  await expect.poll(heard).toBe('<mouseupoutside> <mouseupoutside> <click> <mouseup>');
});

test('a press on a monitor or the timer is for the actor below while a program runs, and moves them after it', async () => {
  await using opened = await open_stage();
  const { page, at } = opened;
  const { x, y } = await read_actor(page);
  await page.evaluate(
    async ([x, y]) => {
      const { stage, project_doc_ops } = window;
      const record = { id: 'score', name: 'score', type: 'any', is_global: true, visible: true, theme: 'common' };
      const place = { position: { x, y: y + 30 }, offset: { x: 0, y: 0 }, scale: 1 };
      project_doc_ops.variable.add_variable({ ...record, ...place, value: 0 });
      while (!stage.get_variable('score')) await new Promise(requestAnimationFrame);
      project_doc_ops.timer.add_timer({ x, y: y - 10 }, 1);
      stage.set_timer_visibility(true);
      stage.core.events.add_listener('actor:mousedown', () => document.body.append('<press>'));
      stage.run();
      stage.set_timer_fixed();
    },
    [x, y] as const,
  );
  const on_widgets = [at(x + 10, y + 20), at(x + 10, y - 20)];
  for (const place of on_widgets) await page.mouse.click(...place);
  const presses = () => page.evaluate(() => document.body.textContent?.match(/<press>/g)?.length);
  await expect.poll(presses).toBe(2);

  await page.evaluate(() => {
    window.stage.load_stage_from_state();
    window.stage.core.app.draw();
  });
  for (const [left, top] of on_widgets) {
    await page.mouse.move(left, top);
    await page.mouse.down();
    await page.mouse.move(left + 100, top);
    await page.mouse.up();
  }
  const lefts = await page.evaluate(() => {
    const { stage } = window;
    const timer = stage.core.components.get_draggable_container().get_timer();
    return [stage.get_variable('score'), timer].map((widget) => widget?.get_shown_place().x ?? 0);
  });
  expect(lefts.map((left) => Math.round(left - x))).toEqual([100, 100]);
});

test('a question that comes up with a click is answered by the next one, and not by the second of a double click', async () => {
  await using opened = await open_stage();
  const { page, at } = opened;
  const press = await begin_presses(page);
  const place = at(0, -400);
  const answer = () => page.evaluate(() => document.body.getAttribute('data-answer'));
  await press(...place, 0);
  await page.evaluate(() => {
    const { core } = window.stage;
    core.start_rendering();
    const answer = (index: number) => document.body.setAttribute('data-answer', String(index));
    core.components.get_selection_dialog().show(['red', 'green', 'blue'], '', answer);
  });
  // It rises.
  const top = () => page.evaluate(() => window.stage.core.app.root.getChildByLabel('selection_dialog')?.y);
  await expect.poll(top).toBeCloseTo(200, 0);
  await press(...place, 300);
  expect(await answer()).toBeNull();
  await press(...place, 700);
  await expect.poll(answer).toBe('2');
});

test('a change from elsewhere takes a dragged actor out of the hand, opaque and with its buttons', async () => {
  await using opened = await open_stage();
  const { page, at } = opened;
  const start = await read_actor(page);
  const [x, y] = at(start.x, start.y);
  const has_buttons = () =>
    page.evaluate(() => window.stage.core.app.root.getChildByLabel('menu_btn', true)?.parent?.visible);
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + 60, y);
  await expect.poll(async () => [(await read_actor(page)).alpha, await has_buttons()]).toEqual([0.5, false]);
  await page.evaluate(() => {
    const [id = ''] = Object.keys(window.open_document().theatre.actors);
    window.project_doc_ops.actor.set_actor_props(id, { x: 30 });
  });
  await expect.poll(() => read_actor(page)).toMatchObject({ alpha: 1, shown: { x: 30 } });
  expect(await has_buttons()).toBe(true);

  await page.mouse.up();
  await page.mouse.move(...at(30, start.y));
  await page.mouse.down();
  await page.mouse.move(...at(90, start.y));
  await expect.poll(() => read_actor(page)).toMatchObject({ alpha: 0.5, shown: { x: 90 } });
  await page.evaluate(() => {
    const [id = ''] = Object.keys(window.open_document().theatre.actors);
    window.project_doc_ops.actor.set_actor_props(id, { lock: true });
  });
  await expect.poll(() => read_actor(page)).toMatchObject({ alpha: 1, x: 30, shown: { x: 30 } });
  expect(await has_buttons()).toBe(false);
  await page.mouse.up();
  await page.mouse.down();
  await page.mouse.move(...at(30, start.y));
  expect(await read_actor(page)).toMatchObject({ x: 30, shown: { x: 30 } });
});

test('whoever scales an actor goes on when another one is removed', async () => {
  await using opened = await open_stage();
  const { page, at, view } = opened;
  const { x, y } = await read_actor(page);
  await page.mouse.click(...at(x, y));
  const find_handle = () =>
    page.evaluate(() => {
      const handle = window.stage.core.app.root.getChildByLabel('scale_btn_', true);
      return handle?.parent?.visible ? handle.getGlobalPosition() : undefined;
    });
  await expect.poll(find_handle).toBeDefined();
  const handle = await find_handle();
  if (!handle) throw new Error('The actor cannot be scaled.');
  await page.mouse.move(view.x + handle.x, view.y + handle.y);
  await page.mouse.down();
  await page.evaluate(() => {
    const { core } = window.stage;
    core.actors.load_actor({ actor_id: 'other', parent_scene_id: core.scenes.get_current_scene() ?? '' });
    window.stage.remove_actor('other');
  });
  await page.mouse.move(view.x + handle.x + 40, view.y + handle.y + 40);
  await page.mouse.up();
  const read_scale = () => page.evaluate(() => Object.values(window.open_document().theatre.actors)[0]?.scale);
  await expect.poll(read_scale).toBeGreaterThan(105);
});

test('an actor has its outline only under the pointer, also after a drag over which a dialog came up', async () => {
  await using opened = await open_stage();
  const { page, at } = opened;
  const { x, y } = await read_actor(page);
  const is_outlined = () =>
    page.evaluate(() => window.stage.core.components.get_border_box().get_target_actor() !== undefined);
  await page.mouse.move(...at(x, y));
  await expect.poll(is_outlined).toBe(true);
  await page.mouse.down();
  await page.evaluate(() => {
    const cover = document.createElement('div');
    cover.style.cssText = 'position: fixed; inset: 0; z-index: 9999';
    document.body.append(cover);
  });
  await page.mouse.move(...at(x + 20, y), { steps: 5 });
  await page.mouse.up();
  await page.mouse.move(...at(x + 22, y));
  await expect.poll(is_outlined).toBe(false);
});

test('a drawing from a stranger shows, but runs no script and loads nothing', async () => {
  await using opened = await open_stage();
  const { page, services } = opened;
  const color = await page.evaluate(async (address) => {
    const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="40" height="40" onload="window.parent.was_run = true">
      <script>window.parent.was_run = true; fetch("${address}/script")</script>
      <style>@import "${address}/style";</style>
      <image href="${address}/image" width="40" height="40"/>
      <foreignObject width="40" height="40"><iframe xmlns="http://www.w3.org/1999/xhtml" src="${address}/frame"/></foreignObject>
      <rect width="40" height="40" fill="#00ff00"/></svg>`;
    const [actor] = Object.values(window.open_document().theatre.actors);
    if (!actor) throw new Error('There is no actor.');
    await window.stage.add_style(
      {
        style_id: 'drawing',
        style_url: `data:image/svg+xml,${encodeURIComponent(drawing)}`,
        rotate_center: { x: 0, y: 0 },
      },
      actor.id,
    );
    return [...window.stage.core.extract_pixels(310 + actor.x, 450 - actor.y, 1, 1)];
  }, `${services.url}/stolen`);
  expect(color).toEqual([0, 255, 0, 255]);
  await expect.poll(() => page.evaluate(() => 'was_run' in window)).toBe(false);
  expect(services.received.filter(({ path }) => path.startsWith('/stolen'))).toEqual([]);
});

test('a drawing without a size of its own shows', async () => {
  await using opened = await open_stage();
  const color = await opened.page.evaluate(async () => {
    const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><path fill="#0f0" d="M0 0h9v9H0z"/></svg>`;
    const [actor] = Object.values(window.open_document().theatre.actors);
    if (!actor) throw new Error('There is no actor.');
    const style_url = `data:image/svg+xml,${encodeURIComponent(drawing)}`;
    await window.stage.add_style({ style_id: 'drawing', style_url, rotate_center: { x: 0, y: 0 } }, actor.id);
    return [...window.stage.core.extract_pixels(310 + actor.x, 450 - actor.y, 1, 1)];
  });
  expect(color).toEqual([0, 255, 0, 255]);
});

test('a background that did not fill the stage covers one of another shape, also after a stop', async () => {
  await using opened = await open_stage();
  const edges = await opened.page.evaluate(async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 200, height: 150 });
    const context = canvas.getContext('2d');
    if (!context) throw new Error('There is no canvas to draw on.');
    context.fillStyle = '#ff0000';
    context.fillRect(0, 0, 100, 150);
    context.fillStyle = '#0000ff';
    context.fillRect(100, 0, 100, 150);
    const { stage, project_doc_ops } = window;
    const [scene] = Object.values(window.open_document().theatre.scenes);
    if (!scene) throw new Error('There is no scene.');
    await stage.edit_style(
      {
        style_id: scene.current_style_id,
        style_url: canvas.toDataURL(),
        rotate_center: { x: 0, y: 0 },
        adaptive: false,
      },
      scene.id,
    );
    const at_edges = () => [10, 940].map((x) => [...stage.core.extract_pixels(x, 700, 1, 1)].join(' '));
    project_doc_ops.scene.set_scene_scale(960, 720);
    while (stage.core.app.width !== 960) await new Promise(requestAnimationFrame);
    const turned = at_edges();
    stage.load_stage_from_state();
    return [turned, at_edges()];
  });
  const red_to_blue = ['255 0 0 255', '0 0 255 255'];
  expect(edges).toEqual([red_to_blue, red_to_blue]);
});

/** What the first monitor says. */
const read_monitor = (page: Page) =>
  page.evaluate(() => {
    const [monitor] = window.stage.core.components.get_draggable_container().get_data_widgets();
    const texts: string[] = [];
    const collect = (part: { visible: boolean; text?: string; children: unknown[] }) => {
      if (!part.visible) return;
      if (part.text) texts.push(part.text);
      for (const child of part.children) collect(child as typeof part);
    };
    if (monitor) collect(monitor.container);
    return texts.join(' ');
  });

test('a list shows its first rows, and more of them when they are pulled up by a whole row', async () => {
  await using opened = await open_stage();
  const { page, at } = opened;
  await page.getByRole('button', { name: 'List of ten' }).click();
  const shown_texts = () => read_monitor(page);
  await expect.poll(shown_texts).toBe('list 1 value 1 2 value 2 3 value 3 4 value 4');
  const pull_up = async (distance: number) => {
    const [x, y] = at(-250, 300);
    await page.mouse.move(x, y);
    await page.mouse.down();
    await page.mouse.move(x, y - distance);
    await page.mouse.up();
  };
  await pull_up(44);
  await expect.poll(shown_texts).toBe('list 1 value 1 2 value 2 3 value 3 4 value 4');
  await pull_up(45);
  await expect.poll(shown_texts).toBe('list 2 value 2 3 value 3 4 value 4 5 value 5');
  await pull_up(450);
  await expect.poll(shown_texts).toBe('list 7 value 7 8 value 8 9 value 9 10 value 10');
});

test('an empty list says so in the language that was chosen last', async () => {
  await using opened = await open_stage();
  await opened.page.evaluate(() => {
    const { stage } = window;
    const record = { id: 'list', name: 'list', type: 'list', is_global: true, visible: true, theme: 'common' };
    stage.add_variable({ ...record, value: [], position: { x: 0, y: 0 }, offset: { x: 0, y: 0 }, scale: 1 });
    stage.core.app.draw();
    stage.set_language({ messages: { empty_list: 'Vide' } });
  });
  expect(await read_monitor(opened.page)).toBe('list Vide');
});

test('a list has its name beside that of its owner, also where that has a wide space, as in older projects', async () => {
  await using opened = await open_stage();
  await opened.page.evaluate(() => {
    const { stage, project_doc_ops, open_document } = window;
    const [owner] = Object.values(open_document().theatre.actors);
    if (!owner) throw new Error('There is no actor.');
    project_doc_ops.actor.set_actor_props(owner.id, { name: '小\u3000猫' });
    const record = { id: 'list', name: 'list', type: 'list', is_global: false, visible: true, theme: 'common' };
    const place = { position: { x: 0, y: 0 }, offset: { x: 0, y: 0 }, scale: 1 };
    stage.add_variable({ ...record, ...place, value: [], current_entity: owner.id });
  });
  expect(await read_monitor(opened.page)).toBe('小 猫· list Empty');
});

test('a monitor whose value grows at the edge stays in view, and goes back when it shrinks', async () => {
  await using opened = await open_stage();
  const places = await opened.page.evaluate(() => {
    const record = { id: 'score', name: 'score', type: 'any', is_global: true, visible: true, theme: 'common' };
    const position = { x: 200, y: 0 };
    const monitor = window.stage.add_variable({ ...record, value: 0, position, offset: { x: 0, y: 0 }, scale: 1 });
    const place_with = (value: string) => {
      window.stage.set_variable_value('score', value);
      window.stage.core.app.draw();
      return { left: monitor.container.x, right: monitor.container.x + monitor.get_size().width };
    };
    return [place_with('1000000000000'), place_with('1')];
  });
  expect(places[0]?.right).toBeCloseTo(310);
  expect(places[1]?.left).toBe(200);
});

test('a value that the hand pulls as wide as the stage is read whole, and a longer one is cut in view', async () => {
  await using opened = await open_stage();
  const { page, at } = opened;
  const [x, y] = await page.evaluate(() => {
    const record = { id: 'score', name: 'score', type: 'any', is_global: true, visible: true, theme: 'pure' };
    const place = { position: { x: -310, y: 300 }, offset: { x: 0, y: 0 }, scale: 1 };
    const { container } = window.stage.add_variable({ ...record, ...place, value: 1250 });
    window.stage.core.app.draw();
    const handle = container.getChildByLabel('scale_btn')?.position ?? { x: 0, y: 0 };
    return [handle.x + 8 - 310, 300 - handle.y - 8] as const;
  });
  await page.mouse.move(...at(x, y));
  await page.mouse.down();
  await page.mouse.move(...at(309, -100), { steps: 3 });
  await page.mouse.up();
  const width = () => page.evaluate(() => window.stage.get_variable('score')?.get_size().width);
  expect(await width()).toBeCloseTo(620);
  expect(await read_monitor(page)).toBe('1250');
  await page.evaluate(() => window.stage.set_variable_value('score', 125000));
  expect(await read_monitor(page)).toMatch(/^12+5?\.\.\.$/);
  expect(await width()).toBeLessThanOrEqual(621);

  // The end of a label's frame makes room.
  await page.evaluate(() => {
    window.stage.set_variable_theme('score', 'common');
    window.stage.set_variable_scale('score', 1);
    window.stage.set_variable_value('score', 0);
    window.stage.set_variable_scale('score', 620 / (window.stage.get_variable('score')?.get_size().width ?? 0));
    window.stage.set_variable_value('score', 100);
  });
  expect(await read_monitor(page)).toBe('score 100');
});

test('the timer, placed on a higher stage, grows without leaving this one, and goes back when it shrinks', async () => {
  await using opened = await open_stage();
  await opened.page.evaluate(() => {
    window.stage.set_timer_visibility(true);
    window.stage.set_timer_position({ x: window.stage.get_default_timer_position().x, y: 600 });
  });
  const show = (time: string) =>
    opened.page.evaluate((text) => {
      const timer = window.stage.core.components.get_draggable_container().get_timer();
      timer.set_time(text);
      window.stage.core.app.draw();
      const { x, y } = timer.get_shown_place();
      return { left: x, right: x + timer.get_size().width, top: y };
    }, time);
  const start = await show('0.00');
  const grown = await show('1234.56');
  expect(grown.right).toBeLessThanOrEqual(310);
  expect(grown.top).toBe(440);
  expect(await show('0.00')).toEqual(start);
});

test('a monitor that is made anew, as after each run, has its icon in the first frame', async () => {
  await using opened = await open_stage();
  /** How wide the icon of a new monitor is in the next frame. */
  const show_anew = () =>
    opened.page.evaluate(() => {
      const { stage } = window;
      stage.core.components.get_draggable_container().destroy_all_widgets();
      const record = { id: 'score', name: 'score', type: 'any', is_global: true, visible: true, theme: 'score' };
      const place = { position: { x: 0, y: 0 }, offset: { x: 0, y: 0 }, scale: 1 };
      const { container } = stage.add_variable({ ...record, ...place, value: 0 });
      stage.core.app.draw();
      return container.getChildByLabel('variable-score', true)?.width;
    });
  await expect.poll(show_anew).toBe(63);
});

test('a monitor in the corner has its handle in view, and a list is pulled as far as the edge', async () => {
  await using opened = await open_stage();
  const { page, at } = opened;
  await page.evaluate(() => {
    const record = { is_global: true, visible: true, theme: 'common', offset: { x: 0, y: 0 }, scale: 1 };
    const add = (id: string, type: string, value: unknown, x: number, y: number) =>
      window.stage.add_variable({ ...record, id, name: id, type, value, position: { x, y } });
    add('score', 'any', 0, 300, -440);
    add('list', 'list', [], 100, 100);
    window.stage.core.app.draw();
  });
  const drag = async (from: readonly [number, number], to: readonly [number, number]) => {
    await page.mouse.move(...from);
    await page.mouse.down();
    await page.mouse.move(...to, { steps: 3 });
    await page.mouse.up();
  };
  await drag(at(303, -443), at(283, -430));
  await drag(at(269, -121), at(400, -30));
  await drag(at(293, -121), at(293, -460));
  const sizes = await page.evaluate(() => ['score', 'list'].map((id) => window.stage.get_variable(id)?.get_size()));
  expect(sizes[0]?.width).toBeLessThan(90);
  expect(sizes[1]).toEqual({ width: 210, height: 550 });
});

test('monitors stand where a run will show them, also after one was resized or deleted and the stage has another shape', async () => {
  await using opened = await open_stage();
  const changes = await opened.page.evaluate(async () => {
    const { stage, project_doc_ops } = window;
    const { variable } = project_doc_ops;
    const add = (id: string, type: string, value: unknown, y: number) =>
      variable.add_variable({
        ...{ id, name: id, type, value, is_global: true, visible: true, theme: 'common', scale: 1 },
        ...{ offset: { x: 0, y: 0 }, position: { x: -300, y } },
      });
    // The list reaches below the stage, and pushes the others up.
    add('score', 'any', 0, -200);
    add('story', 'any', 'Once upon a time there was a moth. '.repeat(9), -260);
    add('list', 'list', [], -320);
    const edits = [
      () => variable.set_variable({ variable_id: 'list', edit_type: 'offset', offset: { x: 0, y: 90 } }),
      () => variable.set_variable({ variable_id: 'story', edit_type: 'name', name: 'The story of the evening' }),
      () => variable.remove_variable('list'),
      () => stage.renderer_resize(960, 720),
    ];
    const monitors = async () => {
      await new Promise(requestAnimationFrame);
      const shown = stage.core.components.get_draggable_container().get_data_widgets();
      return JSON.stringify(shown.map((monitor) => [monitor.id, monitor.get_shown_place(), monitor.get_size()]));
    };
    let before = await monitors();
    const results = [];
    for (const edit of edits) {
      edit();
      const edited = await monitors();
      stage.load_stage_from_state();
      results.push({ is_other: edited !== before, is_as_in_a_run: edited === (await monitors()) });
      before = edited;
    }
    return results;
  });
  expect(changes).toEqual(Array(4).fill({ is_other: true, is_as_in_a_run: true }));
});

test.each([
  ['variable', 'any', 12345],
  ['list', 'list', ['one', 'two']],
])('a %s that changes while it is hidden looks as if it had always been shown', async (_, type, value) => {
  await using opened = await open_stage();
  const images = await opened.page.evaluate(
    ([type, value]) => {
      const { stage } = window;
      const view = () => {
        stage.core.app.draw();
        return stage.core.app.extract_canvas({ x: 0, y: 0, width: 620, height: 900 }).toDataURL();
      };
      const view_with = (visible: boolean) => {
        const record = { id: 'score', name: 'score', type, is_global: true, visible, theme: 'common', value: 0 };
        stage.add_variable({ ...record, position: { x: 0, y: 0 }, offset: { x: 0, y: 0 }, scale: 1 });
        stage.set_variable_value('score', value);
        stage.set_variable_name('score', 'points');
        stage.set_variable_scale('score', 2);
        stage.set_variable_offset('score', { x: 60, y: 90 });
        stage.set_variable_position('score', { x: -200, y: 300 });
        stage.show_variable('score');
        const image = view();
        stage.remove_variable('score');
        return image;
      };
      return [view(), view_with(true), view_with(false)];
    },
    [type, value] as const,
  );
  const [without, always_shown, shown_late] = images;
  expect(shown_late === always_shown).toBe(true);
  expect(shown_late === without).toBe(false);
});

test('an image of the stage shows it as it is at the call, without frame, handle or grid, which it has back at once', async () => {
  await using opened = await open_stage();
  const [is_same, is_marked] = await opened.page.evaluate(async () => {
    const { stage } = window;
    const view = () => stage.core.app.extract_canvas({ x: 0, y: 0, width: 620, height: 900 }).toDataURL();
    stage.hide_editor();
    const [plain_view, plain_image] = [view(), await stage.screenshot()];
    const [actor = ''] = Object.keys(window.open_document().theatre.actors);
    stage.show_actor_editor(actor);
    stage.set_grid_visible(true);
    const is_marked = view() !== plain_view;
    const image = stage.screenshot();
    stage.hide(actor);
    return [(await image) === plain_image, is_marked];
  });
  expect([is_same, is_marked]).toEqual([true, true]);
});

test('an image of another scene, as each save takes one, leaves a running program where it is', async () => {
  await using opened = await open_stage();
  const { page } = opened;
  await page.getByRole('button', { name: 'Start', exact: true }).click();
  const scene = await page.evaluate(async () => {
    const { stage } = window;
    const first = stage.get_current_scene_id();
    stage.core.scenes.load_scene('second');
    stage.core.scenes.set_current_scene('second');
    await stage.screenshot(first);
    return stage.get_current_scene_id();
  });
  expect(scene).toBe('second');
});

test('whoever looks at a part of the stage at each move of the pointer hears of the next one', async () => {
  await using opened = await open_stage();
  const { page, at } = opened;
  await page.evaluate(() => {
    const { app, events } = window.stage.core;
    events.add_listener('stage:mousemove', ({ data }) => {
      app.extract_canvas({ x: 600, y: 800, width: 10, height: 10 });
      document.title = `${data.position.x}, ${data.position.y}`;
    });
  });
  for (const x of [200, 210, 220]) {
    await page.mouse.move(...at(x, -300));
    await expect.poll(() => page.title()).toBe(`${x}, -300`);
  }
});

test('whoever waits for all images sees those that were still on their way', async () => {
  await using opened = await open_stage();
  const styles = await opened.page.evaluate(async () => {
    const { stage } = window;
    const [actor] = stage.core.data.actors.values();
    if (!actor) throw new Error('There is no actor.');
    const style_url = document.createElement('canvas').toDataURL();
    void stage.add_style({ style_id: 'late', style_url, rotate_center: { x: 0, y: 0 } }, actor.id);
    const before = actor.get_current_style();
    await stage.all_images_shown();
    return [before, actor.get_current_style()].map((style) => style?.style_id === 'late');
  });
  expect(styles).toEqual([false, true]);
});

test('a small drawing is still the background when its scene shows again', async () => {
  await using opened = await open_stage();
  const { page } = opened;
  const source = '<svg xmlns="http://www.w3.org/2000/svg" width="135" height="110"><path d="M0 0h135v110H0z"/></svg>';
  const show = (id: string) => page.evaluate((scene_id) => window.stage.goto_scene_by_id(scene_id), id);
  const read_middle = () => page.evaluate(() => [...window.stage.core.extract_pixels(310, 450, 1, 1)].join(' '));
  await page.evaluate(
    async (style_url) => {
      const { stage } = window;
      for (const id of ['first', 'second']) stage.core.scenes.load_scene(id);
      await stage.add_style({ style_id: 'small', style_url, rotate_center: { x: 0, y: 0 } }, 'first');
    },
    `data:image/svg+xml,${encodeURIComponent(source)}`,
  );
  await show('first');
  // It is drawn again for its size on the stage.
  await page.waitForFunction(() => Number(window.stage.core.data.get_texture('small')?.source.pixelWidth) > 135);
  await show('second');
  await expect.poll(read_middle).not.toBe('0 0 0 255');
  await show('first');
  await expect.poll(read_middle).toBe('0 0 0 255');
});

test('an image that comes late or is painted anew does not take the place of the costume that a running program has put on', async () => {
  await using opened = await open_stage();
  await opened.page.getByRole('button', { name: 'Start', exact: true }).click();
  const [worn, shown] = await opened.page.evaluate(async () => {
    const { stage } = window;
    const [[id, actor] = ['']] = stage.core.data.actors;
    const first = actor?.get_current_style()?.style_id ?? '';
    const next = actor?.get_style_ids().find((id) => id !== first) ?? '';
    actor?.set_current_style(next);
    const style_url = document.createElement('canvas').toDataURL();
    const style = { style_id: first, style_url, rotate_center: { x: 0, y: 0 } };
    await stage.add_style(style, undefined, true);
    await stage.edit_style(style, id);
    return [next, actor?.get_current_style()?.style_id];
  });
  expect(shown).toBe(worn);
});

test('a running program can put on a costume that somebody has just added', async () => {
  await using opened = await open_stage();
  const { page } = opened;
  await page.getByRole('button', { name: 'Start', exact: true }).click();
  await page.evaluate(() => {
    const { actors, styles } = window.open_document().theatre;
    const [actor] = Object.values(actors);
    const style = styles[actor?.current_style_id ?? ''];
    if (actor && style) window.project_doc_ops.style.add_style({ ...style, id: 'new' }, actor.id);
  });
  const put_on = () =>
    page.evaluate(() => {
      const [actor] = window.stage.core.data.actors.values();
      actor?.set_current_style('new');
      return actor?.get_current_style()?.style_id;
    });
  await expect.poll(put_on).toBe('new');
});

test('an actor never loses its last look with a costume that somebody deletes', async () => {
  await using opened = await open_stage();
  await opened.page.getByRole('button', { name: 'Start', exact: true }).click();
  const is_drawn = await opened.page.evaluate(async () => {
    const { stage, project_doc_ops } = window;
    const [record] = Object.values(window.open_document().theatre.actors);
    const actor = record && stage.get_actor_by_id(record.id);
    if (!actor) throw new Error('There is no actor.');
    const is_seen = (one = stage.get_actor_by_id(record.id)) => {
      for (const other of stage.core.data.actors.values()) other.set_visible(other === one);
      const { x, y } = one?.get_center_position() ?? { x: 0, y: 0 };
      const pixels = () => [...stage.core.extract_pixels(310 + x - 50, 450 - y - 50, 100, 100)].join();
      const with_actor = pixels();
      one?.set_visible(false);
      return with_actor !== pixels();
    };
    const clone = actor.clone();
    project_doc_ops.style.remove_style(record.id, record.current_style_id);
    await stage.all_images_shown();
    const seen = [is_seen(), is_seen(clone)];
    stage.load_stage_from_state();
    return [...seen, is_seen()];
  });
  expect(is_drawn).toEqual([true, true, true]);
});

test('actors touch with what can be seen of them', async () => {
  await using opened = await open_stage();
  const results = await opened.page.evaluate(async () => {
    const { core } = window.stage;
    const { app } = core;
    const scene = core.scenes.get_current_scene() ?? '';
    /** Half of it is transparent: only the left 20 of its 40 pixels can be seen. */
    const half = document.createElement('canvas');
    half.width = half.height = 40;
    const context = half.getContext('2d');
    if (!context) throw new Error('There is no canvas.');
    context.fillStyle = '#ff0000';
    context.fillRect(0, 0, 20, 40);
    await core.textures.load_texture('half', half.toDataURL());
    const canvas_of_bullet = document.createElement('canvas');
    const add = (id: string, x: number) => {
      core.actors.load_actor({ actor_id: id, parent_scene_id: scene, position: { x, y: 200 } });
      const actor = core.data.get_internal_actor(id);
      if (!actor) throw new Error(`${id} is not on the stage.`);
      actor.add_style({ style_id: 'half', texture_id: 'half', pivot: { x: 0, y: 0 } });
      actor.set_current_style('half');
      return actor;
    };
    const left = add('left', 0);
    const right = add('right', 25);
    const touches = () => left.check_bumped('right').value;
    const apart = touches();
    left.set_flipped('vertical');
    const mirrored = touches();
    right.set_position(0, 200);
    const score = { theme: 0, value: '12', variable_name: 'score', prefix: '', scale: 1 } as const;
    core.components.get_draggable_container().load_variable('score', { ...score, position: { x: -40, y: 220 } });
    const on_red = right.check_bumped_color('ff0000').value;
    const on_green = right.check_bumped_color('00ff00').value;

    // All this passes between two frames.
    const effects = left.get_effects().value as StageEffects;
    const { pen_layer } = left.parent_scene;
    const paint = (color: string) =>
      pen_layer.draw((pen) => {
        pen.fillStyle = color;
        pen.fillRect(-40, -240, 80, 80);
      });
    const is_red_after = (change: () => void) => {
      change();
      return right.check_bumped_color('ff0000').value;
    };
    const red_after = [
      () => right.set_position(3, 201),
      () => left.set_position(100, 200),
      () => paint('#ff0000'),
      () => paint('#00ff00'),
      () => left.set_position(0, 200),
      () => effects.set_effect('hue', 120),
      () => effects.set_effect('hue', 360),
      () => left.set_visible(false),
    ].map(is_red_after);
    // Reading an image is slow: one is enough while only the actor that asks moves.
    const { repaints } = app;
    is_red_after(() => right.set_position(0, 200));
    is_red_after(() => right.set_position(3, 201));
    const images = app.repaints - repaints;
    pen_layer.clear();
    left.set_visible(true);

    right.set_position(305, 200);
    right.set_rotation(Math.PI / 6);
    right.set_flipped('vertical');
    right.bounce_if_collision_with_edge();
    const direction = Math.round((right.get_rotation() * 180) / Math.PI);

    // A bullet is thin all over.
    canvas_of_bullet.width = 30;
    canvas_of_bullet.height = 6;
    canvas_of_bullet.getContext('2d')?.fillRect(0, 0, 30, 6);
    await core.textures.load_texture('bullet', canvas_of_bullet.toDataURL());
    left.add_style({ style_id: 'bullet', texture_id: 'bullet', pivot: { x: 0, y: 0 } });
    left.set_current_style('bullet');
    left.set_position(305, 0);
    left.bounce_if_collision_with_edge();
    return { apart, mirrored, on_red, on_green, red_after, images, direction, bullet: left.get_position().x };
  });
  expect(results).toEqual({
    apart: false,
    mirrored: true,
    on_red: true,
    on_green: false,
    red_after: [true, false, true, false, true, false, true, false],
    images: 0,
    direction: 150,
    bullet: expect.closeTo(295),
  });
});

test('an actor feels a colour wherever it covers it, also below words and the grid, and only there', async () => {
  await using opened = await open_stage();
  const felt = await opened.page.evaluate(async () => {
    const { core } = window.stage;
    // Only the left 20 of its 40 pixels can be seen.
    const drawing = '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20"><path d="M0 0h20v20H0z"/></svg>';
    await core.textures.load_texture('half', `data:image/svg+xml,${encodeURIComponent(drawing)}`);
    core.actors.load_actor({ actor_id: 'half', parent_scene_id: core.scenes.get_current_scene() ?? '' });
    const actor = core.data.get_internal_actor('half');
    if (!actor) throw new Error('The actor is not on the stage.');
    actor.add_style({ style_id: 'half', texture_id: 'half', pivot: { x: 0, y: 0 } });
    actor.set_current_style('half');
    actor.set_position(0, -340);
    core.components.get_grid().set_visible(true);
    core.components.get_stage_dialog().show_stage_dialog('half', '', 'Once upon a time', false);
    const { pen_layer } = actor.parent_scene;
    /** A red shape on a white ground, from the actor's position. */
    const feels = (color: string, shape: string) => {
      pen_layer.draw((pen) => {
        pen.translate(0, 340);
        pen.fillStyle = '#fff';
        pen.fillRect(-100, -100, 200, 200);
        pen.fillStyle = '#f00';
        pen.fill(new Path2D(shape));
      });
      return actor.check_bumped_color(color).value;
    };
    const slanting_wall = 'M-13-50L-5 50H50V-50z';
    return {
      dot: feels('ff0000', 'M-16-1h3v2h-3z'),
      dot_in_transparent_part: feels('ff0000', 'M8-4h4v4h-4z'),
      wall_beside_it: feels('ff0000', 'M1-50h50V50H1z'),
      wall: feels('ff0000', slanting_wall),
      edge_of_wall: ['ff8080', 'ffc0c0', 'ff4040'].map((color) => feels(color, slanting_wall)),
    };
  });
  expect(felt).toEqual({
    dot: true,
    dot_in_transparent_part: false,
    wall_beside_it: false,
    wall: true,
    edge_of_wall: [false, false, false],
  });
});

test('a line of a new pen has its colour in every direction, also along the border of the stage', async () => {
  await using opened = await open_stage();
  const found = await opened.page.evaluate(() => {
    const [actor] = window.stage.core.data.actors.values();
    if (!actor) throw new Error('There is no actor.');
    const pen = actor.get_brush();
    pen.color = 'ff0000';
    const is_felt = (x: number, y: number, degrees: number) => {
      const go = (steps: number) => {
        const angle = (degrees * Math.PI) / 180;
        actor.set_position(x + steps * Math.cos(angle), y + steps * Math.sin(angle));
      };
      actor.parent_scene.pen_layer.draw((context) => {
        context.fillStyle = '#fff';
        context.fillRect(-310, -450, 620, 900);
      });
      go(0);
      pen.set_pen_down();
      for (let steps = 10; steps <= 200; steps += 10) go(steps);
      pen.set_pen_up();
      go(100);
      return actor.check_bumped_color('ff0000').value;
    };
    return [0, 90, 45, 30, 80].flatMap((degrees) => [is_felt(0, 0, degrees), is_felt(-310, -449, degrees)]);
  });
  expect(found).toEqual(Array(10).fill(true));
});

test('an image with more pixels than any display shows and is touched in its own size', async () => {
  await using opened = await open_stage();
  const [hits, colors] = await opened.page.evaluate(async () => {
    const { core } = window.stage;
    const photo = document.createElement('canvas');
    [photo.width, photo.height] = [6000, 3000];
    const context = photo.getContext('2d');
    if (!context) throw new Error('There is no canvas.');
    context.fillStyle = '#ff0000';
    for (const x of [0, 3000]) context.fillRect(x, 0, 1500, 3000);
    await core.textures.load_texture('photo', photo.toDataURL());
    core.actors.load_actor({ actor_id: 'photo', parent_scene_id: core.scenes.get_current_scene() ?? '' });
    const actor = core.data.get_internal_actor('photo');
    if (!actor) throw new Error('The photo is not on the stage.');
    actor.add_style({ style_id: 'photo', texture_id: 'photo', pivot: { x: 0, y: 0 } });
    actor.set_current_style('photo');
    actor.set_scale(0.1, 0.1);
    // Another actor stands in the middle.
    actor.set_position(0, 280);
    const places = [-225, -75, 75, 225];
    const color_at = (x: number) => [...core.extract_pixels(310 + x, 170, 1, 1)].join(' ');
    return [places.map((x) => actor.hit_test(x, 280)), places.map(color_at)];
  });
  expect(hits).toEqual([true, false, true, false]);
  expect(colors.map((color) => color === '255 0 0 255')).toEqual(hits);
});

test('a large drawing has as many pixels as it shows, and a background of the usual size all at once', async () => {
  await using opened = await open_stage();
  const columns = (id = 'large') =>
    opened.page.evaluate((id) => window.stage.core.data.get_texture(id)?.source.pixelWidth, id);
  await opened.page.evaluate(async () => {
    const { core } = window.stage;
    const load = (id: string, size: string) => {
      const drawing = `<svg xmlns="http://www.w3.org/2000/svg" ${size}><path d="M0 0h9v9"/></svg>`;
      return core.textures.load_texture(id, `data:image/svg+xml,${encodeURIComponent(drawing)}`);
    };
    await load('large', 'width="6000" height="6000"');
    await load('background', 'width="1920" height="1080"');
    core.actors.load_actor({ actor_id: 'large', parent_scene_id: core.scenes.get_current_scene() ?? '' });
    const actor = core.data.get_internal_actor('large');
    actor?.add_style({ style_id: 'large', texture_id: 'large', pivot: { x: 0, y: 0 } });
    actor?.set_current_style('large');
    actor?.set_scale(0.2, 0.2);
    core.render();
  });
  expect(await columns('background')).toBe(1920);
  expect(await columns()).toBeLessThan(1200);
  await expect.poll(columns).toBe(1200);
});

test('a stop brings the stage back as it was, and leaves nothing of the run behind', async () => {
  await using opened = await open_stage();
  const { page } = opened;
  const listeners = () =>
    page.evaluate(() => {
      const { app, events } = window.stage.core;
      const names = events.event_emitter.eventNames();
      return app.ticker.count + names.reduce((sum, name) => sum + events.event_emitter.listenerCount(name), 0);
    });
  const start = await read_actor(page);
  const before = await listeners();
  for (let run = 0; run < 3; run++) {
    await page.getByRole('button', { name: 'Start', exact: true }).click();
    await expect.poll(async () => (await read_actor(page)).shown.x).not.toBe(start.x);
    await page.getByRole('button', { name: 'Stop', exact: true }).click();
  }
  await expect.poll(() => read_actor(page)).toEqual(start);
  await expect.poll(listeners).toBe(before);
});

test('styles with one image share it, and each can be freed alone; a sheet gives its images by name', async () => {
  await using opened = await open_stage();
  const results = await opened.page.evaluate(async () => {
    const { textures, data, sprite_sheets } = window.stage.core;
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = 20;
    const image = canvas.toDataURL();
    await Promise.all([textures.load_texture('one', image), textures.load_texture('two', image)]);
    const is_shared = data.get_texture('one') === data.get_texture('two');
    textures.destroy_texture('one');
    const left = data.get_texture('two');

    const frame = (x: number) => ({ frame: { x, y: 0, w: 10, h: 20 } });
    const sheet = { frames: { 'left.png': frame(0), 'right.png': frame(10) }, meta: { image, scale: '1' } };
    const address = `data:application/json,${encodeURIComponent(JSON.stringify(sheet))}`;
    const ids = await sprite_sheets.load_sprite_sheet(address);
    const width = data.get_texture('right.png')?.width;
    sprite_sheets.destroy_sprite_sheet(address);
    return {
      is_shared,
      is_freed: !data.get_texture('one'),
      is_left_whole: left?.source.resource instanceof HTMLImageElement && !left.destroyed,
      ids,
      width,
      is_sheet_gone: !data.get_texture('right.png'),
      is_still_whole: !data.get_texture('two')?.destroyed,
      lost: await textures.load_texture('lost', 'data:image/png,nothing').catch(() => 'rejected'),
    };
  });
  expect(results).toEqual({
    is_shared: true,
    is_freed: true,
    is_left_whole: true,
    ids: ['left.png', 'right.png'],
    width: 10,
    is_sheet_gone: true,
    is_still_whole: true,
    lost: 'rejected',
  });
});
