import { to_backup_url } from '#app/config/cdn_hosts.ts';
import { type ImageChecks, image_checks } from '#app/images/image_checks.ts';
import { app_store } from '#app/store/app_store.ts';
import { sleep } from '#app/utils/sleep.ts';
import { is_broken_style } from '#assets/resources/broken_styles.ts';
import { FETCH_ATTEMPTS } from '#assets/resources/fetch_file.ts';
import { get_checked_image_data_url } from '#assets/resources/image_url_fetcher.ts';
import { get_style_data_url, get_style_url, remove_style_urls } from '#assets/resources/style_url_registry.ts';
import { is_same } from '#coll';
import { editor_parts } from '../editor_parts.ts';
import { register_late_image, register_style_image } from '../entities/style_images.ts';
import { open_document } from '../open_document.ts';
import type { ActorRecord, SceneRecord, StyleRecord } from '../project_document.ts';
import { open_project_signal } from '../project_info.ts';
import type { EffectTable } from '../store/project_doc_adapter.ts';
import { mirror_theatre_record } from '../theatre/theatre_mirror.ts';
import { shown_style_id } from '../theatre/theatre_records.ts';
import { show_removal_notice } from './co_editors.ts';
import { follow_change, on_removal, record_changed } from './follow_change.ts';

const style_of = (id: string): StyleRecord | undefined => open_document().theatre.styles[id];

/** Whether this is the style's image still: it may have been drawn again since. */
const has_image = (id: string, url: string) => [style_of(id)?.cdn_url, style_of(id)?.url].includes(url);

/** The actor or scene that lists the style. */
function owner_of(style_id: string): ActorRecord | SceneRecord | undefined {
  const { actors, scenes } = open_document().theatre;
  return [...Object.values(actors), ...Object.values(scenes)].find(({ styles }) => styles.includes(style_id));
}

const style_removed = on_removal(
  record_changed('styles', (id, { fromServer, userId }) => {
    editor_parts.stage.remove_style(id);
    if (fromServer) leave_removed_background(id, userId);
    else editor_parts.block_references.clear_references(id, 'style');
    remove_style_urls(id);
  }),
);

/** When a co-editor removes the background that the user has selected. */
function leave_removed_background(style_id: string, user_id?: string) {
  const { current_scene, current_entity, scenes } = app_store.get_state().theatre_state;
  if (current_entity !== current_scene || scenes[current_scene]?.current_style_id !== style_id) return;
  show_removal_notice(user_id);
  editor_parts.leave_painter_of(current_scene);
}

/** The image behind a URL or its backup, or the empty text when it cannot be had. */
async function image_of(url: string, checks: ImageChecks): Promise<string> {
  for (const source of new Set([url, to_backup_url(url)])) {
    const image = await get_checked_image_data_url(source, checks).catch(() => '');
    if (image) return image;
  }
  return '';
}

const stage_style = ({ id, rotate_center, adaptive }: StyleRecord) => ({
  style_id: id,
  style_url: get_style_data_url(id),
  rotate_center,
  adaptive,
});

/** A style comes before the actor or scene that lists it. */
async function show_image(id: string) {
  const { stage } = editor_parts;
  const style = style_of(id);
  const owner = owner_of(id);
  if (style && owner) await stage.edit_style(stage_style(style), owner.id);
  else if (style) await stage.add_style(stage_style(style), undefined, true);
}

/** Nobody waits for a co-editor's image: the user's clicks would wait, too. Until it is there, the style counts as broken. */
async function fetch_image(id: string, url: string) {
  register_style_image(id, '', url);
  const project = open_project_signal();
  const is_missing = () => !project.aborted && is_broken_style(id) && has_image(id, url);
  // One that takes too long to draw is not drawn again.
  const checks = image_checks();
  for (const delay of FETCH_ATTEMPTS) {
    await sleep(delay);
    const image = is_missing() && (await image_of(url, checks));
    if (!is_missing()) return;
    if (image) register_late_image(id, image);
    follow_change(
      () => show_image(id),
      () => mirror_theatre_record('styles', id),
    );
    if (image) return;
  }
}

async function show_new(id: string) {
  const style = style_of(id);
  if (!style) return;
  const source = style.cdn_url || style.url;
  // The user may have copied one whose image is still on its way.
  if (source && !get_style_url(id)?.base64_url) void fetch_image(id, source);
  await editor_parts.stage.add_style(stage_style(style));
}

async function show_edited(id: string) {
  const { cdn_url, url } = style_of(id) ?? {};
  const source = cdn_url || url;
  const known = get_style_url(id);
  // What this user has painted is here, whether or not the server can be reached.
  if (!source || (known?.base64_url && known.cdn_url === source)) await show_image(id);
  // The earlier image shows until then.
  else void fetch_image(id, source);
}

/** Follows what differs, whatever the operation was: co-editors get the whole style, also for a new name. */
const style_changed = record_changed('styles', async (id, { before, path, fromServer }) => {
  const style = style_of(id);
  if (!style) return;
  // Whether it is new shows only in its turn: it may be drawn again while its first image is on its way.
  if (!(id in app_store.get_state().theatre_state.styles)) return show_new(id);
  const old = before.theatre.styles[id];
  const has_changed = (...fields: (keyof StyleRecord)[]) =>
    fields.some((field) => !is_same(old?.[field], style[field]));
  const owner = owner_of(id);
  if (owner && has_changed('name')) editor_parts.block_references.rename_references('style', owner.id);
  // What is drawn comes as a whole, the user's own without a URL yet.
  const may_be_drawn = path.length === 3;
  if (may_be_drawn && (!fromServer || has_changed('url', 'cdn_url', 'adaptive'))) await show_edited(id);
  else if (owner && has_changed('rotate_center'))
    editor_parts.stage.set_style_rotate_center(owner.id, id, style.rotate_center);
});

const current_style_changed = (kind: 'actors' | 'scenes') =>
  record_changed(kind, (id) => {
    const { [kind]: entities, styles } = open_document().theatre;
    const entity = entities[id];
    if (!entity) return;
    const { stage } = editor_parts;
    const edit_box = stage.get_editor();
    const stage_actor = stage.get_actor_by_id(id);
    if (kind === 'actors' && stage_actor && edit_box.get_target_id() === id && edit_box.get_is_dragging()) {
      stage.emit_break_event(id);
      stage.update_actor_properties(stage_actor, entity as ActorRecord, styles);
    }
    const style = styles[shown_style_id(entity)];
    if (style) stage.set_style(id, style.id, style.rotate_center, style.adaptive);
  });

function worn_style(kind: 'actors' | 'scenes', id: string) {
  const { stage } = editor_parts;
  if (kind === 'scenes') return stage.get_scene_by_id(id)?.background.get_texture_id();
  return stage.get_actor_by_id(id)?.get_current_style()?.style_id;
}

/** A running program may have put on another one, which stays; a co-editor may have chosen this one at that moment. */
const style_left = (kind: 'actors' | 'scenes') =>
  on_removal((context) => {
    const id = String(context.path[2]);
    const is_kept = open_document().theatre[kind][id]?.styles.includes(worn_style(kind, id) ?? '');
    (is_kept ? record_changed(kind) : current_style_changed(kind))(context);
  });

export const style_effects: EffectTable = {
  pick: {
    'theatre/styles/:id': style_removed,
    'theatre/actors/:id/styles/:d': style_left('actors'),
    'theatre/scenes/:id/styles/:d': style_left('scenes'),
  },
  drop: {
    'theatre/styles/:id': style_changed,
    'theatre/styles/:id/name': style_changed,
    'theatre/styles/:id/rotate_center': style_changed,
    'theatre/styles/:id/rotate_center_painter': style_changed,
    'theatre/styles/:id/adaptive': style_changed,
    'theatre/actors/:id/styles/:d': record_changed('actors'),
    'theatre/scenes/:id/styles/:d': record_changed('scenes'),
    'theatre/actors/:id/styles': record_changed('actors'),
    'theatre/scenes/:id/styles': record_changed('scenes'),
    'theatre/actors/:id/current_style_id': current_style_changed('actors'),
    'theatre/scenes/:id/current_style_id': current_style_changed('scenes'),
  },
  edit: {},
};
