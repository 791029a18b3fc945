// @vitest-environment page
import { beforeEach, expect, test, vi } from 'vitest';
import { get_block_xml_map } from '#blocks/definitions/block_xml.ts';
import { set_up_blocks, speak } from '#blocks/definitions/testing/small_project.ts';
import { en_US } from '#locales/en_US.ts';
import { type FieldDropdown, Plyk, Workspace } from '#plyk';
import { StageCore } from '../core/stage_core.ts';

vi.useFakeTimers({ toFake: ['performance'] });
let core: StageCore;
beforeEach(() => {
  core = new StageCore();
  for (const id of ['one', 'two', 'three']) core.scenes.load_scene(id);
  core.scenes.set_current_scene('one');
});

function pass(milliseconds: number) {
  vi.advanceTimersByTime(milliseconds);
  core.app.ticker.update(performance.now());
}

const shown = () =>
  [...core.data.scenes.values()].flatMap(({ id, container }) =>
    container.visible ? [`${id} ${Math.round(container.x)} ${Math.round(container.y)} ${container.alpha}`] : [],
  );

test.each([
  ['slide_left', 250, ['one -465 0 1', 'two 155 0 1']],
  ['bounce_down', 500, ['one 0 0 1', 'two 0 -211 1']],
  ['fade_in_out', 250, ['one 0 0 0.25', 'two 0 0 0.75']],
  ['none', 0, ['two 0 0 1']],
])('a scene comes in: %s', (type, halfway, expected) => {
  const arrived = vi.fn(() => expect(shown()).toEqual(['two 0 0 1']));
  core.scenes.set_transition_type(type);
  core.scenes.set_current_scene('two', arrived);
  pass(halfway);
  expect(shown()).toEqual(expected);
  pass(2000);
  pass(16);
  expect(arrived).toHaveBeenCalledOnce();
});

test('a scene comes from the side that the block says', () => {
  set_up_blocks();
  speak(en_US, 'en');
  const xml = Plyk.xml.text_to_dom(get_block_xml_map().get('set_scene_transition') ?? '');
  const field = Plyk.xml.dom_to_block(xml, new Workspace()).get_field('direction') as FieldDropdown;
  const starts = field.get_options().map((option) => {
    const [text, direction] = option as [string, string];
    core.scenes.set_transition_type('none');
    core.scenes.set_current_scene('one');
    core.scenes.set_transition_type(`slide_${direction}`);
    core.scenes.set_current_scene('two');
    return [text, shown()[1]];
  });
  expect(Object.fromEntries(starts)).toEqual({
    'from top': 'two 0 -900 1',
    'from bottom': 'two 0 900 1',
    'from left': 'two -620 0 1',
    'from right': 'two 620 0 1',
  });
  expect(field.get_text()).toBe('from top');
});

test('the next change does not wait for the one before, and nobody hears of that any more', () => {
  const [first, second] = [vi.fn(), vi.fn()];
  core.scenes.set_transition_type('slide_up');
  core.scenes.set_current_scene('two', first);
  pass(200);
  core.scenes.set_current_scene('three', second);
  expect(shown()).toEqual(['two 0 0 1', 'three 0 900 1']);
  pass(600);
  expect(shown()).toEqual(['three 0 0 1']);
  expect([first, second].map(({ mock }) => mock.calls.length)).toEqual([0, 1]);
});

test('a scene that goes away on its way in never arrives', () => {
  const arrived = vi.fn();
  core.scenes.set_transition_type('slide_up');
  core.scenes.set_current_scene('two', arrived);
  pass(200);
  core.scenes.destroy_scene('two');
  pass(600);
  expect(arrived).not.toHaveBeenCalled();
});

test('only a graphics card can whirl a scene', () => {
  core.scenes.set_transition_type('slide_up');
  expect(core.scenes.set_transition_type('distort')?.message).toBe('Only WEBGL support distort transition');
  core.scenes.set_current_scene('two');
  expect(shown()).toEqual(['one 0 0 1', 'two 0 900 1']);
});
