// @vitest-environment page
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { open_project } from '#document/testing/open_project.ts';
import { build_run_lookups } from '#runtime/control/run_lookups.ts';
import { note, open_theatre, start } from '#runtime/testing/theatre.ts';
import { block, entity, type TestBlock, type TestPart, text } from '#vorn/testing';

vi.spyOn(console, 'error').mockImplementation(() => {});
vi.useFakeTimers({ toFake: ['performance'] });
const theatre = open_theatre();
const { stage } = theatre;
let cat: ReturnType<typeof theatre.add_actor>;
beforeEach(() => {
  stage.actors.destroy_all_actors();
  cat = theatre.add_actor('cat');
});

const property = (attribute: string) => block('get_3', { sprite: '__self', attribute });

const project = structuredClone(open_project());
const styles = ['square', 'second', 'third'].map((id) => ({ id, name: `${id} look`, url: '' }));
Object.assign(project.theatre, {
  scenes_order: [],
  scenes: {},
  groups: {},
  styles: Object.fromEntries(styles.map((style) => [style.id, style])),
  actors: { cat: { id: 'cat', name: 'Cat', styles: styles.map(({ id }) => id) } },
});
open_project(project);
build_run_lookups(project);

const by_number = (index: TestPart) => block('set_costume', { index });
const picked = (style_id: string) => by_number(block('get_current_costume', { style_id }));

test.each<[string, TestBlock, number | string]>([
  ['number 2', by_number(2), 2],
  ['number 0, the one before the first', by_number(0), 3],
  ['number -2', by_number(-2), 1],
  ['a name with blanks around it', by_number(text(' third look ')), 3],
  ['the text "2", which is no name of a style', by_number(text('2')), 1],
  ['a style picked from the menu', picked('second'), 2],
  ['a style that is gone', picked('gone'), 'set_costume'],
  ['the one before', block('self_prev_next_style', { prev_or_next: 'prev' }), 3],
])('an actor shows its style by %s', (_, change, expected) => {
  for (const { id } of styles) cat.add_style({ style_id: id, texture_id: 'square', pivot: { x: 0, y: 0 } });
  expect([theatre.run('cat', [change, note(property('2'))])].flat()).toEqual([expected]);
});

test('a background that a program shows has its own fit and centre, not those of the one before', () => {
  const background = stage.data.get_internal_scene('scene')?.background;
  background?.set_texture('square', { pivot: { x: 5, y: 5 }, adaption: undefined });
  theatre.run('scene', [picked('square')]);
  const { pivot, scale } = background?.sprite.tileTransform ?? {};
  expect([pivot?.x, scale?.y]).toEqual([10, stage.app.height / 20]);
});

const effect = (scope: string, val: number) => block('self_set_effect_2', { scope, val });
const change = (scope: string, increase: string, steps: number) =>
  block('self_change_effect_3', { scope, increase, steps });

test.each<[string, TestBlock[], string, number]>([
  ['transparency beyond all', [effect('1', 150)], '8', 100],
  ['less transparency', [effect('1', 50), change('1', 'decrease', 20)], '8', 30],
  ['brightness 0', [effect('2', 0)], '9', 0],
  ['more grey than there is', [effect('6', 150)], '13', 100],
  ['less grey', [effect('6', 50), change('6', 'decrease', 20)], '13', 30],
  ['twists up to 100', [change('5', 'increase', 60), change('5', 'increase', 60)], '12', 100],
  ['cells no larger than its image', [effect('3', 500)], '10', 20],
  ['cells that grow by half a pixel', Array(6).fill(change('3', 'increase', 0.5)), '10', 3],
  ['no cells any more', [effect('3', 10), change('3', 'decrease', 10)], '10', 0],
  ['characters too small to read', [effect('7', 0.5)], '14', 0],
  ['nothing after all is cleared', [effect('0', 90), effect('1', 90), block('self_clear_effects')], '7', 0],
])('an actor gets %s', (_, script, attribute, expected) => {
  vi.spyOn(stage.app, 'is_webgl').mockReturnValue(true);
  expect(theatre.run('cat', [...script, note(property(attribute))])).toEqual([expected]);
});

test('cells that a program takes back in small steps leave no trace in the image', () => {
  vi.spyOn(stage.app, 'is_webgl').mockReturnValue(true);
  theatre.run('cat', [effect('3', 1), ...Array(10).fill(change('3', 'decrease', 0.1))]);
  expect(cat.sprite.filters?.some(({ enabled }) => enabled)).toBe(false);
});

test('without a graphics card an effect says so, and transparency still works', () => {
  vi.spyOn(stage.app, 'is_webgl').mockReturnValue(false);
  expect(theatre.run('cat', [effect('1', 50), effect('0', 50)])).toBe('do_not_support_effect');
  expect(cat.get_alpha()).toBe(0.5);
});

test('a script waits while its actor fades in, but not for one that shows already', () => {
  const appear = block('self_gradually_show_hide', { is_show: 'show', time: 0.16 });
  cat.set_alpha(0.5);
  cat.set_visible(false);
  theatre.begin([entity('cat', [start, appear, note('seen'), appear, note('at once')])]);
  theatre.pass_frames(6);
  expect(cat.get_alpha()).toBeCloseTo(0.75);
  expect(theatre.noted()).toEqual([]);
  theatre.pass_frames(6);
  expect(cat.get_alpha()).toBe(1);
  expect(theatre.noted()).toEqual(['seen', 'at once']);
  theatre.manager.stop();
});

test('an actor that hides is let go of', () => {
  cat.set_draggable(true);
  const released = vi.fn();
  stage.events.add_listener('break', released);
  theatre.run('cat', [block('set_entity_show_hide', { sprite: 'cat', type: 'hide' })]);
  expect([cat.get_visible(), released.mock.calls]).toEqual([false, [['cat']]]);
  expect(theatre.run('cat', [block('set_entity_show_hide', { sprite: 'gone', type: 'hide' })])).toBe(
    'set_entity_show_hide',
  );
});

test('one side of an actor grows', () => {
  const grow = block('add_width_height_scale_2', { type: 'width', increase: 'decrease', value: 30 });
  expect(
    theatre.run('cat', [block('set_scale', { scale: 50 }), grow, note(property('16')), note(property('17'))]),
  ).toEqual([20, 50]);
});

test('on iOS a program that sets or reads the ASCII effect goes on, with a notice each time', () => {
  const agent = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 (iPhone; CPU iPhone OS 17_0)');
  const dispatch = vi.spyOn(app_store, 'dispatch');
  onTestFinished(() => {
    agent.mockRestore();
    dispatch.mockRestore();
  });
  const set_ascii = block('self_set_effect_2', { scope: '7', val: 5 });
  expect(theatre.run('cat', [set_ascii, note(property('14'))])).toEqual([Number.NaN]);
  const notice = expect.objectContaining({ payload: expect.objectContaining({ type: 'error' }) });
  expect(dispatch.mock.calls).toEqual([[notice], [notice]]);
});
