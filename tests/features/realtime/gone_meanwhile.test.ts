import { beforeEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { add_style_url, remove_style_urls } from '#assets/resources/style_url_registry.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { copy_actor, delete_actor } from '#document/entities/actors.ts';
import { copy_group } from '#document/entities/groups.ts';
import { new_scene_record } from '#document/entities/new_records.ts';
import { add_scene_with_background, delete_scene, reset_scene_background } from '#document/entities/scenes.ts';
import { delete_style } from '#document/entities/styles.ts';
import { open_document } from '#document/open_document.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { action_set_project_state, type ProjectState } from '#document/project_state.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { MASCOT, MASCOT_GROUP, open_project, SCENE } from '#document/testing/open_project.ts';
import { image, images_can_load } from '#document/testing/page_images.ts';
import { action_set_current_theatre_entity_state } from '#document/theatre/theatre_actions.ts';
import { add_materials_to_project } from '#features/materials/add_materials.ts';
import type { MaterialItem } from '#features/materials/material_library.ts';
import { build_piece, NO_OBB } from '#features/midi/piece.ts';
import { compose_piece, save_painted_piece } from '#features/midi/project_pieces.ts';
import { add_drawing } from '#features/painter/feature/painter_result.ts';
import { PainterProjectType } from '#features/painter/painter_state.ts';
import { add_recorded_sound } from '#features/sounds/add_sounds.ts';
import { import_image_files } from '#files/import/import_image_files.ts';

const round = vi.hoisted(() => ({ number: 0 }));
// An image that was uploaded in an earlier test counts as another.
vi.mock('js-md5', () => ({ md5: (text: string) => `${round.number} ${text}` }));
vi.mock('howler', () => import('#features/sounds/testing/fake_howler.ts'));
vi.mock('#assets/images/compress_image.ts', () => ({
  compress_image: async (image: Blob) => ({ image, is_resize: false }),
}));
vi.mock('#assets/images/compression_toasts.ts', () => ({ show_compress_progress: () => ({ count() {}, close() {} }) }));
vi.mock('#app/utils/images.ts', async (original) => ({
  ...(await original<object>()),
  load_image_files: async (files: File[]) => ({ files, broken: [], refused: [], unsupported: [], oversize: [] }),
}));
vi.mock('#app/utils/read_files.ts', async (original) => ({
  ...(await original<object>()),
  read_as_data_url: async (file: Blob) => image(await file.text()),
}));

const cdn_url = (content: string) => `https://cdn.example/${content}`;
const set_state = (state: Partial<ProjectState>) => app_store.dispatch(action_set_project_state(state));
const files = (...names: string[]) => names.map((name) => new File([name], `${name}.png`, { type: 'image/png' }));
const materials = (file_type: MaterialItem['file_type'], ...names: string[]): MaterialItem[] =>
  names.map((id) => ({
    id,
    name: id,
    file_type,
    resource_urls: image(id),
    resource_names: '',
    subtitle: '{}',
    source: 'DEFAULT',
  }));

/** Two costumes of the sprite are here, and go up with its copy. */
function with_costumes(copy: () => Promise<void>) {
  const [a = '', b = ''] = open_document().theatre.actors[MASCOT]?.styles ?? [];
  add_style_url(a, image('a'));
  add_style_url(b, image('b'));
  return copy();
}

function draw(current_entity_id: string) {
  const stage = { width: 620, height: 900 };
  const frame = (id: string) => [id, { id, url: image(id), position: { x: 0, y: 0 }, adaptive: true }];
  const painter_styles = Object.fromEntries(['a', 'b'].map(frame));
  const type = current_entity_id === SCENE ? PainterProjectType.scene : PainterProjectType.sprite;
  const shown = { current_entity_id, current_style_id: 'a', style_order: ['a', 'b'], painter_styles };
  const drawing = { type, name: '', color: [], stage, rotate_center: { x: 0, y: 0 }, ...shown };
  return add_drawing(drawing, { ...drawing, painter_styles: {} });
}

/** Of the uploaded images and sounds that can be found in the project. */
function added_urls() {
  const { theatre, audio } = open_document();
  const { scenes, actors, groups, styles } = theatre;
  const order = Object.values(scenes).flatMap(({ group_order }) => group_order);
  const shown = order.flatMap((id) => groups[id]?.actors ?? []).map((id) => actors[id]);
  const worn = [...Object.values(scenes), ...shown].flatMap((entity) => entity?.styles ?? []);
  const urls = [...worn.map((id) => styles[id]?.url ?? ''), ...Object.values(audio).map((sound) => sound.cdn_url)];
  return urls.filter((url) => url.startsWith(cdn_url('')));
}

function without_actor_and_scene() {
  delete_actor(MASCOT);
  delete_scene(SCENE, 0);
}

let older: ProjectDocument;

/** While the friend is told of it, whatever comes into the old document is lost. */
function restore_older_version() {
  set_state({ is_coll_doc_outdated: true });
  setTimeout(() => {
    project_doc_adapter.createDocFromTPX(older, true);
    set_state({ is_coll_doc_outdated: false });
  });
}

beforeEach(() => {
  round.number += 1;
  images_can_load();
  remove_style_urls();
  open_project();
  set_state({ is_coll_work: true, is_coll_work_connected: true });
  project_doc_ops.scene.add_scene(new_scene_record('Other', []));
  const newer = open_document();
  without_actor_and_scene();
  older = open_document();
  project_doc_adapter.createDocFromTPX(newer, true);
  app_store.dispatch(action_set_current_theatre_entity_state({ current_scene: SCENE, current_entity: MASCOT }));
});

const losses = {
  'a co-editor deletes what it is for': without_actor_and_scene,
  'the author restores an older version without that': restore_older_version,
};

const ways = {
  'images as costumes': () => import_image_files(files('a', 'b'), MASCOT),
  'images as backgrounds': () => import_image_files(files('a', 'b'), SCENE),
  'images as sprites': () => import_image_files(files('a', 'b')),
  'materials as costumes': () => add_materials_to_project(materials('NORMAL_IMAGE', 'a', 'b'), true),
  'materials as sprites and backgrounds': () =>
    add_materials_to_project([...materials('NORMAL_IMAGE', 'a'), ...materials('BACKGROUND', 'b')]),
  'a drawing on a sprite': () => draw(MASCOT),
  'a drawing on a background': () => draw(SCENE),
  'a new drawing': () => draw(''),
  'a copy of a sprite': () => with_costumes(() => copy_actor(MASCOT)),
  'a copy of a group': () => with_costumes(() => copy_group(MASCOT_GROUP, SCENE)),
  recordings: () => Promise.all(['a', 'b'].map((name) => add_recorded_sound(new Blob([name]), name))),
};

const cases = Object.entries(ways).flatMap(([way, add]) =>
  Object.entries(losses).flatMap(([loss, lose]) => [1, 2].map((upload) => ({ way, add, loss, lose, upload }))),
);

test.each(cases)('$way: while upload $upload is under way, $loss', async ({ add, lose, upload }) => {
  let uploads = 0;
  let before: string[] = [];
  vi.spyOn(get_resource_manager(), 'save_to_cdn').mockImplementation(async (data) => {
    uploads += 1;
    if (uploads === upload) {
      before = added_urls();
      lose();
    }
    const content = data instanceof Blob ? await data.text() : atob(String(data).split(',')[1] ?? '');
    return cdn_url(content);
  });
  await add();
  // What was in the project by then is gone with what held it.
  const lost = before.filter((url) => !added_urls().includes(url));
  expect([...added_urls(), ...lost].toSorted()).toEqual(['a', 'b'].map(cdn_url));
});

test('a piece that is finished while an older version is on its way comes into that, once', async () => {
  compose_piece();
  restore_older_version();
  const piece = build_piece([], { bpm: 120, inst: 'game', obb: NO_OBB });
  await Promise.all([save_painted_piece(piece, 0), save_painted_piece(piece, 0)]);
  expect(open_document().theatre.actors).toEqual(older.theatre.actors);
  expect(open_document().midimusic).toHaveLength(1);
});

test('a plain background takes the place of all, though a co-editor deletes one of them meanwhile', async () => {
  const upload = vi.spyOn(get_resource_manager(), 'save_to_cdn').mockResolvedValue(cdn_url('old'));
  await import_image_files(files('a', 'b'), SCENE);
  upload.mockImplementation(async () => {
    delete_style(SCENE, open_document().theatre.scenes[SCENE]?.styles[0] ?? '');
    return cdn_url('plain');
  });
  await reset_scene_background(SCENE);
  expect(added_urls()).toEqual([cdn_url('plain')]);
});

test('the copy of a sprite takes the URLs of its images', async () => {
  const upload = vi.spyOn(get_resource_manager(), 'save_to_cdn').mockResolvedValue('');
  const [a = '', b = ''] = open_document().theatre.actors[MASCOT]?.styles ?? [];
  add_style_url(a, image('a'), cdn_url('a'));
  add_style_url(b, image('b'), cdn_url('b'));
  upload.mockClear();
  await copy_actor(MASCOT);
  expect(upload).not.toHaveBeenCalled();
  expect(added_urls().toSorted()).toEqual(['a', 'b'].map(cdn_url));
});

test('only the first of two empty scenes uploads its white image', async () => {
  const upload = vi.spyOn(get_resource_manager(), 'save_to_cdn').mockResolvedValue(cdn_url('white'));
  upload.mockClear();
  for (const _ of [1, 2]) await add_scene_with_background(image('white'), 'White', 'Background');
  expect(upload).toHaveBeenCalledOnce();
  expect(added_urls()).toEqual(['white', 'white'].map(cdn_url));
});
