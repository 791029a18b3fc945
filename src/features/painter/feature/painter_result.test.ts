import { beforeEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { round2 } from '#app/utils/numbers.ts';
import { fallback_style_image } from '#assets/resources/default_resource_images.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { get_style_data_url, remove_style_urls } from '#assets/resources/style_url_registry.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { delete_actor } from '#document/entities/actors.ts';
import { new_scene_record } from '#document/entities/new_records.ts';
import { delete_scene } from '#document/entities/scenes.ts';
import { register_style_image } from '#document/entities/style_images.ts';
import { open_document } from '#document/open_document.ts';
import type { ActorRecord, StyleRecord } from '#document/project_document.ts';
import { MASCOT, open_project } from '#document/testing/open_project.ts';
import { image, images_can_load } from '#document/testing/page_images.ts';
import { action_set_painter_state, PainterProjectType } from '#features/painter/painter_state.ts';
import type { PainterData, PainterStyle } from '../painter_data.ts';
import { get_painter_data } from './build_painter_data.ts';
import { add_drawing, apply_painter_result } from './painter_result.ts';

const mascot = () => open_document().theatre.actors[MASCOT];
const images_of = (actor?: ActorRecord) => actor?.styles.map(get_style_data_url);

/** The mascot's costumes as the paint editor gives them back unchanged. */
function painted(): PainterData {
  app_store.dispatch(action_set_painter_state({ current_entity: MASCOT }));
  return get_painter_data();
}

/** Of the mascot's costumes, in hundredths of a pixel at most. */
function centers() {
  const { styles } = open_document().theatre;
  return (mascot()?.styles ?? []).map((id) => {
    const { x = 0, y = 0 } = styles[id]?.rotate_center ?? {};
    return [round2(x), round2(y)];
  });
}

beforeEach(() => {
  images_can_load();
  open_project();
  for (const id of mascot()?.styles ?? []) register_style_image(id, image(id));
});

test('a costume that was not painted on is not written again', async () => {
  const edit_style = vi.spyOn(project_doc_ops.style, 'edit_style');
  const result = painted();
  const style_order = result.style_order.toReversed();
  await apply_painter_result({ ...result, style_order }, result);
  expect(edit_style).not.toHaveBeenCalled();
  expect(mascot()?.styles).toEqual(style_order);
});

test('painted, new and removed costumes reach the actor, and each image goes up once', async () => {
  const upload = vi.spyOn(get_resource_manager(), 'save_to_cdn').mockResolvedValue('');
  const result = painted();
  const [first = '', second = '', ...others] = result.style_order;
  const position = { x: 1, y: 1 };
  await apply_painter_result(
    {
      ...result,
      style_order: [first, 'new 1', 'new 2', ...others],
      painter_styles: {
        ...result.painter_styles,
        [first]: { id: first, url: image('painted'), position, adaptive: true },
        'new 1': { id: 'new 1', url: image('n1'), position, adaptive: true },
        'new 2': { id: 'new 2', url: image('n2'), position, adaptive: true },
      },
    },
    result,
  );
  const { styles } = open_document().theatre;
  expect(mascot()?.styles).toEqual([first, 'new 1', 'new 2', ...others]);
  expect(styles[second]).toBeUndefined();
  expect(styles[first]).toMatchObject({ name: 'Velmora(1)', adaptive: true, url: '' });
  expect([styles['new 1']?.name, styles['new 2']?.name]).toEqual(['Velmora', 'Velmora(6)']);
  expect(upload.mock.calls.flatMap(([data]) => data)).toEqual(['painted', 'n1', 'n2'].map(image));
});

test('a drawing on a sprite that a co-editor deletes meanwhile is not taken for saved', async () => {
  const result = painted();
  const applying = apply_painter_result(result, result);
  delete_actor(MASCOT);
  expect(await applying).toBe(false);
});

test('what is painted on a background is that of a new scene when a co-editor deletes the old one meanwhile', async () => {
  const others = open_document().theatre.scenes_order.length;
  project_doc_ops.scene.add_scene(new_scene_record('Sky', []));
  const scene = open_document().theatre.scenes_order.at(-1) ?? '';
  const frame = (id: string) => ({ id, url: image(id), position: { x: 0, y: 0 }, adaptive: true });
  const type = PainterProjectType.scene;
  const given = {
    ...painted(),
    type,
    current_entity_id: scene,
    style_order: ['old'],
    painter_styles: { old: frame('old') },
  };
  const painter_styles = { ...given.painter_styles, new: frame('new') };
  const adding = add_drawing({ ...given, style_order: ['old', 'new'], painter_styles }, given);
  delete_scene(scene, others);
  await adding;
  const { actors, scenes, scenes_order } = open_document().theatre;
  const added = scenes_order.slice(others).flatMap((id) => scenes[id]?.styles ?? []);
  expect([added.map(get_style_data_url), Object.keys(actors)]).toEqual([[image('new')], [MASCOT]]);
});

test('a new sprite shows what was painted, which is never tried out', async () => {
  const drawing = '<svg xmlns="http://www.w3.org/2000/svg"><path filter="url(#a)"/></svg>';
  const url = `data:image/svg+xml;base64,${btoa(drawing)}`;
  const frame = { id: 'new', url, position: { x: 0, y: 0 }, adaptive: false };
  const given = { ...painted(), current_entity_id: '', style_order: [], painter_styles: {} };
  await add_drawing({ ...given, style_order: ['new'], painter_styles: { new: frame } }, given);
  expect(images_of(Object.values(open_document().theatre.actors).at(-1))).toEqual([url]);
});

test('what two friends have painted on a sprite that is deleted meanwhile becomes two sprites', async () => {
  const given = painted();
  const drawings = ['one', 'two'].map((name) => {
    const frame = { id: 'old', url: image(name), position: { x: 0, y: 0 }, adaptive: false };
    return { ...given, style_order: ['old'], painter_styles: { old: frame } };
  });
  delete_actor(MASCOT);
  for (const drawing of [...drawings, given]) await add_drawing(drawing, given);
  const added = Object.values(open_document().theatre.actors);
  expect(added.map(images_of)).toEqual([[image('one')], [image('two')]]);
});

test('styles that the painter has not seen keep their place, and a placeholder writes nothing', async () => {
  const result = painted();
  const before = structuredClone(open_document().theatre);
  const [first = '', unseen = '', ...others] = result.style_order;
  const { [unseen]: _, ...seen } = result.painter_styles;
  const placeholder = (id: string) => ({
    [id]: { id, url: fallback_style_image, position: { x: 0, y: 0 }, adaptive: true },
  });
  const painter_styles = { ...seen, ...placeholder(first), ...placeholder('copy') };
  const shown = { current_style_id: first, style_order: [first, 'copy', ...others] };
  await apply_painter_result({ ...result, ...shown, painter_styles }, { ...result, painter_styles: seen });
  expect(open_document().theatre.styles).toEqual(before.styles);
  expect(mascot()).toEqual({ ...before.actors[MASCOT], current_style_id: first });
});

/** The mascot's shown costume as it comes back from the paint editor, painted on. */
function painted_on(given: PainterData, name = 'mine'): PainterData {
  const frame = given.painter_styles[given.current_style_id] as PainterStyle;
  return { ...given, painter_styles: { ...given.painter_styles, [frame.id]: { ...frame, url: image(name) } } };
}

test.each([
  ['has arrived', image('theirs')],
  ['is still on its way', ''],
])('a friend’s drawing on the same costume stays, and mine becomes another, when theirs %s', async (_, theirs) => {
  const { styles = [], current_style_id = '' } = mascot() ?? {};
  const given = painted();
  register_style_image(current_style_id, theirs, 'https://cdn.example/friend.png');
  const before = open_document().theatre.styles[current_style_id];
  await apply_painter_result(given, given);
  expect(mascot()).toMatchObject({ styles, current_style_id });

  await apply_painter_result(painted_on(given), given);
  const mine = mascot()?.current_style_id ?? '';
  expect(open_document().theatre.styles[current_style_id]).toBe(before);
  expect(mascot()?.styles).toEqual(styles.toSpliced(styles.indexOf(current_style_id) + 1, 0, mine));
  expect(get_style_data_url(mine)).toBe(image('mine'));
});

test.each([
  ['the order in which a friend sorts them meanwhile', 'abcde', 'caNbdeF'],
  ['my order, if I have sorted them too', 'bacde', 'baNcdeF'],
])('the costumes keep %s, and a new one follows the one before it', async (_, mine, expected) => {
  const given = painted();
  const ids = [...given.style_order, 'F', 'N'];
  const name_of = (id: string) => 'abcdeFN'[ids.indexOf(id)];
  const style = open_document().theatre.styles[ids[0] ?? ''] as StyleRecord;
  project_doc_ops.style.move_style(MASCOT, 2, 0);
  project_doc_ops.style.add_style({ ...style, id: 'F' }, MASCOT);

  const style_order = [...mine.replace('a', 'aN')].flatMap((name) => ids.find((id) => name_of(id) === name) ?? []);
  const drawn = { id: 'N', url: image('N'), position: { x: 0, y: 0 }, adaptive: true };
  remove_style_urls('N');
  await apply_painter_result({ ...given, style_order, painter_styles: { ...given.painter_styles, N: drawn } }, given);
  expect(mascot()?.styles.map(name_of).join('')).toBe(expected);
});

test('a costume that a friend draws on stays, though it is deleted in the painter', async () => {
  const given = painted();
  const [theirs = '', other = '', ...others] = given.style_order;
  register_style_image(theirs, image('theirs'));
  await apply_painter_result({ ...given, style_order: others }, given);
  expect(mascot()?.styles).toEqual([theirs, ...others]);
  expect(open_document().theatre.styles[other]).toBeUndefined();
});

test.each([
  ['three times as large', { scale: 300 }, { x: 60, y: -30 }],
  ['turned to the left', { rotation: Math.PI / 2 }, { x: 10, y: 20 }],
  ['facing left', { rotation: Math.PI, rotation_type: 1 }, { x: -20, y: -10 }],
])(
  'no image of a sprite that is %s moves with the focal point, or with a friend who moves it',
  async (_, pose, way) => {
    project_doc_ops.actor.set_actor_props(MASCOT, { scale: 100, rotation: 0, ...pose });
    const given = painted();
    const before = centers();
    project_doc_ops.actor.set_actor_props(MASCOT, { x: 7, y: 8 });
    const { x, y } = given.rotate_center;
    const result = { ...painted_on(given), rotate_center: { x: x + 20, y: y + 10 }, user_change_r_c: true };
    await apply_painter_result(result, given);
    expect(mascot()?.x).toBeCloseTo(7 + way.x);
    expect(mascot()?.y).toBeCloseTo(8 + way.y);
    expect(centers()).toEqual(before.map(([right = 0, down = 0]) => [right + 20, down + 10]));
  },
);

test('a drawing fits the other costumes when a friend has moved the focal point meanwhile', async () => {
  const given = painted();
  const before = centers();
  const moved = given.style_order.map((id, index) => {
    const [x = 0, y = 0] = before[index] ?? [];
    return { id, rotate_center: { x: x + 20, y } };
  });
  project_doc_ops.actor.set_actor_rotate_center(MASCOT, { x: 0, y: 0 }, moved);
  const frame = { id: 'new', url: image('new'), position: given.rotate_center, adaptive: false };
  const { painter_styles, ...result } = painted_on(given);
  const style_order = [...given.style_order, 'new'];
  await apply_painter_result({ ...result, style_order, painter_styles: { ...painter_styles, new: frame } }, given);
  expect(centers()).toEqual([...before.map(([x = 0, y]) => [x + 20, y]), [20, 0]]);
});
