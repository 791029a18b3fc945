// @vitest-environment page
import { beforeEach, expect, test, vi } from 'vitest';
import { note, open_theatre, start } from '#runtime/testing/theatre.ts';
import { block, entity, repeat, type TestPart } from '#vorn/testing';

vi.spyOn(console, 'error').mockImplementation(() => {});
vi.useFakeTimers({ toFake: ['performance'] });
const theatre = open_theatre();
const { stage } = theatre;
const layers = () => stage.actors.get_actor_ids();
let cat: ReturnType<typeof theatre.add_actor>;
beforeEach(() => {
  stage.actors.destroy_all_actors();
  cat = theatre.add_actor('cat', 10, 0);
  theatre.add_actor('moon');
});

const as_clone = block('start_as_a_mirror');
const mirror = block('mirror', { sprite: '__self' });
const index = block('get_current_clone_index');
const x_of = (number: TestPart) =>
  block('get_clone_index_property', { sprite: '__self', index: number, attribute: '0' });
const is_second = block('logic_compare', { A: index, OP: 'EQ', B: 2 });

/** Three clones, each further right than the one before; the second one goes. */
function make_three() {
  const move = block('self_change_coordinate', { coordinary: 'x', increase: 'increase', value: index });
  const leave = block('controls_if', { IF0: is_second, DO0: [block('dispose_clone')] });
  return [
    [start, repeat(3, mirror), block('wait', { time: 0.1 }), note(block('get_clone_num', { sprite: '__self' }))],
    [as_clone, move, leave],
  ];
}

test('a clone that goes keeps its number, and the others theirs', () => {
  const [script = [], clone_script = []] = make_three();
  theatre.begin([entity('cat', [...script, note(x_of(0)), note(x_of(3)), note(x_of(2))], clone_script)]);
  theatre.pass_frames(20);
  expect(theatre.noted()).toEqual([2, 10, 13]);
  expect(theatre.error_id()).toBe('clone_entity_not_exist');
});

test('each new clone lies above the one before it, all below the next actor', () => {
  const [script = [], clone_script = []] = make_three();
  theatre.begin([entity('cat', script, clone_script)]);
  theatre.pass_frames(20);
  const places = layers().map((id) => stage.data.get_internal_actor(id)?.get_position().x);
  expect(places).toEqual([10, 11, 13, 0]);
  theatre.manager.stop();
});

test.each(['cat', 'scene'])('the %s, which is no clone, has the clone number 0', (id) => {
  expect(theatre.run(id, [note(index)])).toEqual([0]);
});

test('a clone cannot clone itself', () => {
  theatre.begin([entity('cat', [start, mirror], [as_clone, mirror])]);
  theatre.pass_frames(5);
  expect(theatre.error_id()).toBe('clone_body_clone_itself');
});

test('when the scene starts again, an actor clones itself once more, and its clones do not', () => {
  theatre.begin([entity('cat', [block('on_running_group_activated'), mirror], [as_clone])]);
  for (const count of [1, 2]) {
    theatre.manager.send_action({ id: 'running_group_activated', namespace: '' });
    theatre.pass_frames(3);
    expect(layers().filter((id) => id.startsWith('_clone_'))).toHaveLength(count);
  }
  theatre.manager.stop();
});

test('a clone without a place of its own stands at 0', () => {
  theatre.begin([entity('cat', [start, block('clone', { sprite: 'cat', x: block('text', { TEXT: 'abc' }), y: 50 })])]);
  theatre.pass_frames(3);
  const [clone_id = ''] = layers().filter((id) => id.startsWith('_clone_'));
  expect(stage.data.get_internal_actor(clone_id)?.get_position()).toEqual({ x: 0, y: 50 });
  expect(cat.get_position()).toEqual({ x: 10, y: 0 });
  theatre.manager.stop();
});
