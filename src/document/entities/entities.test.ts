import { AxiosError } from 'axios';
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { ask_to_sign_in } from '#app/ask_to_sign_in.ts';
import { app_store } from '#app/store/app_store.ts';
import { is_broken_style } from '#assets/resources/broken_styles.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { add_style_url, get_style_url } from '#assets/resources/style_url_registry.ts';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { connect_editor_parts } from '../editor_parts.ts';
import { open_document } from '../open_document.ts';
import type { VariableRecord } from '../project_document.ts';
import { close_project } from '../project_info.ts';
import { action_set_project_state } from '../project_state.ts';
import { MASCOT, MASCOT_GROUP, open_project, SCENE } from '../testing/open_project.ts';
import { image, images_can_load } from '../testing/page_images.ts';
import { action_set_current_theatre_entity_state } from '../theatre/theatre_actions.ts';
import { add_actor_from_images, add_actor_from_material, copy_actor, delete_actor } from './actors.ts';
import { add_styles_from_material, add_styles_from_urls } from './add_styles.ts';
import { copy_group, delete_group, get_actor_group, ungroup } from './groups.ts';
import { new_style_record } from './new_records.ts';
import { get_scene_actor_ids } from './scene_actors.ts';
import { add_scene_with_background, copy_scene, delete_scene } from './scenes.ts';
import { register_style_image } from './style_images.ts';
import { add_style_from_url, delete_style } from './styles.ts';

vi.mock('#app/ask_to_sign_in.ts', { spy: true });
vi.mock('#app/images/svg_sandbox.ts', () => ({ has_sandbox: async () => false }));

const select_entity_by_id = vi.fn();
const select = (current_entity: string, current_scene = SCENE) =>
  app_store.dispatch(action_set_current_theatre_entity_state({ current_entity, current_scene }));

beforeEach(() => {
  vi.unstubAllGlobals();
  images_can_load();
  select_entity_by_id.mockClear();
  connect_editor_parts({ select_entity_by_id });
  open_project();
  select(SCENE);
});

const theatre = () => open_document().theatre;
const actor_names = () => get_scene_actor_ids(SCENE).map((id) => theatre().actors[id]?.name);
const screen_names = () => theatre().scenes_order.map((id) => theatre().scenes[id]?.screen_name);
const own_variable = (owner: string) =>
  project_doc_ops.variable.add_variable({ id: `of ${owner}`, name: 'v', current_entity: owner } as VariableRecord);

/** Adds an actor on top of the scene. */
async function add_actor(name: string) {
  await add_actor_from_images([image(name)], name, SCENE);
  return get_scene_actor_ids(SCENE)[0] ?? '';
}

describe('scenes', () => {
  test('are added one at a time, and an image that fails blocks no later one', async () => {
    const add = (url: string) => add_scene_with_background(url, 'Sky', 'Background');
    vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')));
    await expect(add('blob:gone')).rejects.toThrow('offline');
    await Promise.all([add(image('a')), add(image('b'))]);
    expect(screen_names()).toEqual(['Scene', 'Blank scene']);
    const added = theatre().scenes[theatre().scenes_order[1] ?? ''];
    expect(added).toMatchObject({ name: 'Background(1)', group_order: [] });
    expect(theatre().styles[added?.current_style_id ?? '']).toMatchObject({ name: 'Sky', url: '' });
    expect(get_style_url(added?.current_style_id ?? '')?.base64_url).toBe(image('a'));
    expect(open_document().broadcasts[added?.id ?? '']).toEqual(['Hi']);
  });

  test('are copied with everything in them, right after the original', async () => {
    await add_scene_with_background(image('a'), 'Sky', 'Background');
    project_doc_ops.scene.set_scene_props_value(SCENE, { screen_name: 'A very long name of a level' });
    own_variable(MASCOT);
    await copy_scene(SCENE);
    const { scenes_order, scenes, actors, styles } = theatre();
    expect(screen_names()).toEqual(['A very long name of a level', 'A very long name of ', 'Blank scene']);
    const copy = scenes_order[1] ?? '';
    const [actor] = get_scene_actor_ids(copy);
    expect(actors[actor ?? '']).toMatchObject({ name: 'Velmora(1)', scene: copy });
    expect(Object.keys(styles)).toHaveLength(6 + 1 + 6);
    expect(Object.values(open_document().variables).map((v) => v.current_entity)).toEqual([MASCOT, actor]);
    expect(scenes[copy]?.current_style_id).toBe(scenes[copy]?.styles[0]);
  });

  test('and costumes keep what was painted in a browser that can try out no image', async () => {
    const painted = `data:image/svg+xml;base64,${btoa('<svg><g clip-path="url(#a)"/></svg>')}`;
    const [background = ''] = theatre().scenes[SCENE]?.styles ?? [];
    const register_shown = () => register_style_image(background, painted);
    const register_missing = () => register_style_image(background, '', '', painted);
    for (const register of [register_missing, register_shown]) {
      register();
      await copy_scene(SCENE);
      const costume = new_style_record('Copy');
      await add_style_from_url(costume, painted);
      for (const copy of [theatre().scenes[theatre().scenes_order[1] ?? '']?.current_style_id ?? '', costume.id]) {
        expect(get_style_url(copy)?.base64_url).toBe(painted);
        expect(is_broken_style(copy)).toBe(register === register_missing);
      }
    }
  });

  test('leave nothing behind', async () => {
    own_variable(MASCOT);
    own_variable(SCENE);
    await add_scene_with_background(image('a'), 'Sky', 'Background');
    delete_scene(SCENE, 1);
    expect(theatre().scenes_order).toHaveLength(2);
    delete_scene(SCENE, 0);
    const { scenes_order, scenes, actors, groups, styles } = theatre();
    expect(Object.keys(scenes)).toEqual(scenes_order);
    expect(Object.keys(styles)).toEqual(Object.values(scenes)[0]?.styles);
    expect([actors, groups, open_document().variables]).toEqual([{}, {}, {}]);
    expect(Object.keys(open_document().broadcasts)).toEqual(['toJSON', ...scenes_order]);
  });
});

describe('actors', () => {
  test('are copied without another upload of their images', async () => {
    for (const [at, id] of (theatre().actors[MASCOT]?.styles ?? []).entries())
      add_style_url(id, image(`costume ${at}`), `https://cdn.example/${at}.svg`);
    const upload = vi.spyOn(get_resource_manager(), 'save_to_cdn').mockResolvedValue('');
    await copy_actor(MASCOT);
    expect(upload).not.toHaveBeenCalled();
  });

  test('come on top, under a free name, with a costume for each image', async () => {
    await add_actor_from_images([image('a'), image('b')], 'Velmora', SCENE);
    const [added] = get_scene_actor_ids(SCENE);
    expect(actor_names()).toEqual(['Velmora(1)', 'Velmora']);
    expect(theatre().actors[added ?? '']?.styles).toHaveLength(2);
    expect(select_entity_by_id).toHaveBeenLastCalledWith(added);
  });

  test('that are added one after the other stand beside each other', async () => {
    for (const name of 'abcdefghijk') await add_actor(name);
    const { [MASCOT]: _, ...added } = theatre().actors;
    const places = Object.values(added).map(({ x, y }) => `${x} ${y}`);
    expect(places.slice(0, 4)).toEqual(['0 0', '180 0', '-180 0', '0 -200']);
    expect(new Set(places).size).toBe(11);
  });

  test('are not added without all their images; a copied costume keeps its URL for the next time', async () => {
    const before = theatre();
    const lost = 'https://library.example/b.png';
    vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')));
    await expect(add_actor_from_images([image('a'), lost], 'Cat', SCENE)).rejects.toThrow('"Cat"');
    expect(theatre()).toEqual(before);
    const copy = new_style_record('Hat');
    await add_style_from_url(copy, lost, MASCOT);
    expect(theatre().styles[copy.id]?.url).toBe(lost);
    expect(get_style_url(copy.id)?.cdn_url).toBe(lost);
  });

  test('that lack an image of a material get the others, and the caller hears of it', async () => {
    vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')));
    const preview = [image('a'), 'https://cdn.example/gone.png', image('c')];
    const before = theatre().actors[MASCOT]?.styles.length ?? 0;
    await expect(add_styles_from_material({ name: 'Cat', preview }, MASCOT)).rejects.toThrow('cannot be had');
    expect(theatre().actors[MASCOT]?.styles).toHaveLength(before + 2);
  });

  test('that nobody signs in for lead to one question, however many there are', async () => {
    app_store.dispatch(action_set_project_state({ is_coll_work_connected: true }));
    const refusal = Object.assign(new AxiosError('Unauthorized'), { response: { status: 401 } });
    const upload = vi.spyOn(get_resource_manager(), 'save_to_cdn').mockRejectedValue(refusal);
    onTestFinished(() => {
      upload.mockRestore();
      app_store.dispatch(action_set_project_state({ is_coll_work_connected: false }));
    });
    vi.mocked(ask_to_sign_in).mockResolvedValue(false);
    await expect(add_styles_from_urls([image('a'), image('b')], 'Cat', MASCOT)).rejects.toThrow('Unauthorized');
    expect(ask_to_sign_in).toHaveBeenCalledOnce();
  });

  test.each([
    [2048, 1365, ['0 0', '0 -200', '0 200', '0 -20']],
    [1000, 1800, ['0 0', '60 0', '-60 0', '20 0']],
    [40, 30, ['0 0', '180 0', '-180 0', '0 -200']],
  ])('with images of %i x %i are seen whole when a program sets their size to 100', async (width, height, places) => {
    images_can_load(width, height);
    for (const name of 'abc') await add_actor_from_images([image(name)], name, SCENE);
    await add_actor_from_material({ name: 'd', preview: image('d') }, SCENE);
    const { [MASCOT]: _, ...added } = theatre().actors;
    expect(Object.values(added).map((actor) => `${actor.x} ${actor.y}`)).toEqual(places);
    expect(Object.values(added).map((actor) => actor.scale)).toEqual([100, 100, 100, 100]);
  });

  test('get a photograph as one more costume as wide as the stage, with all its pixels', async () => {
    images_can_load(2048, 1365);
    await add_styles_from_urls([image('photo')], 'photo', MASCOT);
    const { scale = 0, current_style_id = '' } = theatre().actors[MASCOT] ?? {};
    const svg = atob(get_style_url(current_style_id)?.base64_url.split(',')[1] ?? '');
    const width = Number(/^<svg [^>]*width="(\d+)"/.exec(svg)?.[1]);
    expect(Math.round((width * scale) / 100)).toBe(620);
    expect(svg).toContain(image('photo'));
  });

  test('that load side by side get names of their own, and leave the scene alone that the user has gone to', async () => {
    const adding = [
      add_actor_from_images([image('a')], 'Cat', SCENE),
      add_actor_from_images([image('b')], 'Cat', SCENE),
    ];
    await add_scene_with_background(image('c'), 'Sky', 'Background');
    const other_scene = theatre().scenes_order[1] ?? '';
    select(other_scene, other_scene);
    select_entity_by_id.mockClear();
    await Promise.all([...adding, copy_actor(MASCOT), copy_actor(MASCOT)]);
    expect(actor_names()).toEqual(['Cat(1)', 'Cat', 'Velmora', 'Velmora(2)', 'Velmora(1)']);
    expect(get_scene_actor_ids(other_scene)).toEqual([]);
    expect(select_entity_by_id).not.toHaveBeenCalled();
  });

  test('that still load when a co-editor deletes their scene come into the one that is shown', async () => {
    await add_scene_with_background(image('c'), 'Sky', 'Background');
    const shown = theatre().scenes_order[1] ?? '';
    const adding = add_actor_from_images([image('a')], 'Cat', SCENE);
    select(shown, shown);
    delete_scene(SCENE, 0);
    await adding;
    const [cat = ''] = get_scene_actor_ids(shown);
    expect(theatre().actors[cat]).toMatchObject({ name: 'Cat', scene: shown });
  });

  test('that still load when another project opens do not land in its scene of the same id', async () => {
    const adding = add_actor_from_images([image('a')], 'Cat', SCENE);
    close_project();
    open_project();
    const before = theatre();
    await Promise.allSettled([adding]);
    expect(theatre()).toEqual(before);
  });

  test('are copied right after the original, into its group if it has one', async () => {
    await add_actor('Cat');
    await copy_actor(MASCOT);
    expect(actor_names()).toEqual(['Cat', 'Velmora', 'Velmora(1)']);
    project_doc_ops.group.set_group(MASCOT_GROUP, { is_group: true });
    await copy_actor(MASCOT);
    expect(actor_names()).toEqual(['Cat', 'Velmora', 'Velmora(2)', 'Velmora(1)']);
    const places = Object.values(theatre().actors).map(({ x, y }) => `${x} ${y}`);
    expect(new Set(places).size).toBe(4);
    expect(theatre().groups[MASCOT_GROUP]?.actors).toHaveLength(2);
  });

  test('hand the selection to the one below, else above, else to the scene', async () => {
    const cat = await add_actor('Cat');
    const dog = await add_actor('Dog');
    for (const [removed, next] of [
      [dog, cat],
      [MASCOT, cat],
      [cat, SCENE],
    ] as const) {
      select(removed);
      delete_actor(removed);
      expect(select_entity_by_id).toHaveBeenLastCalledWith(next);
    }
    expect([theatre().actors, theatre().groups, theatre().scenes[SCENE]?.group_order]).toEqual([{}, {}, []]);
  });

  test('keep their last costume', () => {
    const { styles = [], current_style_id = '' } = theatre().actors[MASCOT] ?? {};
    delete_style(MASCOT, current_style_id);
    expect(theatre().actors[MASCOT]?.current_style_id).toBe(styles[0]);
    for (const id of styles.slice(0, 4)) delete_style(MASCOT, id);
    expect(theatre().actors[MASCOT]).toMatchObject({ styles: [styles[3]], current_style_id: styles[3] });
  });
});

describe('groups', () => {
  beforeEach(async () => {
    await copy_actor(MASCOT);
    const copy = get_scene_actor_ids(SCENE)[1] ?? '';
    project_doc_ops.group.set_group(MASCOT_GROUP, { is_group: true, name: 'Team' });
    project_doc_ops.actor.move_actor(get_actor_group(copy), 0, MASCOT_GROUP, 1);
  });

  test('are copied with their actors', async () => {
    await copy_group(MASCOT_GROUP);
    const copied = theatre().groups[theatre().scenes[SCENE]?.group_order[1] ?? ''];
    expect(copied).toMatchObject({ name: 'Team(1)', is_group: true, scene: SCENE });
    expect(copied?.actors.map((id) => theatre().actors[id]?.name)).toEqual(['Velmora(2)', 'Velmora(3)']);
    const places = Object.values(theatre().actors).map(({ x, y }) => `${x} ${y}`);
    expect(new Set(places).size).toBe(4);
  });

  test('have names of their own, also when they are copied twice at once', async () => {
    project_doc_ops.group.set_group(MASCOT_GROUP, { name: 'A name with 20 signs' });
    await Promise.all([copy_group(MASCOT_GROUP), copy_group(MASCOT_GROUP)]);
    for (const records of [theatre().groups, theatre().actors]) {
      const names = Object.values(records).flatMap(({ name }) => name || []);
      expect(new Set(names).size).toBe(names.length);
    }
  });

  test.each([
    ['A name of 18 signs(1)', 'A name of 18 signs(2)'],
    ['A name with 25 characters', 'A name with 25 chara'],
  ])('with the long name "%s" have a copy "%s"', async (name, copied_name) => {
    project_doc_ops.group.set_group(MASCOT_GROUP, { name });
    await copy_group(MASCOT_GROUP);
    expect(theatre().groups[theatre().scenes[SCENE]?.group_order[1] ?? '']?.name).toBe(copied_name);
  });

  test('can be taken apart; the actors stay in their places', async () => {
    await add_actor('Cat');
    ungroup(MASCOT_GROUP, SCENE);
    expect(actor_names()).toEqual(['Cat', 'Velmora', 'Velmora(1)']);
    expect(get_scene_actor_ids(SCENE).map((id) => theatre().groups[get_actor_group(id)]?.is_group)).toEqual([
      false,
      false,
      false,
    ]);
  });

  test('go on without an actor that is deleted with its variables', () => {
    own_variable(MASCOT);
    delete_actor(MASCOT);
    expect(theatre().groups[MASCOT_GROUP]?.actors).toHaveLength(1);
    expect(open_document().variables).toEqual({});
  });

  test('go with their actors', () => {
    delete_group(true, MASCOT_GROUP, SCENE);
    expect(theatre().actors).toEqual({});
    expect(Object.keys(theatre().styles)).toHaveLength(1);
  });
});
