// @vitest-environment page
import { expect, test, vi } from 'vitest';
import { note, open_theatre, start } from '#runtime/testing/theatre.ts';
import { block, entity, repeat, type TestBlock } from '#vorn/testing';

vi.useFakeTimers({ toFake: ['performance'] });
const theatre = open_theatre();
const { stage } = theatre;

const delete_clone = block('dispose_clone');
test.each<[string, string, TestBlock[], string[]]>([
  ['clicked', 'mouse_click', [], ['board', 'self', 'own name']],
  ['clicked, which deletes it,', 'mouse_click', [delete_clone], ['board', 'self']],
  ['pressed, which deletes it,', 'mouse_down', [delete_clone], ['board', 'self']],
  ['let go of', 'mouse_up', [], ['board', 'self', 'own name']],
])(
  'a clone that is %s is heard by others under the name of its actor, and of its family by itself alone',
  (_, type, then, heard) => {
    stage.actors.destroy_all_actors();
    theatre.add_actor('mole');
    theatre.add_actor('board');
    const when = (actor: string) => block('sprite_on_tap', { actor, type });
    const mole = [
      [start, repeat(3, block('mirror', { sprite: '__self' }))],
      [when('__self'), note('self'), ...then],
      [when('mole'), note('own name')],
    ];
    theatre.begin([entity('board', [when('mole'), note('board')]), entity('mole', ...mole)]);
    theatre.pass_frames(4);
    const [clone_id = ''] = theatre.vorn.get_runtime_data().get_sprite_clones('mole');
    for (const event of ['mousedown', 'click', 'mouseup'] as const) {
      stage.events.fire(`actor:${event}`, { target_id: clone_id, data: undefined });
    }
    theatre.pass_frames(5);
    expect(theatre.noted()).toEqual(heard);
    theatre.manager.stop();
  },
);
