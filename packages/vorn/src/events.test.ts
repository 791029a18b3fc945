import { beforeEach, expect, test, vi } from 'vitest';
import type { CompileInput } from './compile/source_blocks.ts';
import { type Responder, ResponderType } from './registration.ts';
import type { RuntimeAction } from './run/runtime_records.ts';
import { block, entity, forever, repeat, say, type TestBlock, text } from './testing/blocks.ts';
import { compile, create_runtime, load, pass_frames, type Runtime, register } from './testing/program.ts';

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] });
});

const start = block('start_on_click');

function begin(runtime: Runtime, ...scripts: TestBlock[][]) {
  load(runtime, [entity('cat', ...scripts)]);
  runtime.manager.run();
}

function register_responder({ vorn }: Runtime, id: string, action_id: string, respond: Partial<Responder>) {
  const to_action = { namespace: '', id: action_id } as const;
  const defaults = { to_action, type: ResponderType.Action, async: false, entity_specific: false };
  vorn.get_registry().register({ namespace: '', id, respond: { ...defaults, ...respond } });
}

const frames_of = ({ said }: Runtime) => said.map(([frame]) => frame);

test('an action starts the hats whose filters it meets, in the next frame', () => {
  const runtime = create_runtime();
  runtime.vorn.get_registry().register_action_type({ namespace: '', id: 'tilt' });
  register_responder(runtime, 'on_tilt', 'tilt', { filter_arg_names: { value: 'type', sub_type: 'none' } });
  begin(
    runtime,
    [block('on_tilt', { type: 'left' }), say('left')],
    [block('on_tilt', { type: 'right' }), say('right')],
    [block('on_tilt', { type: text('left') }), say('computed')],
  );
  pass_frames(runtime, 1);
  runtime.manager.send_action({ id: 'tilt', namespace: '', value: 'left' });
  pass_frames(runtime, 3);
  expect(runtime.said).toEqual([
    [2, 'cat', 'left'],
    [2, 'cat', 'computed'],
  ]);
});

test('a swipe, which carries no sub type, starts the hat that names none', () => {
  const runtime = create_runtime();
  runtime.vorn.get_registry().register_action_type({ namespace: '', id: 'on_swipe' });
  register_responder(runtime, 'on_swipe', 'on_swipe', {
    filter_arg_names: { value: 'type', sub_type: 'none' },
    trigger_function: (actions, value, sub_type) =>
      Boolean(sub_type) && actions.some((action) => action.sub_type === sub_type && action.value === value),
  });
  begin(runtime, [block('on_swipe', { type: 'up' }), say('up')]);
  runtime.manager.send_action({ id: 'on_swipe', namespace: '', value: 'up' });
  pass_frames(runtime, 3);
  expect(frames_of(runtime)).toEqual([1]);
});

function key_runtime() {
  const runtime = create_runtime();
  const statefulness = { default_value: '', automatic_transitions: { up: '' }, use_sub_type: true };
  runtime.vorn.get_registry().register_action_type({ namespace: '', id: 'on_keydown', statefulness });
  register_responder(runtime, 'on_keydown', 'on_keydown', {
    type: ResponderType.State,
    filter_arg_names: { value: 'key_event_type', sub_type: 'key' },
  });
  const press = (value: string) =>
    runtime.manager.send_action({ id: 'on_keydown', namespace: '', value, sub_type: '32' });
  const hat = (key_event_type: string, key: string) => block('on_keydown', { key_event_type, key });
  return { runtime, press, hat };
}

test('a held key repeats its script; a released key is felt for one frame', () => {
  const { runtime, press, hat } = key_runtime();
  begin(runtime, [hat('down', '32'), say('down')], [hat('up', '32'), say('up')], [hat('down', '65'), say('other key')]);
  press('down');
  pass_frames(runtime, 2);
  press('up');
  pass_frames(runtime, 3);
  expect(runtime.said.map(([frame, , value]) => `${frame}: ${value}`)).toEqual(['1: down', '2: down', '3: up']);
  const query = { action_id: 'on_keydown', action_namespace: '', sub_type: '32' };
  expect(runtime.data.get_action_state_value(query)).toBe('');
});

test('a key pressed and released within one frame is felt as both', () => {
  const { runtime, press, hat } = key_runtime();
  begin(runtime, [hat('down', '32'), say('down')], [hat('up', '32'), say('up')]);
  for (const value of ['down', 'up', 'down', 'up']) press(value);
  pass_frames(runtime, 6);
  expect(runtime.said.map(([frame, , value]) => `${frame}: ${value}`)).toEqual([
    '1: down',
    '2: up',
    '3: down',
    '4: up',
  ]);
});

test('after "stop" a held key must be released before it works again', () => {
  const { runtime, press, hat } = key_runtime();
  begin(runtime, [hat('down', '32'), say('down'), block('stop', { scope: '0' })]);
  press('down');
  pass_frames(runtime, 3);
  press('up');
  pass_frames(runtime, 1);
  press('down');
  pass_frames(runtime, 2);
  expect(frames_of(runtime)).toEqual([1, 5]);
});

test('"stop" holds back no "when" whose moment comes later, and none in a scene that is played again', () => {
  const runtime = create_runtime();
  const { manager } = runtime;
  let wins = 0;
  register(runtime.vorn, { is_won: () => wins > 0, win: () => void wins++ });
  const stop_others = block('stop', { scope: '2' });
  load_scenes(runtime, [
    entity(
      'a',
      [start, repeat(1), stop_others, block('win'), repeat(2), stop_others],
      [block('when', { condition: block('is_won'), DO: [say('won')] })],
    ),
    entity('b'),
  ]);
  manager.run();
  manager.change_running_group('a');
  pass_frames(runtime, 6);
  manager.change_running_group('b');
  pass_frames(runtime, 1);
  manager.change_running_group('a');
  pass_frames(runtime, 2);
  expect(frames_of(runtime)).toEqual([3, 9]);
});

test('a dynamic hat is asked in every frame, with all actions and its own entity', () => {
  const runtime = create_runtime();
  runtime.vorn.get_registry().register_action_type({ namespace: '', id: 'slide' });
  const asked: [readonly RuntimeAction[], unknown, unknown, string][] = [];
  register_responder(runtime, 'on_slide', 'slide', {
    type: ResponderType.Dynamic,
    async: true,
    entity_specific: true,
    trigger_function: (...args) => asked.push(args) === 2 || asked.length === 3,
  });
  begin(runtime, [block('on_slide'), say('a'), forever(), say('never')]);
  pass_frames(runtime, 1);
  runtime.manager.send_action({ id: 'slide', namespace: '', parameters: { device: 'phone' } });
  pass_frames(runtime, 3);
  expect(asked.map(([actions]) => actions.length)).toEqual([0, 1, 0, 0]);
  expect(asked[0]?.slice(1)).toEqual([undefined, undefined, 'cat']);
  // "async" starts the second script while the first one still runs.
  expect(frames_of(runtime)).toEqual([2, 3]);
});

test('"when" is tested each frame while its body does not run', () => {
  const runtime = create_runtime();
  let is_warm = false;
  register(runtime.vorn, { is_warm: () => is_warm });
  begin(runtime, [block('when', { condition: block('is_warm'), DO: [repeat(2, say('warm'))] })]);
  pass_frames(runtime, 2);
  is_warm = true;
  pass_frames(runtime, 5);
  expect(frames_of(runtime)).toEqual([3, 4, 6, 7]);
});

test('what starts with the program, or with a scene, sets its values before the first "when" looks at them', () => {
  const runtime = create_runtime();
  let lives = 0;
  runtime.vorn.get_registry().register_action_type({ namespace: '', id: 'running_group_activated' });
  register_responder(runtime, 'on_scene', 'running_group_activated', {});
  register(runtime.vorn, { is_over: () => lives === 0, gain: () => void lives++ });
  const game_over = [block('when', { condition: block('is_over'), DO: [say('over')] })];
  begin(runtime, game_over, [start, block('gain'), forever()], [block('on_scene'), block('gain')]);
  pass_frames(runtime, 3);
  expect(runtime.said).toEqual([]);
  lives = 0;
  runtime.manager.change_running_group('second');
  runtime.manager.send_action({ id: 'running_group_activated', namespace: '' });
  pass_frames(runtime, 3);
  expect(runtime.said).toEqual([]);
  lives = 0;
  pass_frames(runtime, 1);
  expect(runtime.said).toEqual([[7, 'cat', 'over']]);
});

test('a condition that takes time starts its hat when it has its answer', async () => {
  const runtime = create_runtime();
  let answer = (_: boolean) => {};
  register(runtime.vorn, { ask: () => new Promise<boolean>((resolve) => (answer = resolve)) });
  begin(runtime, [block('when', { condition: block('ask'), DO: [say('yes'), forever()] })]);
  pass_frames(runtime, 2);
  answer(true);
  await Promise.resolve();
  pass_frames(runtime, 2);
  expect(frames_of(runtime)).toEqual([3]);
});

/** The broadcast blocks as the editor registers them. */
function register_broadcasts({ vorn, manager, data }: Runtime) {
  register(vorn, {
    send: ({ message }: { message: string }, id) => manager.broadcaster_sending_message(id, message, false),
    send_and_wait: ({ message }: { message: string }, id) => manager.broadcaster_sending_message(id, message, true),
    self_listen: ({ message }: { message: string }, id) => {
      const query = { action_id: 'broadcast', action_namespace: '', sub_type: message };
      if (data.get_action_state_value(query) === '') return false;
      manager.broadcast_responder_bind_broadcaster(id, message);
      return true;
    },
  });
}

test('a broadcast that waits goes on when all who heard it have ended', () => {
  const runtime = create_runtime();
  register_broadcasts(runtime);
  const hear = (...DO: TestBlock[]) => [block('self_listen', { message: text('hi'), DO })];
  begin(
    runtime,
    [start, block('send_and_wait', { message: 'hi' }), say('all done')],
    [start, block('send_and_wait', { message: 'nobody hears' }), say('alone')],
    hear(say('short')),
    hear(repeat(2, say('long'))),
    hear(block('stop', { scope: '1' })),
  );
  pass_frames(runtime, 8);
  expect(runtime.said.map(([frame, , value]) => `${frame}: ${value}`)).toEqual([
    '2: short',
    '2: long',
    '2: alone',
    '3: long',
    '5: all done',
  ]);
});

test('what a message starts has its turn before the loop that has sent it goes on', () => {
  const runtime = create_runtime();
  register_broadcasts(runtime);
  begin(
    runtime,
    [start, repeat(2, block('send', { message: 'hi' }), say('sent'))],
    [block('self_listen', { message: text('hi'), DO: [say('heard')] })],
  );
  pass_frames(runtime, 4);
  expect(runtime.said.map(([frame, , value]) => `${frame}: ${value}`)).toEqual([
    '1: sent',
    '2: heard',
    '2: sent',
    '3: heard',
  ]);
});

test('a message takes effect before any "when" looks, also at the start', () => {
  const runtime = create_runtime();
  register_broadcasts(runtime);
  let lives = 0;
  const changes = { gain: () => void lives++, lose: () => void lives-- };
  register(runtime.vorn, { ...changes, is_hit: () => lives === 1, is_over: () => lives === 0 });
  begin(
    runtime,
    [start, block('send', { message: 'new game' })],
    [block('when', { condition: block('is_hit'), DO: [say('hit'), block('send', { message: 'hit' })] })],
    [block('when', { condition: block('is_over'), DO: [say('over'), forever()] })],
    [block('self_listen', { message: text('new game'), DO: [block('gain')] })],
    [block('self_listen', { message: text('hit'), DO: [block('lose')] })],
  );
  pass_frames(runtime, 5);
  expect(runtime.said.map(([frame, , value]) => `${frame}: ${value}`)).toEqual(['2: hit', '3: over']);
});

test('a "when" has its turn beside the other scripts of its sprite, which may correct what it does', () => {
  const runtime = create_runtime();
  register(runtime.vorn, { is_so: () => true });
  begin(
    runtime,
    [start, forever(say('looks'))],
    [block('when', { condition: block('is_so'), DO: [say('moves')] })],
    [start, forever(say('corrects'))],
  );
  pass_frames(runtime, 2);
  expect(runtime.said.slice(2).map(([, , value]) => value)).toEqual(['looks', 'moves', 'corrects']);
});

test('a listener that is busy does not hear the message', () => {
  const runtime = create_runtime();
  register_broadcasts(runtime);
  begin(
    runtime,
    [start, repeat(4, block('send', { message: 'hi' }))],
    [block('self_listen', { message: text('hi'), DO: [say('a'), block('wait', { time: 0.02 })] })],
  );
  pass_frames(runtime, 8);
  expect(frames_of(runtime)).toEqual([2, 5]);
});

/** Each entity is a scene. */
function load_scenes(runtime: Runtime, scenes: CompileInput[]) {
  const compiled = compile(runtime, scenes);
  for (const { id, compiled_block_map, running_group_id } of compiled) {
    for (const top of Object.values(compiled_block_map))
      if (top.type !== 'start_on_click') running_group_id[top.id] = id;
  }
  runtime.manager.load(compiled);
  runtime.manager.create_singleton_entity_instances();
}

test('only scripts of the shown scene run, and leaving it ends them', () => {
  const runtime = create_runtime();
  const { manager } = runtime;
  const scripts = (name: string) => [
    [block('on_running_group_activated'), forever(say(name))],
    [start, say(`${name} starts`)],
  ];
  load_scenes(runtime, [entity('a', ...scripts('a')), entity('b', ...scripts('b'))]);
  const show = (scene: string) => {
    manager.change_running_group(scene);
    manager.send_action({ id: 'running_group_activated', namespace: '' });
  };
  runtime.events.runtime_manager.start.immediate.sub(() => show('a'));
  manager.run();
  pass_frames(runtime, 2);
  show('b');
  pass_frames(runtime, 1);
  manager.change_running_group('a');
  pass_frames(runtime, 1);
  expect(runtime.said.map(([frame, , value]) => `${frame}: ${value}`)).toEqual([
    '1: a starts',
    '1: b starts',
    '1: a',
    '2: a',
    '3: b',
  ]);
});

test('actions and states without a type have their errors', () => {
  const { manager, data, vorn } = create_runtime();
  manager.run();
  expect(() => manager.send_action({ id: 'unknown', namespace: '' })).toThrow('action received without spec');
  const query = (action_id: string) => () => data.get_action_state_value({ action_id, action_namespace: '' });
  expect(query('unknown')).toThrow('state query received without spec');
  expect(query('running_group_activated')).toThrow('state query for non stateful action');
  expect(vorn.get_registry().misconfigurations()).toEqual([]);
});
