// What physics costs: frames full of hard and soft bodies, and the memory that starts and stops leave behind.
import '../node_navigator.ts';
import { Texture, TextureSource } from 'pixi.js';
import { chromium } from 'playwright-core';
import { PhysicsManager } from '#features/physics/physics_manager.ts';
import { program_project } from '#runtime/testing/program_project.ts';
import { EdgeFlag } from '#stage/actors/edges.ts';
import { StageActor } from '#stage/actors/stage_actor.ts';
import { StageCore } from '#stage/core/stage_core.ts';
import { StageScene } from '#stage/scenes/stage_scene.ts';
import { TextureShape } from '#stage/textures/texture_shape.ts';
import { block, repeat, warp } from '#vorn/testing';
import { start_test_services } from '../../services/testing.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { heap_size } from '../heap_size.ts';
import { open_program } from './open_program.ts';
import { median, tell } from './report.ts';

const FRAMES = 600;
const RUNS = 50;
/** By then everything has been loaded and compiled. */
const SETTLED_AFTER = 5;

/** Bodies that tumble in a closed stage, under a gravity that keeps turning so that none falls asleep. */
async function time_frames(count: number, size: number, is_soft: boolean) {
  const stage = new StageCore();
  const scene = new StageScene('scene', stage.app, stage.data);
  const physics = new PhysicsManager(stage, () => ({ x: 0, y: 0 }));
  await physics.init();
  const world = physics.create_world(scene.id);
  if (!world) throw new Error('There is no world.');
  world.set_edges(Object.values(EdgeFlag));
  const crate = new TextureShape({ width: size, height: size, mask: new Uint8Array(size * size).fill(255) });
  const columns = Math.ceil(Math.sqrt(count));
  for (let i = 0; i < count; i++) {
    const actor = new StageActor(`crate ${i}`, scene, stage.app, stage.data);
    actor.sprite.texture = new Texture({ source: new TextureSource({ width: size, height: size }) });
    actor.get_shape = () => crate;
    actor.set_position(((i % columns) - columns / 2) * (size + 8), Math.floor(i / columns) * (size + 8) - 300);
    const body = world.create_body({ actor_id: actor.id, collidable: true, forceable: true, strength: 2.5 });
    body?.set_fixed_rotation(false);
    body?.set_elastic(is_soft);
  }

  const engine_times: number[] = [];
  const step = world.world.Step.bind(world.world);
  world.world.Step = (...args) => {
    const begin = performance.now();
    step(...args);
    engine_times.push(performance.now() - begin);
  };
  const { ticker } = stage.app;
  const frame_times = Array.from({ length: FRAMES }, (_, frame) => {
    world.set_gravity({ x: 100 * Math.sin(frame / 60), y: -100 * Math.cos(frame / 60) });
    const begin = performance.now();
    ticker.update(ticker.lastTime + 1000 / 60);
    return performance.now() - begin;
  });
  return { frame: median(frame_times), engine: median(engine_times) };
}

/** Starts and stops a project with a soft actor and 30 hard clones in the editor. */
async function heap_growth() {
  const gravity = block('physics2_set_gravity', { value: 10, dir: -90 });
  const clones = warp(repeat(30, block('mirror', { sprite: '__self' })));
  const scripts = [
    [block('start_on_click'), gravity, clones, block('physics2_set_texture', { texture_type: 'soft' })],
    [block('start_as_a_mirror', { DO: [block('physics2_enable_force', { is_enable: 'true' })] })],
  ];
  const body = program_project({ Scene: { Jelly: scripts } });
  await build_all();
  await using services = await start_test_services();
  await using browser = await chromium.launch({ executablePath: find_chromium() });
  const page = await browser.newPage();
  await open_program(page, services.url, body);
  let settled = 0;
  for (let run = 1; run <= RUNS; run++) {
    await page.evaluate(async () => {
      for (const frames of [6, 2]) {
        document.querySelector<HTMLButtonElement>('.start-button button')?.click();
        for (let i = 0; i < frames; i++) await new Promise(requestAnimationFrame);
      }
    });
    if (run === SETTLED_AFTER) settled = await heap_size(page);
  }
  return (await heap_size(page)) - settled;
}

const hard = await time_frames(100, 44, false);
const soft = await time_frames(4, 160, true);
tell('physics', 'frame with 100 rigid bodies', hard.frame);
tell('physics', "the same against the engine's step alone", hard.frame / hard.engine);
tell('physics', 'frame with 4 soft bodies', soft.frame);
tell('physics', 'heap growth', await heap_growth(), `run ${SETTLED_AFTER} to ${RUNS}`);
