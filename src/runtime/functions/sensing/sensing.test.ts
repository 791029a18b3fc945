// @vitest-environment page
import { beforeEach, expect, test, vi } from 'vitest';
import { note, open_theatre, start } from '#runtime/testing/theatre.ts';
import { block, entity, forever, repeat, type TestBlock, type TestPart, text } from '#vorn/testing';

vi.spyOn(console, 'error').mockImplementation(() => {});
vi.useFakeTimers({ toFake: ['performance'] });
const theatre = open_theatre();
const { stage } = theatre;
stage.app.width = 600;
stage.app.height = 400;

const CAT = 'aaaaaaaa-0000-4000-8000-000000000001';
const DOG = 'aaaaaaaa-0000-4000-8000-000000000002';
beforeEach(() => {
  stage.actors.destroy_all_actors();
  Object.assign(theatre.mouse, { x: 5, y: 5 });
  theatre.add_actor(CAT, 0, 0).set_group('camp_red');
  theatre.add_actor(DOG, 15, 0).set_group('camp_red');
});

const bump = (sprite1: string, sprite2: string) => block('bump', { sprite1, sprite2 });
const go_to = (x: number) => block('self_move_to', { x, y: 0 });

test.each<[string, TestPart, unknown]>([
  ['another actor', bump('__self', DOG), true],
  ['itself', bump('__self', CAT), false],
  ['somebody of its camp', bump('camp_red', 'camp_red'), true],
  ['somebody of an empty camp', bump('__self', 'camp_blue'), false],
  ['the pointer', bump('__self', '__mouse'), true],
  ['an edge', bump('__self', '__edge'), false],
])('an actor asks whether it touches %s', (_, question, answer) => {
  expect(theatre.run(CAT, [note(question)])).toEqual([answer]);
});

test.each([
  ['__edge', true],
  ['__edge_right', true],
  ['__edge_left', false],
])('an actor at the right side touches %s: %s', (edge, answer) => {
  expect(theatre.run(CAT, [go_to(295), note(bump('__self', edge))])).toEqual([answer]);
});

test.each([
  ['0', true],
  ['4', true],
  ['1', false],
])('an actor that has left on the right is beyond boundary %s: %s', (boundary, answer) => {
  expect(theatre.run(CAT, [go_to(400), note(block('self_out_of_boundary', { boundary }))])).toEqual([answer]);
});

const ask_for = (sprite2: string, block_id: string, warp = false) =>
  note(block('bump', { sprite1: '__self', sprite2, block_id, warp }));

const comes_and = (...parts: TestBlock[]) => [go_to(0), ask_for(DOG, 'b'), ...parts];
test.each<[string, TestBlock[], boolean[]]>([
  ['feels one that comes and stays', comes_and(), [false, false, true, true, true]],
  ['hears once of one that has come and gone', comes_and(go_to(200)), [false, false, true, true, false]],
  ['hears once of one that has come and hidden', comes_and(block('self_disappear')), [false, false, true, true, false]],
  [
    'hears each time of one that keeps coming',
    [forever(...comes_and(go_to(200)))],
    [false, false, true, true, true, true, true],
  ],
  [
    'feels one that passes, which feels nothing once gone',
    [go_to(0), repeat(1), go_to(200), ask_for(DOG, 'b')],
    [false, false, true, false, false],
  ],
])('who asks first in a frame %s', (_, cat, answers) => {
  stage.data.get_internal_actor(CAT)?.set_position(200, 0);
  theatre.begin([entity(DOG, [start, forever(ask_for(CAT, 'a'))]), entity(CAT, [start, repeat(1), ...cat])]);
  theatre.pass_frames(4);
  expect(theatre.noted()).toEqual(answers);
  theatre.manager.stop();
});

test('who steps back touches no more; each question of the other hears of it, but not in a warp', () => {
  stage.data.get_internal_actor(CAT)?.set_position(200, 0);
  const questions = [ask_for(CAT, 'a'), ask_for(CAT, 'c'), ask_for(CAT, 'd', true)];
  theatre.begin([
    entity(DOG, [start, forever(...questions)]),
    entity(CAT, [start, repeat(1), ...comes_and(go_to(200), ask_for(DOG, 'b'))]),
  ]);
  theatre.pass_frames(3);
  expect(theatre.noted()).toEqual([false, false, false, false, false, false, true, false, true, true, false]);
  theatre.manager.stop();
});

test('who asks much later does not hear of a touch', () => {
  theatre.begin([entity(CAT, [start, ...comes_and(go_to(200))]), entity(DOG, [start, repeat(20), ask_for(CAT, 'a')])]);
  theatre.pass_frames(25);
  expect(theatre.noted()).toEqual([true, false]);
  theatre.manager.stop();
});

test('an actor hears of a clone that has deleted itself on touching it, and of nothing in the next run', () => {
  const shot = block('start_as_a_mirror', { DO: [go_to(0), ask_for(DOG, 'b'), block('dispose_clone')] });
  stage.data.get_internal_actor(CAT)?.set_position(200, 0);
  const dog = entity(DOG, [start, forever(ask_for(CAT, 'a'))]);
  const shoot = (frames: number) => {
    theatre.begin([dog, entity(CAT, [start, block('mirror', { sprite: '__self' })], [shot])]);
    theatre.pass_frames(frames);
    return theatre.noted();
  };
  expect(shoot(3)).toEqual([false, true, true, false]);
  expect(shoot(1)).toEqual([false, true]);
  theatre.begin([dog]);
  theatre.pass_frames(1);
  expect(theatre.noted()).toEqual([false]);
  theatre.manager.stop();
});

test('who has rested in another that feels it, and jumps, is free at once', () => {
  const ask = ask_for(DOG, 'b');
  const floor = entity(DOG, [start, forever(bump('__self', CAT))]);
  theatre.begin([entity(CAT, [start, ask, repeat(1), go_to(200), ask]), floor]);
  theatre.pass_frames(2);
  expect(theatre.noted()).toEqual([true, false]);
  theatre.manager.stop();
});

test.each<[string, TestBlock[], number]>([
  ['stays hears of both', [], 2],
  ['bounces back hears of one', [block('self_go_forward', { steps: 100 })], 1],
])('who is hit by two at once and %s', (_, parts, count) => {
  const BIRD = 'aaaaaaaa-0000-4000-8000-000000000004';
  theatre.add_actor(BIRD).set_group('camp_red');
  stage.data.get_internal_actor(CAT)?.set_group('camp_red');
  for (const id of [CAT, BIRD]) stage.data.get_internal_actor(id)?.set_position(200, 0);
  const is_hit = block('controls_if', { IF0: bump('__self', 'camp_red'), DO0: [note('hit'), ...parts] });
  const comes = [repeat(1), go_to(0), bump('__self', DOG), go_to(200)];
  theatre.begin([entity(DOG, [start, forever(is_hit)]), ...[CAT, BIRD].map((id) => entity(id, [start, ...comes]))]);
  theatre.pass_frames(4);
  expect(theatre.noted()).toHaveLength(count);
  theatre.manager.stop();
});

test.each<[string, TestBlock, number]>([
  ['goes home', go_to(-200), 1],
  ['goes home, from where it had come by two steps as long', go_to(-80), 1],
  ['is thrown back', go_to(-90), 1],
  ['hides', block('self_disappear'), 1],
  ['steps back from a wall', go_to(-30), 0],
  ['goes on beside a wall by steps as long', block('self_move_to', { x: -40, y: 40 }), 0],
])('who touches another and %s: its next script hears of it %#', (_, leave, count) => {
  stage.data.get_internal_actor(CAT)?.set_position(-40, 0);
  const moves = [start, repeat(1), go_to(0), block('controls_if', { IF0: bump('__self', DOG), DO0: [leave] })];
  theatre.begin([entity(CAT, moves, [start, forever(ask_for(DOG, 'b'))])]);
  theatre.pass_frames(4);
  expect(theatre.noted().filter(Boolean)).toHaveLength(count);
  theatre.manager.stop();
});

test('each script of who catches another hears of it, though a message has sent that one elsewhere', () => {
  stage.data.get_internal_actor(CAT)?.set_position(-20, 0);
  const message = text('caught');
  const catches = block('controls_if', { IF0: bump('__self', DOG), DO0: [block('self_broadcast', { message })] });
  theatre.begin([
    entity(CAT, [start, forever(ask_for(DOG, 'b'))], [start, repeat(1), go_to(0), catches]),
    entity(DOG, [block('self_listen', { message }), go_to(200)]),
  ]);
  theatre.pass_frames(6);
  expect(theatre.noted().filter(Boolean)).toHaveLength(1);
  theatre.manager.stop();
});

test('a third one hears once of a touch that both have felt', () => {
  const BIRD = 'aaaaaaaa-0000-4000-8000-000000000005';
  theatre.add_actor(BIRD, 100, 100);
  stage.data.get_internal_actor(CAT)?.set_position(200, 0);
  const judge = [start, forever(note(block('bump', { sprite1: CAT, sprite2: DOG, block_id: 'j' })))];
  const cat = [start, repeat(1), go_to(0), bump('__self', DOG)];
  const dog = [start, forever(block('controls_if', { IF0: bump('__self', CAT), DO0: [block('self_disappear')] }))];
  theatre.begin([entity(BIRD, judge), entity(CAT, cat), entity(DOG, dog)]);
  theatre.pass_frames(6);
  expect(theatre.noted().filter(Boolean)).toHaveLength(1);
  theatre.manager.stop();
});

test('a third one that walks hears of each of two that were hit at once', () => {
  const [BIRD, JUDGE] = ['aaaaaaaa-0000-4000-8000-000000000006', 'aaaaaaaa-0000-4000-8000-000000000007'];
  theatre.add_actor(BIRD, -15, 0).set_group('camp_blue');
  theatre.add_actor(JUDGE, 100, 100);
  stage.data.get_internal_actor(DOG)?.set_group('camp_blue');
  stage.data.get_internal_actor(CAT)?.set_position(200, 0);
  const is_hit = note(block('bump', { sprite1: CAT, sprite2: 'camp_blue', block_id: 'j' }));
  const hide = block('controls_if', { IF0: bump('__self', CAT), DO0: [block('self_disappear')] });
  theatre.begin([
    entity(JUDGE, [start, forever(is_hit, block('self_go_forward', { steps: 1 }))]),
    entity(CAT, [start, repeat(1), go_to(0)]),
    ...[DOG, BIRD].map((id) => entity(id, [start, forever(hide)])),
  ]);
  theatre.pass_frames(6);
  expect(theatre.noted().filter(Boolean)).toHaveLength(2);
  theatre.manager.stop();
});

test('in a scene that no longer shows nobody touches anything', () => {
  stage.scenes.load_scene('next');
  stage.scenes.set_current_scene('next');
  const questions = [DOG, '__edge', '__mouse'].map((other) => note(bump('__self', other)));
  expect(theatre.run(CAT, [go_to(0), ...questions, go_to(295), note(bump('__self', '__edge'))])).not.toContain(true);
  stage.scenes.set_current_scene('scene');
  expect(theatre.run(CAT, [go_to(0), ...questions])).toContain(true);
});

test('who flees from two that caught it at once has been caught once', () => {
  const BIRD = 'aaaaaaaa-0000-4000-8000-000000000003';
  theatre.add_actor(BIRD, -15, 0).set_group('camp_blue');
  stage.data.get_internal_actor(DOG)?.set_group('camp_blue');
  const hunter = (id: string) => {
    const walk = block('self_change_coordinate', { coordinary: 'x', increase: 'increase', value: 1 });
    return entity(id, [start, forever(block('bump', { sprite1: '__self', sprite2: CAT }), walk)]);
  };
  const flee = block('controls_if', { IF0: bump('__self', 'camp_blue'), DO0: [note('caught'), go_to(200)] });
  theatre.begin([hunter(DOG), hunter(BIRD), entity(CAT, [start, forever(flee)])]);
  theatre.pass_frames(5);
  expect(theatre.noted()).toEqual(['caught']);
  theatre.manager.stop();
});

test.each<[string, TestPart, unknown]>([
  ['its x', block('get_3', { sprite: '__self', attribute: '0' }), 0],
  ['the direction of another', block('get_3', { sprite: DOG, attribute: '3' }), 57.3],
  ['how transparent one is that hides', block('get_3', { sprite: DOG, attribute: '8' }), 100],
  ['what nobody has', block('get_3', { sprite: DOG, attribute: '15' }), Number.NaN],
  ['the distance to another', block('self_distance_to', { sprite: DOG }), 15],
  ['the distance to nobody', block('self_distance_to', { sprite: 'gone' }), Number.NaN],
])('an actor asks for %s', (_, question, answer) => {
  const dog = stage.data.get_internal_actor(DOG);
  dog?.set_rotation(1);
  dog?.set_visible(false);
  expect(theatre.run(CAT, [note(question)])).toEqual([answer]);
});

test('keys of the keypad are digits; a key that programs do not know says nothing', () => {
  stage.scenes.set_current_scene('scene');
  const on_key = (key: string) => [block('on_keydown', { key_event_type: 'down', key }), note(key)];
  theatre.begin([entity(CAT, on_key('55'), on_key('any'), on_key('65'))]);
  const press = (keyCode: number) => {
    document.body.dispatchEvent(Object.assign(new Event('keydown'), { keyCode }));
    theatre.pass_frames(2);
    document.body.dispatchEvent(Object.assign(new Event('keyup'), { keyCode }));
    theatre.pass_frames(2);
    // A script keeps starting over while its key is held.
    return [...new Set(theatre.noted())];
  };
  expect(press(112)).toEqual([]);
  expect(press(103)).toEqual(['55', 'any']);
  theatre.manager.stop();
});

test('a key that is typed into a text field is not for the program', () => {
  const on_key = [block('on_keydown', { key_event_type: 'down', key: '65' }), note('a')];
  const field = document.body.appendChild(document.createElement('input'));
  theatre.begin([entity(CAT, on_key)]);
  const press = (where: HTMLElement) => {
    for (const name of ['keydown', 'keyup']) {
      where.dispatchEvent(Object.assign(new Event(name, { bubbles: true }), { keyCode: 65 }));
    }
    theatre.pass_frames(4);
    return theatre.noted();
  };
  expect(press(field)).toEqual([]);
  expect(press(document.body)).toEqual(['a']);
  field.remove();
  theatre.manager.stop();
});

test('a key is no longer held when the user has gone to another window', () => {
  const is_up = block('check_key', { key: '39', key_event_type: 'up' });
  theatre.begin([entity(CAT, [start, block('wait_until', { condition: is_up }), note('up')])]);
  document.body.dispatchEvent(Object.assign(new Event('keydown'), { keyCode: 39 }));
  theatre.pass_frames(3);
  expect(theatre.noted()).toEqual([]);
  window.dispatchEvent(new Event('blur'));
  theatre.pass_frames(3);
  expect(theatre.noted()).toEqual(['up']);
  theatre.manager.stop();
});

test('an older block tells whether an actor is hidden', () => {
  const is_hidden = (actor: string) => note(block('check_hidden', { actor }));
  expect(theatre.run(CAT, [block('self_disappear'), is_hidden('__self'), is_hidden(DOG)])).toEqual([true, false]);
});

test('a click counts for one frame, and never for the next run', () => {
  const script = [
    [block('sprite_on_tap', { actor: '__self', type: 'mouse_click' }), note('clicked')],
    [start, note('started')],
    [start, block('wait_until', { condition: block('mouse_down', { mouse_event_type: 'click' }) }), note('went on')],
  ];
  const click = () => {
    stage.events.fire('actor:click', { target_id: CAT, data: undefined });
    stage.events.fire('stage:click', { target_id: '', data: { position: { x: 0, y: 0 } } });
  };
  theatre.begin([entity(CAT, ...script)]);
  theatre.pass_frames(1);
  click();
  theatre.pass_frames(5);
  expect(theatre.noted()).toEqual(['started', 'clicked', 'went on']);
  click();
  theatre.begin([entity(CAT, ...script)]);
  theatre.pass_frames(5);
  expect(theatre.noted()).toEqual(['started']);
  theatre.manager.stop();
});
