import { broadcast_manager } from '#document/broadcasts/broadcast_manager.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { delete_actor } from '#document/entities/actors.ts';
import { delete_scene } from '#document/entities/scenes.ts';
import { open_document } from '#document/open_document.ts';
import type { StyleRecord } from '#document/project_document.ts';
import type { Friend } from './one_process.ts';

const { variable, style, broadcast, audio } = project_doc_ops;

/** Edits of the few lists, costumes and messages in which friends meet. `random` gives a number below another. */
export function random_project_edits(random: (below: number) => number, new_name: () => string) {
  const pick = <T>(items: T[]) => items[random(items.length)] as T;

  function fill_list() {
    const lists = Object.values(open_document().variables).filter(({ type }) => type === 'list');
    const list = random(4) ? lists[0] : pick(lists);
    if (!list || (lists.length < 3 && random(10) === 0)) {
      const place = { position: { x: 0, y: 0 }, offset: { x: 0, y: 0 }, scale: 1, visible: true, theme: 'common' };
      const id = `list ${new_name()}`;
      return variable.add_variable({
        ...place,
        id,
        name: id,
        type: 'list',
        value: [],
        is_global: true,
      });
    }
    const rows = [...(list.value as string[])];
    const kind = random(4);
    if (kind < 2 || rows.length === 0) rows.splice(random(rows.length + 1), 0, new_name());
    else if (kind === 2) rows[random(rows.length)] = new_name();
    else rows.splice(random(rows.length), 1);
    variable.set_variable({ variable_id: list.id, edit_type: 'value', value: rows });
  }

  function draw(friend: Friend) {
    const { actors, styles } = open_document().theatre;
    const drawn = styles[pick(Object.values(actors).slice(0, 2))?.styles[0] ?? ''];
    if (!drawn) return;
    const image = `drawing ${new_name()}`;
    friend.images = { ...friend.images, [drawn.id]: image };
    style.edit_style({ ...drawn, url: friend.is_live ? `uploaded ${image}` : '' });
  }

  /** The page does so before it writes the record. `before` are the styles before the edit. */
  function publish_images(friend: Friend, before: Record<string, StyleRecord>) {
    for (const { id, url } of Object.values(open_document().theatre.styles)) {
      if (url || before[id]?.url === '') continue;
      friend.images = { ...friend.images, [id]: `image ${id}` };
      if (friend.is_live) style.set_style_props(id, { url: `uploaded image ${id}` });
    }
  }

  function edit_messages() {
    const { theatre, broadcasts } = open_document();
    const scene_id = theatre.scenes_order[0] ?? '';
    const name = `message ${random(5)}`;
    if (random(2)) broadcast_manager.remove_unused_broadcasts();
    else if (!broadcasts[scene_id]?.includes(name)) broadcast.add_broadcast(scene_id, name);
  }

  function delete_something() {
    const { theatre, variable_order, audio_order } = open_document();
    const { scenes_order, actors } = theatre;
    pick<() => unknown>([
      () => delete_actor(pick(Object.keys(actors)) ?? ''),
      () => scenes_order.length > 1 && delete_scene(scenes_order[0] ?? '', 0),
      () => variable_order[0] && variable.remove_variable(pick(variable_order)),
      () => audio_order[0] && audio.remove_audio(pick(audio_order)),
    ])();
  }

  return { delete_something, fill_list, draw, publish_images, edit_messages };
}
