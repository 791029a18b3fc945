import { beforeEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { fallback_style_image } from '#assets/resources/default_resource_images.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { add_style_url, get_style_data_url } from '#assets/resources/style_url_registry.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { delete_actor } from '#document/entities/actors.ts';
import { new_scene_record } from '#document/entities/new_records.ts';
import { delete_scene } from '#document/entities/scenes.ts';
import { register_style_image } from '#document/entities/style_images.ts';
import { open_document } from '#document/open_document.ts';
import type { ActorRecord } from '#document/project_document.ts';
import { MASCOT, open_project } from '#document/testing/open_project.ts';
import { image, images_can_load } from '#document/testing/page_images.ts';
import { action_set_painter_state, PainterProjectType } from '#features/painter/painter_state.ts';
import type { PainterData, PainterStyle } from '../painter_data.ts';
import { get_painter_data } from './build_painter_data.ts';
import { rotate_center_from_painter, style_position_for_entity } from './painter_position.ts';
import { add_drawing, apply_painter_result } from './painter_result.ts';

const stage = { width: 620, height: 900 };
const mascot = () => open_document().theatre.actors[MASCOT];
const images_of = (actor?: ActorRecord) => actor?.styles.map(get_style_data_url);

/** The mascot's costumes as the paint editor gives them back unchanged. */
function painted(): PainterData {
  app_store.dispatch(action_set_painter_state({ current_entity: MASCOT }));
  return get_painter_data();
}

/** Where the mascot's images lie on the stage. */
function places() {
  const { x, y, styles } = mascot() ?? { x: 0, y: 0, styles: [] };
  const centers = styles.map((id) => open_document().theatre.styles[id]?.rotate_center ?? { x: 0, y: 0 });
  const positions = centers.map((center) => style_position_for_entity({ x, y }, stage, center));
  return positions.map((position) => [Math.round(position.x), Math.round(position.y)]);
}

beforeEach(() => {
  images_can_load();
  open_project();
  for (const id of mascot()?.styles ?? []) add_style_url(id, image(id));
});

test('a costume that was not painted on is not written again', async () => {
  const edit_style = vi.spyOn(project_doc_ops.style, 'edit_style');
  const result = painted();
  const style_order = result.style_order.toReversed();
  await apply_painter_result({ ...result, style_order }, result.painter_styles);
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
    result.painter_styles,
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
  const applying = apply_painter_result(result, {});
  delete_actor(MASCOT);
  expect(await applying).toBe(false);
});

test('what is painted on a background is that of a new scene when a co-editor deletes the old one meanwhile', async () => {
  const others = open_document().theatre.scenes_order.length;
  project_doc_ops.scene.add_scene(new_scene_record('Sky', []));
  const scene = open_document().theatre.scenes_order.at(-1) ?? '';
  const frame = (id: string) => ({ id, url: image(id), position: { x: 0, y: 0 }, adaptive: true });
  const given = { old: frame('old') };
  const painter_styles = { ...given, new: frame('new') };
  const shown = { type: PainterProjectType.scene, current_entity_id: scene, style_order: ['old', 'new'] };
  const adding = add_drawing({ ...painted(), ...shown, painter_styles }, given);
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
  await add_drawing({ ...painted(), current_entity_id: '', style_order: ['new'], painter_styles: { new: frame } }, {});
  expect(images_of(Object.values(open_document().theatre.actors).at(-1))).toEqual([url]);
});

test('what two friends have painted on a sprite that is deleted meanwhile becomes two sprites', async () => {
  const drawings = ['one', 'two'].map((name) => {
    const frame = { id: 'old', url: image(name), position: { x: 0, y: 0 }, adaptive: false };
    return { ...painted(), style_order: ['old'], painter_styles: { old: frame } };
  });
  delete_actor(MASCOT);
  for (const drawing of drawings) await add_drawing(drawing, {});
  const added = Object.values(open_document().theatre.actors);
  expect(added.map(images_of)).toEqual([[image('one')], [image('two')]]);
});

test('styles that the painter has not seen keep their place, and a placeholder writes nothing', async () => {
  const result = painted();
  const before = structuredClone(open_document().theatre);
  const [first = '', unseen = '', ...others] = result.style_order;
  const { [unseen]: _, ...given } = result.painter_styles;
  const placeholder = (id: string) => ({
    [id]: { id, url: fallback_style_image, position: { x: 0, y: 0 }, adaptive: true },
  });
  const painter_styles = { ...given, ...placeholder(first), ...placeholder('copy') };
  const shown = { current_style_id: first, style_order: [first, 'copy', ...others] };
  await apply_painter_result({ ...result, ...shown, painter_styles }, given);
  expect(open_document().theatre.styles).toEqual(before.styles);
  expect(mascot()).toEqual({ ...before.actors[MASCOT], current_style_id: first });
});

test('what is painted while a friend’s new drawing of the costume is on its way becomes another costume', async () => {
  const { styles = [], current_style_id = '' } = mascot() ?? {};
  register_style_image(current_style_id, '', 'https://cdn.example/friend.png');
  const before = open_document().theatre.styles[current_style_id];
  app_store.dispatch(action_set_painter_state({ current_entity: MASCOT }));
  const given = get_painter_data();
  await apply_painter_result(given, given.painter_styles);
  expect(mascot()).toMatchObject({ styles, current_style_id });

  const frame = given.painter_styles[given.current_style_id] as PainterStyle;
  const painter_styles = { ...given.painter_styles, [frame.id]: { ...frame, url: image('mine') } };
  await apply_painter_result({ ...given, painter_styles }, given.painter_styles);
  expect(open_document().theatre.styles[current_style_id]).toBe(before);
  expect(mascot()?.styles).toEqual(styles.toSpliced(styles.indexOf(current_style_id) + 1, 0, frame.id));
  expect(mascot()?.current_style_id).toBe(frame.id);
});

test.each([
  ['a drawing', 'the centre', { by: 0, center_by: 20, own: 0 }],
  ['a moved centre', 'the sprite', { by: 20, center_by: 0, own: 5 }],
])('%s fits the other costumes when a friend has moved %s meanwhile', async (_, __, { by, center_by, own }) => {
  const before = places();
  const given = painted();
  const { x = 0, y = 0, styles = [], current_style_id = '' } = mascot() ?? {};
  const centers = styles.map((id) => {
    const center = open_document().theatre.styles[id]?.rotate_center ?? { x: 0, y: 0 };
    return { id, rotate_center: { x: center.x + center_by, y: center.y } };
  });
  project_doc_ops.actor.set_actor_rotate_center(MASCOT, { x: x + by + center_by, y }, centers);
  const frame = given.painter_styles[current_style_id] as PainterStyle;
  const result = {
    ...given,
    painter_styles: { ...given.painter_styles, [frame.id]: { ...frame, url: image('mine') } },
    rotate_center: { x: given.rotate_center.x + own, y: given.rotate_center.y },
    user_change_r_c: own > 0,
  };
  await apply_painter_result(result, given.painter_styles);
  expect(mascot()?.x).toBeCloseTo(x + by + center_by + own);
  expect(places()).toEqual(before.map(([left = 0, top]) => [left + by, top]));
});

test('every costume stays in place when the centre is moved while a friend’s drawing of one is on its way', async () => {
  const { current_style_id = '' } = mascot() ?? {};
  register_style_image(current_style_id, image('earlier'));
  register_style_image(current_style_id, '', 'https://cdn.example/friend.png');
  const before = places();
  app_store.dispatch(action_set_painter_state({ current_entity: MASCOT }));
  const given = get_painter_data();
  const rotate_center = { x: given.rotate_center.x + 40, y: given.rotate_center.y + 30 };
  await apply_painter_result({ ...given, rotate_center, user_change_r_c: true }, given.painter_styles);
  expect(places()).toEqual(before);
});

test('a drawing stays in place while a friend’s larger one of another costume is on its way', async () => {
  const { painter_styles, ...given } = painted();
  const [theirs = '', mine = ''] = given.style_order;
  const style = open_document().theatre.styles[theirs] ?? expect.fail();
  const url = 'https://cdn.example/friend.png';
  project_doc_ops.style.edit_style({ ...style, url, cdn_url: url, rotate_center: { x: 30, y: 0 } });
  register_style_image(theirs, '', url);
  const before = places();
  const frame = { ...(painter_styles[mine] as PainterStyle), url: image('mine') };
  await apply_painter_result({ ...given, painter_styles: { ...painter_styles, [mine]: frame } }, painter_styles);
  expect(places()).toEqual(before);
});

test('a style comes back from the paint editor with the centre it went with', () => {
  const [entity, center] = [
    { x: -133, y: 40 },
    { x: 7, y: -3 },
  ];
  const position = style_position_for_entity(entity, stage, center);
  const drawing_center = { x: stage.width / 2 + entity.x, y: stage.height / 2 - entity.y };
  expect(rotate_center_from_painter(drawing_center, position)).toEqual(center);
});
