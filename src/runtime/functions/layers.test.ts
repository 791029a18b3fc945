// @vitest-environment page
import { beforeEach, expect, test, vi } from 'vitest';
import { open_theatre } from '#runtime/testing/theatre.ts';
import { block, type TestBlock } from '#vorn/testing';

vi.spyOn(console, 'error').mockImplementation(() => {});
vi.useFakeTimers({ toFake: ['performance'] });
const theatre = open_theatre();
const { stage } = theatre;
beforeEach(() => {
  stage.actors.destroy_all_actors();
  for (const id of ['a', 'b', 'c', 'd']) theatre.add_actor(id);
});

/** The scene from the bottom up; the pen's drawings are the "~". */
function layers() {
  const scene = stage.data.get_internal_scene('scene');
  const holder = scene?.get_brush_target()?.id;
  return `${holder ? '' : '~'}${scene
    ?.get_actor_ids()
    .map((id) => (id === holder ? `${id}~` : id))
    .join('')}`;
}

const to = (layer: string, parts = {}) => block('set_theatre_layer', { layer, ...parts });
const with_pen = (position: string) => block('set_layer_with_pen', { position });

test.each<[string | undefined, string, TestBlock, string]>([
  [undefined, 'a', to('peak'), '~bcda'],
  [undefined, 'b', to('n', { n: 1 }), '~acbd'],
  ['b', 'd', to('bottom'), 'ab~dc'],
  ['b', 'b', to('peak'), 'ab~cd'],
  ['b', 'a', to('peak'), 'ba~cd'],
  ['b', 'b', to('next_level'), 'ba~cd'],
  [undefined, 'c', with_pen('below'), 'c~abd'],
  ['b', 'd', with_pen('below'), 'dab~c'],
  ['b', 'b', with_pen('above'), 'a~cdb'],
  ['a', 'a', with_pen('above'), '~bcda'],
  ['b', 'c', with_pen('above'), 'ab~cd'],
])('with the drawings above %s, %s moves', (holder, actor, move, expected) => {
  if (holder) stage.data.get_internal_scene('scene')?.set_brush_target(holder);
  theatre.run(actor, [move]);
  expect(layers()).toBe(expected);
});
