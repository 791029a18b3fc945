// @vitest-environment page
import { beforeEach, expect, test, vi } from 'vitest';
import { note, open_theatre, start } from '#runtime/testing/theatre.ts';
import { block, entity, type TestPart } from '#vorn/testing';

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

test.each([
  ['hears of it in each script', false, true],
  ['hears nothing of it in a warp', true, false],
])('who steps back touches no more; the other, who asks later in the frame, %s', (_, is_in_warp, is_told) => {
  const ask = note(bump('__self', DOG));
  const other_asks = note(block('bump', { sprite1: '__self', sprite2: CAT, warp: is_in_warp }));
  const other = entity(DOG, [start, other_asks, other_asks], [start, other_asks]);
  theatre.begin([entity(CAT, [start, ask, go_to(200), ask]), other]);
  theatre.pass_frames(1);
  expect(theatre.noted()).toEqual([true, false, is_told, false, is_told]);
  theatre.manager.stop();
});

test('who steps onto another feels it, also when that one has asked before', () => {
  const [ask, other_asks] = [note(bump('__self', DOG)), note(bump('__self', CAT))];
  stage.data.get_internal_actor(CAT)?.set_position(200, 0);
  theatre.begin([entity(DOG, [start, other_asks]), entity(CAT, [start, go_to(0), ask])]);
  theatre.pass_frames(1);
  expect(theatre.noted()).toEqual([false, true]);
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
