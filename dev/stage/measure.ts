import { autoDetectRenderer, Container, Sprite, type WebGLRenderer } from 'pixi.js';
import { v4 as new_id } from 'uuid';
import { sleep } from '#app/utils/sleep.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { open_document } from '#document/open_document.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { typical } from '../../tools/bench/report.ts';

const ACTORS = 300;
const FRAMES = 60;

const next_frame = () => new Promise<number>((done) => requestAnimationFrame(done));

/** How long the script of one frame takes (ms), for each kind of work. They take turns, so that all have the same conditions. */
async function frame_times(...works: ((frame: number) => void)[]) {
  const times = works.map((): number[] => []);
  for (let frame = 0; frame < FRAMES; frame++) {
    for (const [i, work] of works.entries()) {
      await next_frame();
      const start = performance.now();
      work(frame);
      times[i]?.push(performance.now() - start);
    }
  }
  return times.map(typical);
}

declare global {
  interface Window {
    stage_bench: typeof stage_bench;
  }
}

/** Puts copies of the template's actor all over its scene. */
async function fill_stage() {
  const { theatre } = open_document();
  const [actor] = Object.values(theatre.actors);
  const [group] = Object.values(theatre.groups);
  if (!actor || !group) throw new Error('The template has no actor.');
  for (let i = 1; i < ACTORS; i++) {
    const id = new_id();
    const group_id = new_id();
    project_doc_ops.actor.add_actor(
      { ...actor, id, x: (i % 20) * 30 - 285, y: Math.floor(i / 20) * 55 - 400, scale: 30 },
      { ...group, id: group_id, actors: [id] },
      actor.scene,
    );
  }
  while (get_stage_facade().core.data.actors.size < ACTORS) await next_frame();
}

/** Where something is in a frame: every object on a circle of its own. */
const place = (i: number, frame: number) => ({
  x: Math.cos(frame / 20 + i) * 250,
  y: Math.sin(frame / 20 + i) * 400,
});

/** 300 actors that move, and the renderer alone with as many bare sprites of the same image. */
async function moving() {
  const stage = get_stage_facade();
  const actors = [...stage.core.data.actors.values()];
  const renderer = await autoDetectRenderer({ width: 620, height: 900, preference: 'webgl', antialias: true });
  const bare = new Container({ x: 310, y: 450 });
  const texture = actors[0]?.sprite.texture;
  for (let i = 0; i < actors.length; i++) bare.addChild(new Sprite({ texture, anchor: 0.5, scale: 0.3 }));

  const move_actors = (frame: number) => {
    for (const [i, actor] of actors.entries()) {
      const { x, y } = place(i, frame);
      actor.set_position(x, y);
    }
    stage.core.app.draw();
  };
  const move_bare = (frame: number) => {
    for (const [i, sprite] of bare.children.entries()) {
      const { x, y } = place(i, frame);
      sprite.position.set(x, y);
    }
    renderer.render(bare);
  };
  const [actors_ms = 0, bare_ms = 0] = await frame_times(move_actors, move_bare);
  renderer.destroy(true);
  return { actors_ms, bare_ms };
}

/** What the page spends on a frame with 300 moving actors (ms), at one pixel for each stage unit and at two in both directions. */
function dense() {
  const { app, data } = get_stage_facade().core;
  const actors = [...data.actors.values()];
  const { gl } = app.get_renderer() as WebGLRenderer<HTMLCanvasElement>;
  /** The clock is too coarse for a single frame. */
  const time_frames = () => {
    const start = performance.now();
    for (let frame = 0; frame < FRAMES; frame++) {
      for (const [i, actor] of actors.entries()) {
        const { x, y } = place(i, frame);
        actor.set_position(x, y);
      }
      app.draw();
    }
    return (performance.now() - start) / FRAMES;
  };
  // Software, for which density 2 is never used, would take time from the page to fill the pixels and to show them. So
  // none is filled, and there is no pause in which the view could be shown.
  gl.enable(gl.RASTERIZER_DISCARD);
  const times: Record<1 | 2, number[]> = { 1: [], 2: [] };
  for (let round = 0; round < 6; round++) {
    for (const density of [1, 2] as const) {
      app.set_density(density);
      time_frames(); // the first ones wait for the new view
      for (let i = 0; i < 20; i++) times[density].push(time_frames());
    }
  }
  gl.disable(gl.RASTERIZER_DISCARD);
  app.set_density(1);
  // All that disturbs a measurement only adds to it.
  return { single_ms: Math.min(...times[1]), double_ms: Math.min(...times[2]) };
}

/** A frame with 300 moving actors in a small view, over one in a view as large as the stage, until all pixels are there. */
async function small_view() {
  const stage = get_stage_facade();
  const { app, data } = stage.core;
  const { gl } = app.get_renderer() as WebGLRenderer<HTMLCanvasElement>;
  const actors = [...data.actors.values()];
  const pixel = new Uint8Array(4);
  const time_in = async (scale: number) => {
    stage.view_resize(app.width * scale, app.height * scale);
    await sleep(500); // by then the view has the pixels that suit its size
    const times = Array.from({ length: 20 }, (_, frame) => {
      const start = performance.now();
      for (const [i, actor] of actors.entries()) {
        const { x, y } = place(i, frame);
        actor.set_position(x, y);
      }
      app.draw();
      gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
      return performance.now() - start;
    });
    return Math.min(...times);
  };
  const times: Record<'small' | 'full', number[]> = { small: [], full: [] };
  for (let round = 0; round < 5; round++) {
    times.small.push(await time_in(0.45));
    times.full.push(await time_in(1));
  }
  return Math.min(...times.small) / Math.min(...times.full);
}

/** How long it takes until the stage shows so many variables (ms) that a project placed below its edge. */
function monitors(count: number) {
  const stage = get_stage_facade();
  const start = performance.now();
  const ids = Array.from({ length: count }, (_, i) => `variable ${i}`);
  for (const [i, id] of ids.entries()) {
    stage.add_variable({
      id,
      name: id,
      type: 'any',
      value: i,
      is_global: true,
      theme: 'common',
      visible: true,
      scale: 1,
      offset: { x: 0, y: 0 },
      position: { x: (i % 3) * 190 - 300, y: -460 - i },
    });
  }
  stage.core.app.draw();
  const time = performance.now() - start;
  for (const id of ids) stage.remove_variable(id);
  return time;
}

/** A run of a few frames, and the time (ms) from its stop to the first frame of the stage as it was before. */
async function restart() {
  const stage = get_stage_facade();
  stage.run();
  for (let frame = 0; frame < 3; frame++) await next_frame();
  const start = performance.now();
  stage.pause();
  stage.load_stage_from_state();
  stage.core.app.draw();
  return performance.now() - start;
}

/** A frame with a shown list to which something is added in each, by how long the list is at the start. */
async function growing_list(length: number) {
  const stage = get_stage_facade();
  const items: unknown[] = Array.from({ length }, (_, i) => `item ${i}`);
  const id = `list of ${length}`;
  stage.add_variable({
    id,
    name: id,
    type: 'list',
    value: items,
    is_global: true,
    theme: 'common',
    visible: true,
    scale: 1,
    offset: { x: 0, y: 0 },
    position: { x: 0, y: 0 },
  });
  const [time = 0] = await frame_times((frame) => {
    items.push(frame);
    stage.set_variable_value(id, items);
    stage.core.app.draw();
  });
  stage.remove_variable(id);
  return time;
}

/** What `npm run bench -- stage` measures on this page. */
export const stage_bench = { fill_stage, moving, dense, small_view, monitors, restart, growing_list };
