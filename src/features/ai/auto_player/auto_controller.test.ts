/*
 * Tests the learning of AutoController against a fake host instead of the editor. set_up gives the
 * controller a small model, and its start function makes the calls that the editor and the
 * program's blocks would make for one play. The fake restart and stop call end_run, which closes
 * the circle from one generation to the next. Chance is seeded and time is faked, so that learning
 * and timers can be followed.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { NO_ACTION } from '../blocks/auto_player_blocks.ts';
import { MlModelManager } from '../models/ml_model_manager.ts';
import { seed_random } from '../testing/seed_random.ts';
import { AutoController, type LearningAlgorithm } from './auto_controller.ts';

// The error's message becomes the bare id, which the last test compares.
vi.mock('#runtime/functions/domain_error.ts', () => ({ domain_error: (id: string) => new Error(id) }));

beforeEach(() => {
  seed_random(1);
  vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

/** A controller, and an editor that starts and stops its game. */
function set_up(count: number, algorithm: LearningAlgorithm = 'evolution') {
  const models = new MlModelManager();
  models.load({ m: { id: 'm', name: 'Pilot' } });
  // restart and stop name the controller that is declared further down. That works because they
  // are first called after it exists.
  const host = {
    models,
    is_quick_mode: vi.fn(() => false),
    show_panel: vi.fn(),
    update_panel: vi.fn(),
    restart: vi.fn(() => controller.end_run({ is_restart: true })),
    stop: vi.fn(() => controller.end_run({ is_restart: false })),
    without_marking: vi.fn((change: () => void) => change()),
  };
  const controller: AutoController = new AutoController(host);
  // Two inputs for the two features of fly, four hidden neurons, and two outputs for the two
  // actions set in start.
  controller.init_model('m', [2, 4, 2]);
  const actors = Array.from({ length: count }, (_, index) => `actor ${index}`);
  // The order counts: use_model loads the model, and both calls after it need a loaded one. After
  // a restart, reset keeps the model and use_model hands out the networks of the next generation.
  function start() {
    controller.reset();
    controller.use_model(actors, 'm', algorithm);
    controller.set_actions(['flap', NO_ACTION]);
    controller.prepare_for_train_save_and_restart(algorithm, 'm');
  }
  return { controller, host, models, actors, start };
}

/** The frames for which an actor gets through the gaps of a wall that comes every 30 frames. */
function fly(controller: AutoController, actor: string) {
  let [y, speed, frame] = [0, 0, 0];
  for (; frame < 600; frame++) {
    // The gap stays put for 30 frames and then jumps: about 101 for frames 0 to 29 (120 · sin 1),
    // about -34 for frames 30 to 59 (120 · sin 6).
    const gap = 120 * Math.sin(5 * Math.floor(frame / 30) + 1);
    controller.set_feature([(y - gap) / 50, speed / 10], actor);
    speed = controller.make_decision(actor) === 'flap' ? 12 : speed - 2;
    y += speed;
    // The wall stands in the last three frames of each 30, and the actor has to be within 70 of
    // the gap then. Leaving the field at 300 ends the flight at any time.
    if (Math.abs(y) > 300 || (frame % 30 > 26 && Math.abs(y - gap) > 70)) break;
  }
  return frame;
}

test('a flock gets better at its game from generation to generation, in most runs', () => {
  const has_tripled = () => {
    const { controller, actors, start } = set_up(20);
    const best = Array.from({ length: 20 }, () => {
      start();
      const scores = actors.map((actor) => fly(controller, actor));
      // All fly before the first score is recorded, because the twentieth score restarts the game
      // and empties the controller's list of actors.
      for (const [index, actor] of actors.entries()) controller.record_score(actor, scores[index] ?? 0);
      return Math.max(...scores);
    });
    // The best of generations 16 to 20 is compared with the best of the first.
    return Math.max(...best.slice(15)) >= 3 * (best[0] ?? 0);
  };
  // Evolution depends on chance and may get stuck, so five of nine attempts are enough.
  expect(Array.from({ length: 9 }, has_tripled).filter(Boolean).length).toBeGreaterThan(4);
});

test('"optimize and stop" saves the generation, and a saved model goes on from there', () => {
  const { controller, host, models, actors, start } = set_up(5);
  start();
  controller.kill_all_actors_and_stop();
  // In evolution the deaths alone do not end the generation; the fifth score does. The best is
  // then 4, reached in generation 1.
  for (const [score, actor] of actors.entries()) controller.record_score(actor, score);
  expect([host.stop.mock.calls.length, host.restart.mock.calls.length]).toEqual([1, 0]);
  // The trip through JSON stands for saving and opening the project. The stop has cleared
  // is_auto_restart, so start reads the model from these records.
  models.load(JSON.parse(JSON.stringify(models.get_saved())));
  start();
  expect(host.show_panel).toHaveBeenLastCalledWith(expect.objectContaining({ generation: 2, best: [1, 4] }));
});

test('a best score saved as null is beaten by a negative one', () => {
  const { controller, models, actors, start } = set_up(5);
  // JSON has no infinite numbers and writes them as null, so a best score can come back like this.
  models.load({ m: { ...models.get_model('m'), generation_num: 3, best_generation: [0, null] } });
  start();
  for (const actor of actors) controller.record_score(actor, -7);
  expect(models.get_model('m')).toMatchObject({ generation_num: 4, best_generation: [3, -7] });
});

test('in quick mode the last actor has a second, and its end does not reach into the next generation', () => {
  const { controller, host, start } = set_up(2);
  host.is_quick_mode.mockReturnValue(true);
  start();
  controller.kill_actor('actor 0');
  vi.advanceTimersByTime(1000);
  expect(controller.actor_is_dead('actor 1')).toBe(true);
  start();
  controller.kill_actor('actor 0');
  // The actor's last second is running here; end_run has to clear that timer, or it would kill an
  // actor of the next play.
  host.restart();
  start();
  vi.advanceTimersByTime(1000);
  expect(controller.actor_is_dead('actor 1')).toBe(false);
});

test('a supervised actor imitates what was recorded', () => {
  const { controller, models, start } = set_up(1, 'backPropagation');
  start();
  for (let i = 0; i < 60; i++) {
    // Even steps show height -3 with "flap", odd ones height 3 with no action, 30 of each.
    controller.set_feature([i % 2 ? 3 : -3, 0], 'actor 0');
    controller.record_features_for_action(i % 2 ? NO_ACTION : 'flap', 'actor 0');
    vi.advanceTimersByTime(50);
  }
  // The only actor's death ends the play, and the network is trained on the recording before the
  // restart.
  controller.kill_actor('actor 0');
  start();
  const decisions = [-3, 3].map((height) => {
    controller.set_feature([height, 0], 'actor 0');
    return controller.make_decision('actor 0');
  });
  expect([decisions, models.get_model('m')?.total_iter_num]).toEqual([['flap', NO_ACTION], 500]);
});

test.each<[string, (controller: AutoController) => unknown]>([
  ['cant_set_ai_actor_repeatedly', (one) => one.use_model(['other'], 'm', 'evolution')],
  ['ai_actor_is_not_matched', (one) => one.check_ai_actor('other', false)],
  ['output_neuron_incorrect', (one) => one.set_actions(['flap'])],
  ['input_neuron_incorrect', (one) => one.set_feature([1], 'actor 0')],
  ['havent_set_features', (one) => one.make_decision('actor 0')],
  ['no_model_for_the_actor', (one) => one.kill_actor('other')],
  ['should_use_evolution', (one) => one.prepare_for_train_save_and_restart('backPropagation', 'm')],
])('auto_player_%s', (id, act) => {
  // A valid play in evolution with five actors, in which each case breaks one rule. One action for
  // two outputs is an example, or a decision before any features are set.
  const { controller, start } = set_up(5);
  start();
  expect(() => act(controller)).toThrow(`auto_player_${id}`);
});
