/** What the menus of blocks offer of the open project, as of the moment of the call. */
import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { build_scene_index_icon } from '#blocks/engine/fields/scene_index_icon.tsx';
import { broadcast_manager } from '#document/broadcasts/broadcast_manager.ts';
import { current_scene_number } from '#document/broadcasts/current_scene_number.ts';
import { cloud_variable_records, cloud_variables_of } from '#document/cloud_variable_records.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { get_scene_actor_ids } from '#document/entities/scene_actors.ts';
import { open_document } from '#document/open_document.ts';
import type { VariableRecord } from '#document/project_document.ts';
import { saved_part } from '#document/saved_parts.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import type { DropdownOption, OptionIcon } from '#plyk';
import { create_svg_element, drawn_later, get_icon_svg } from '../building/option_icons.ts';
import { add_entry, EMPTY_OPTION, LINE, message } from '../building/options.ts';
import type { BasicOption, BlockDataProvider, CloudKind, VariableKind } from '../building/provider_slot.ts';
import { piano_notes } from './piano_notes.ts';

/**
 * Fetched at each call, as a constant would hold on to the project that was open when the module
 * loaded.
 */
const theatre = () => open_document().theatre;
const shown = () => app_store.get_state().theatre_state;

/** Each of thousands of blocks asks for its list when they are laid out: it is made again only after a change. */
function until_changed<Args extends (string | boolean | undefined)[], List>(
  read: (...args: Args) => List,
  get_more_sources = (): unknown[] => [],
) {
  // One set of sources serves all arguments, so a change drops the lists of every key together.
  let sources: unknown[] = [];
  const lists = new Map<string, List>();
  return (...args: Args): List => {
    // Sources are compared by identity: a change is noticed when an object is replaced, not when
    // it is altered in place. A list that reads anything beyond the document and the store must
    // name it in get_more_sources, as the broadcasts and the language are named below; otherwise
    // it would go stale.
    const now = [project_doc_adapter.getDoc(), app_store.get_state(), ...get_more_sources()];
    // On the first call there is nothing to compare with, so this clears a map that is still
    // empty.
    if (now.some((source, index) => source !== sources[index])) lists.clear();
    sources = now;
    // The arguments joined by commas: `any` and `true` make the key "any,true". Leaving out an
    // argument and passing its default make two keys, which costs a second list but gives the same
    // options.
    const key = args.join();
    const list = lists.get(key) ?? read(...args);
    lists.set(key, list);
    // Callers share this very list until the next change and must copy it before altering it.
    return list;
  };
}

/**
 * Without an icon the property is left out, not set to undefined.
 */
const entry = (text: string, value: string, icon?: OptionIcon): BasicOption => ({
  type: 'basic',
  text,
  value,
  ...(icon && { icon }),
});

/** The records of a list of ids, as far as they exist, by name. */
const named = (ids: string[], records: Record<string, { name: string } | undefined>): BasicOption[] =>
  ids.flatMap((id) => {
    const record = records[id];
    return record ? [entry(record.name, id)] : [];
  });

/**
 * Gives a menu one option, "?", when it would otherwise be empty.
 */
const or_placeholder = (options: BasicOption[]) => (options.length > 0 ? options : [EMPTY_OPTION]);

const all_of = (records: Record<string, { name: string }>) => or_placeholder(named(Object.keys(records), records));

// Scenes, actors and their styles

function get_scenes() {
  // The index is counted in scenes_order, so it fits the list while each id there has its scene;
  // it is -1 if the current scene is not in the order.
  const { scenes_order, scenes } = theatre();
  return {
    scene_name_to_id: scenes_order.flatMap((id) => {
      // Scenes go by their screen_name, so `named`, which reads `name`, does not serve here.
      const scene = scenes[id];
      return scene ? [entry(scene.screen_name, id)] : [];
    }),
    selected_index: scenes_order.indexOf(shown().current_scene),
  };
}

function get_styles_current_entity() {
  const { current_entity } = shown();
  const { scenes, actors, styles } = theatre();
  // The current entity may be a scene or an actor. If it is neither, the list is empty and the
  // index 0; a current style missing from the list gives -1, which is raised to 0, the first
  // style.
  const entity = scenes[current_entity] ?? actors[current_entity];
  return {
    style_name_to_id: named(entity?.styles ?? [], styles),
    selected_index: Math.max(0, entity?.styles.indexOf(entity.current_style_id) ?? 0),
  };
}

function get_groups_current_scene() {
  // Groups are read from the state of the store, not from the document as scenes and styles are.
  // An id without a record, or whose record is not marked as a group, is dropped.
  const { scenes, groups, current_scene } = shown();
  const ids = scenes[current_scene]?.group_order ?? [];
  return named(
    ids.filter((id) => groups[id]?.is_group),
    groups,
  );
}

// Variables and lists

const LOCAL_VARIABLE = '#iconicn_character_of';
/**
 * The colour is that of the menu for the current entity; a menu for a chosen entity passes its
 * own.
 */
const local_icon = (color = '#FFBB55') => get_icon_svg(LOCAL_VARIABLE, { color, size: 18 });

/** In the order of the panel; a project without one lists them as they came. */
function variables_of(kind: VariableKind): VariableRecord[] {
  const { variables, variable_order } = open_document();
  // Once there is an order, it alone decides what is listed: a variable missing from it does not
  // appear.
  const ids = variable_order.length > 0 ? variable_order : Object.keys(variables);
  return ids.flatMap((id) => {
    const variable = variables[id];
    // Both sides ask about lists, so `list` keeps only lists and any other kind keeps all but
    // lists. For kind `any` a list gives true === false and is left out.
    return variable && (variable.type === 'list') === (kind === 'list') ? [variable] : [];
  });
}

/**
 * Local variables of other entities are in neither part. Only local ones can have an icon, which
 * tells them from global ones in the dropdown.
 */
function global_and_local(kind: VariableKind, with_icons: boolean) {
  const variables = variables_of(kind);
  const { current_entity } = shown();
  return {
    global: variables.filter(({ is_global }) => is_global).map(({ name, id }) => entry(name, id)),
    local: variables
      .filter((variable) => !variable.is_global && variable.current_entity === current_entity)
      .map(({ name, id }) => entry(name, id, with_icons ? local_icon() : undefined)),
  };
}

/** Shown while there is nothing to choose: what belongs here, or "?". */
function no_variable(kind: VariableKind, default_word: boolean): BasicOption {
  // The value is "?" in each case, so code that looks for a missing choice need not know the word
  // shown.
  if (kind === 'list') return entry(get_intl().formatMessage({ id: 'dropdown/list' }), '?');
  return default_word ? entry(get_intl().formatMessage({ id: 'dropdown/variable' }), '?') : EMPTY_OPTION;
}

function get_variables(kind: VariableKind, default_word = false): BasicOption[] {
  // The plain list: no entry for adding, no lines and no icons, so each option is a variable or
  // the single placeholder.
  const { global, local } = global_and_local(kind, false);
  const all = [...global, ...local];
  return all.length > 0 ? all : [no_variable(kind, default_word)];
}

function get_variables_dropdown(kind: VariableKind, default_word = false): DropdownOption[] {
  const { global, local } = global_and_local(kind, true);
  const add = add_entry(kind === 'list' ? 'list' : 'variable');
  if (global.length + local.length === 0) return [add, no_variable(kind, default_word)];
  // The second line stands only between two parts that both have something. Globals b and a with a
  // local own give add, line, b, a, line, own; own by itself gives add, line, own.
  return [add, LINE, ...global, ...(global.length > 0 && local.length > 0 ? [LINE] : []), ...local];
}

function get_entity_variables_dropdown(kind: VariableKind, entity_id: string, icon_colour: string) {
  // An empty id means the current entity, as `__self` does. Ownership alone is compared here, and
  // an empty result stays empty, without a placeholder.
  const owner = entity_id === '__self' || entity_id === '' ? shown().current_entity : entity_id;
  return variables_of(kind)
    .filter(({ current_entity }) => current_entity === owner)
    .map(({ name, id }) => entry(name, id, local_icon(icon_colour)));
}

// Cloud variables and lists

const PRIVATE_IN_BLOCKS = '#iconicon_siyouyunbianliang1';

function get_cv_dropdown(kinds: CloudKind[], placeholder = '?'): DropdownOption[] {
  const lists = kinds.map((kind) =>
    cloud_variables_of(kind).map(({ name, id }) =>
      entry(name, id, kind === 'private' ? get_icon_svg(PRIVATE_IN_BLOCKS, { color: '#FFBB55' }) : undefined),
    ),
  );
  // Each kind that has variables brings its own line in front. So the first line also parts them
  // from the entry for adding, and none is left over at the end or for an empty kind.
  const options = lists.flatMap((list): DropdownOption[] => (list.length > 0 ? [LINE, ...list] : []));
  // The first kind decides what the entry adds: `public` leads to cloud_var_public, `public_list`
  // to cloud_list, and no kind at all to cloud_var_private.
  const add = add_entry(kinds[0] === 'public_list' ? 'cloud_list' : `cloud_var_${kinds[0] ?? 'private'}`);
  return [add, ...(options.length > 0 ? options : [entry(placeholder, '?')])];
}

// The rest

function scene_badge(): OptionIcon {
  // Filled by the first property read and kept, so picture, width and height come from the same
  // drawing. The scene number is that of this moment, not of when the list was made.
  let badge: ReturnType<typeof build_scene_index_icon> | undefined;
  const drawn = () => {
    badge ??= build_scene_index_icon(current_scene_number());
    return badge;
  };
  // Getters let a list be made without drawing anything. Spreading this object would run them at
  // once.
  return {
    get src() {
      return drawn().svg;
    },
    get width() {
      return drawn().width;
    },
    get height() {
      return drawn().height;
    },
    margin_right: 4,
  };
}

function get_broadcasts(): BasicOption[] {
  // One icon for all names, so a list draws its badge once at most.
  const icon = scene_badge();
  return [add_entry('broadcast'), ...broadcast_manager.get().map((name) => entry(name, name, icon))];
}

/**
 * The two phones share one shape and differ in id and colour. The drawing is passed as a function
 * with its size beside it.
 */
const phone_icon = (phone: 1 | 2, fill: string) =>
  drawn_later(
    () =>
      create_svg_element(
        'g',
        { 'data-icon-id': `__CUSTOM__mobile_num_icon_${phone}` },
        create_svg_element('rect', { x: 3, y: 1, width: 14, height: 18, rx: 3, fill: '#fff' }),
        create_svg_element('use', { 'xlink:href': '#iconicon_shoujishoubing', width: 20, height: 20, fill }),
      ),
    { width: 20, height: 20, margin_right: 4 },
  );

/** The block data provider but for its pop-ups, which the workspace adds. */
export const project_lists: Omit<BlockDataProvider, 'show_widget' | 'hide_widget'> = {
  get_audio_dropdown: until_changed(() =>
    named(app_store.get_state().audio_order_state, app_store.get_state().audio_state),
  ),
  // The pairs in midis are turned into a record by id, the form that `named` looks ids up in. The
  // list is made anew at each call.
  get_midi_dropdown() {
    const { midi_order, midis } = app_store.get_state().midi_state;
    return named(midi_order, Object.fromEntries(midis));
  },
  get_scenes: until_changed(get_scenes),
  get_actors_current_scene: until_changed(() => [
    EMPTY_OPTION,
    ...named(get_scene_actor_ids(shown().current_scene), theatre().actors),
  ]),
  get_groups_current_scene: until_changed(get_groups_current_scene),
  get_styles_current_entity: until_changed(get_styles_current_entity),
  get_current_entity: () => shown().current_entity,
  get_current_scene: () => shown().current_scene,
  get_videos: () => [EMPTY_OPTION, ...named(Object.keys(theatre().videos), theatre().videos)],
  get_broadcasts: until_changed(get_broadcasts, () => [broadcast_manager.get()]),
  // The value is the place in piano_notes counted from 0, as text. The next menu stores the same
  // places, 0 to 87, but shows them as 1 to 88.
  get_notes_dropdown: () => piano_notes.map((name, index) => entry(name, String(index))),
  get_num_notes_dropdown: () => piano_notes.map((_, index) => entry(String(index + 1), String(index))),
  get_variables: until_changed(get_variables, () => [get_intl()]),
  get_entity_variables_dropdown: until_changed(get_entity_variables_dropdown),
  get_variables_dropdown: until_changed(get_variables_dropdown, () => [get_intl()]),
  get_cv_dropdown,
  get_variables_name_by_id: (id, fallback = '') => cloud_variable_records()[id]?.name ?? fallback,
  // The entry for adding and the line stay when there are no models, followed by the placeholder.
  get_models_dropdown: () => [add_entry('model'), LINE, ...all_of(saved_part('models'))],
  get_matrix_dropdown: () => all_of(saved_part('matrix')),
  // Procedures are stored by name, as broadcasts are: text and value are the same.
  get_procedures: () => [...editor_parts.procedures.get_procedures().values()].map(({ name }) => entry(name, name)),
  get_mobile_dropdown: () => [
    entry(message('MOBILE1'), 'mobile_1', phone_icon(1, '#6388F1')),
    entry(message('MOBILE2'), 'mobile_2', phone_icon(2, '#FF7C76')),
  ],
};
