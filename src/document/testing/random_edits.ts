/*
 * Gives tests a function that tries one random edit of the open project per call. Each call reads
 * the document afresh, draws a scene, an owner and ids from it, chooses a kind of edit and runs
 * one entry of that kind's list. The edit_ functions only draw values and return closures; the
 * document changes when the chosen closure runs. Guards make some entries do nothing, so a call
 * need not change anything. The seed fixes the draws but not the uuids, so compare runs by
 * structure and not by id.
 */
import { v4 as new_id } from 'uuid';
import { add_style_url } from '#assets/resources/style_url_registry.ts';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { delete_actor } from '../entities/actors.ts';
import { delete_group, ungroup } from '../entities/groups.ts';
import {
  new_actor_record,
  new_group_record,
  new_scene_record,
  new_single_actor_group,
  new_style_record_with_url,
} from '../entities/new_records.ts';
import { delete_scene } from '../entities/scenes.ts';
import { open_document } from '../open_document.ts';
import type { AudioRecord, GroupRecord, MidiEntry, SceneRecord, VariableRecord } from '../project_document.ts';
import { stage_size } from '../stage_size.ts';
import { random_numbers } from './random_numbers.ts';

const { scene, actor, group, style, variable, audio, midimusic_op, timer, video, project, broadcast } = project_doc_ops;

/** Makes edits of every kind, with whatever the open project holds at that moment. */
export function random_edits(seed: number) {
  // One generator serves all calls of the returned function, so the edits of a seed depend on how
  // many came before.
  const random = random_numbers(seed);
  // An empty list gives undefined, which the callers catch with a fallback or a guard.
  const pick = <T>(items: T[]): T | undefined => items[random(items.length)];
  const coin = () => random(2) === 1;
  const name = () => `name ${random(99)}`;
  // Around the origin: x from -300 to 299, y from -450 to 449.
  const point = () => ({ x: random(600) - 300, y: random(900) - 450 });
  // The index of an existing item, for moves within a list; `gap_in` gives a slot for inserting,
  // which may be after the last item. For three items that is 0 to 2 against 0 to 3.
  const place_in = (list: unknown[]) => random(list.length);
  const gap_in = (list: unknown[]) => random(list.length + 1);
  /** One of these properties, so that none is brought in line by the effect of another. */
  const one_of = <T extends object>(props: T) => Object.fromEntries([pick(Object.entries(props)) ?? []]) as Partial<T>;

  function new_style() {
    const made = new_style_record_with_url(name(), '', undefined, point());
    // The URL is registered under the style's id, beside the record. Since it contains the id, no
    // two styles have the same one.
    add_style_url(made.id, `data:${made.id}`);
    return made;
  }

  /** The style of a new actor or scene comes before its owner. */
  function add_style() {
    // Returns the id, so that it can be called right where a record needs a style.
    const made = new_style();
    style.add_style(made);
    return made.id;
  }

  // Building the record already adds a style to the document, so call this only inside a closure
  // that is being run.
  const new_actor = (scene_id: string) =>
    new_actor_record({ name: name(), actors_styles: [add_style()], scene: scene_id, ...point() });

  // Without an entity the variable is global, with one it belongs to that entity. The type is
  // fixed, so these edits never create a list.
  const new_variable = (current_entity?: string): VariableRecord => ({
    id: new_id(),
    name: name(),
    type: 'any',
    value: 0,
    is_global: !current_entity,
    current_entity,
    theme: 'common',
    visible: true,
    scale: 1,
    offset: { x: 0, y: 0 },
    position: point(),
  });

  const new_sound = (): AudioRecord => ({
    id: new_id(),
    name: name(),
    effects: [],
    playback_rate: 1,
    volume: 1,
    url: '',
    cdn_url: '',
  });

  const new_piece = (): MidiEntry => ({
    id: new_id(),
    name: name(),
    data: { header: { name: '', tempos: [] }, tracks: [], inst: '', obb: '' },
    vol: 100,
    mode: 0,
  });

  // A scene is deleted only while another one is left, because `edit_something` relies on finding
  // one.
  function edit_scenes(scenes_order: string[], a_scene: SceneRecord) {
    const { width, height } = pick(Object.values(stage_size)) ?? stage_size.portrait;
    return [
      () => scene.add_scene(new_scene_record(name(), [add_style()]), gap_in(scenes_order)),
      () => {
        // The scene record is made first because its actors and groups need its id, though nothing
        // adds it to the document yet.
        const copied = new_scene_record(name(), [add_style()]);
        const actors = [new_actor(copied.id), new_actor(copied.id)];
        const groups = actors.map(({ id }) => new_single_actor_group(id, copied.id));
        // The scene goes in with a `group_order` that already names its groups; the actors and
        // then the groups follow in the next two calls.
        scene.add_scene({ ...copied, group_order: groups.map(({ id }) => id) }, gap_in(scenes_order));
        actor.add_actors_by_copy(actors);
        group.add_groups_by_copy(groups);
      },
      () => scenes_order.length > 1 && delete_scene(a_scene.id, scenes_order.indexOf(a_scene.id)),
      () => scene.move_scene(place_in(scenes_order), place_in(scenes_order)),
      () => scene.set_scene_props_value(a_scene.id, one_of({ screen_name: name(), name: name(), visible: coin() })),
      () => scene.set_scene_scale(width, height),
    ];
  }

  // `an_actor` may stand in any scene, while `from` and `to` are groups of the given scene. They
  // are drawn separately, so they can be the same group, or undefined if the scene has none.
  function edit_actors(a_scene: SceneRecord, groups: Record<string, GroupRecord>, actor_ids: string[]) {
    const { id: scene_id, group_order } = a_scene;
    const an_actor = pick(actor_ids) ?? '';
    const from = groups[pick(group_order) ?? ''];
    const to = groups[pick(group_order) ?? ''];
    // All of these are drawn on each call, whichever entry runs in the end. Adding a property
    // therefore shifts the later draws of a seed.
    const new_props = {
      ...point(),
      name: name(),
      visible: coin(),
      lock: coin(),
      scale: random(200),
      rotation: random(3),
      rotation_type: random(3),
      draggable: coin(),
      editable_in_tuition_mode: coin(),
    };
    return [
      () => {
        // An actor enters a scene in a wrapper group of its own, and it is this group that takes a
        // place in `group_order`.
        const added = new_actor(scene_id);
        actor.add_actor(added, new_single_actor_group(added.id, scene_id), scene_id, gap_in(group_order));
      },
      () => to?.is_group && actor.copy_actor_in_group(new_actor(scene_id), to.id, gap_in(to.actors)),
      () => delete_actor(an_actor),
      () => an_actor && actor.set_actor_props(an_actor, one_of(new_props)),
      () => {
        // The actor may come from a wrapper or a real group, but only a real group can take it in.
        if (!from?.actors.length || !to?.is_group) return;
        // Within one group the length stays the same, so the target is an existing place; another
        // group grows by one and also offers the slot at its end. With three actors that is 0 to 2
        // or 0 to 3.
        actor.move_actor(from.id, place_in(from.actors), to.id, from === to ? place_in(to.actors) : gap_in(to.actors));
        // A wrapper is empty once its only actor has left, so it goes, too. It cannot be the
        // target, as `to` is a real group.
        if (!from.is_group) group.remove_group(from.id, scene_id, group_order.indexOf(from.id));
      },
      () => {
        // The way back: an actor leaves its group for a new wrapper. The group may be left empty,
        // which is why the length is checked before a move.
        if (!from?.is_group || !from.actors.length) return;
        const alone = new_group_record(scene_id, false);
        group.add_group(alone, scene_id, gap_in(group_order));
        // The wrapper was added empty just before, so 0 is the only slot.
        actor.move_actor(from.id, place_in(from.actors), alone.id, 0);
      },
    ];
  }

  // `is_group` is only ever switched on here, so a wrapper can become a real group but not the
  // reverse. Ungrouping and deleting are kept to real groups.
  function edit_groups({ id: scene_id, group_order }: SceneRecord, groups: Record<string, GroupRecord>) {
    const a_group = groups[pick(group_order) ?? ''];
    return [
      () => group.add_group(new_group_record(scene_id), scene_id, gap_in(group_order)),
      () => a_group && group.set_group(a_group.id, one_of({ name: name(), is_fold: coin(), is_group: true })),
      () => a_group && group.move_group(scene_id, place_in(group_order), place_in(group_order)),
      () => group.set_group_order_in_scene(scene_id, group_order.toReversed()),
      () => a_group?.is_group && ungroup(a_group.id, scene_id),
      () => a_group?.is_group && delete_group(true, a_group.id, scene_id),
      () => {
        // The copies are added before the group that lists them.
        const copies = [new_actor(scene_id), new_actor(scene_id)];
        actor.add_actors_by_copy(copies);
        const copied = { ...new_group_record(scene_id), actors: copies.map(({ id }) => id) };
        group.add_group(copied, scene_id, gap_in(group_order));
      },
    ];
  }

  // The owner is a scene or an actor, and its last style is never removed. `toReversed` makes a
  // new array, so the list read from the document stays as it was.
  function edit_styles({ id: owner_id, styles }: Pick<SceneRecord, 'id' | 'styles'>) {
    const a_style = pick(styles) ?? '';
    return [
      () => style.add_style(new_style(), owner_id, gap_in(styles)),
      () => styles.length > 1 && style.remove_style(owner_id, a_style),
      () => style.edit_style({ ...new_style(), id: a_style, adaptive: coin() }),
      () => style.set_style_props(a_style, one_of({ name: name(), adaptive: coin(), rotate_center: point() })),
      () => style.set_current_style_id(owner_id, a_style),
      () => style.set_style_order(styles.toReversed(), owner_id),
      () => style.move_style(owner_id, place_in(styles), place_in(styles)),
    ];
  }

  // A new variable is global or belongs to one of the actors: undefined is one choice among their
  // ids.
  function edit_variables(order: string[], actor_ids: string[]) {
    const variable_id = pick(order);
    // A list may come with the opened project. Its value is left alone, as the edit would put a
    // plain number in its place.
    const is_list = open_document().variables[variable_id ?? '']?.type === 'list';
    return [
      () => variable.add_variable(new_variable(pick([undefined, ...actor_ids]))),
      () => variable.add_variables_by_copy([new_variable(), new_variable()]),
      () => variable_id && variable.remove_variable(variable_id),
      () => variable_id && !is_list && variable.set_variable({ variable_id, edit_type: 'value', value: random(9) }),
      () => variable_id && variable.set_variable({ variable_id, edit_type: 'name', name: name() }),
      () => variable_id && variable.set_variable_order(place_in(order), place_in(order)),
    ];
  }

  // Sounds get a volume from 0 to 0.99, pieces one from 0 to 99. `set_midimusic` takes a whole
  // record, so the old piece is spread and one property changed; for `inst` the nested `data` is
  // spread as well.
  function edit_media(audio_order: string[], pieces: MidiEntry[], midi_order: string[], videos: string[]) {
    const a_sound = pick(audio_order);
    const a_piece = pick(pieces);
    const a_video = pick(videos);
    const size = { width: 1, height: 1, scale: 1 };
    return [
      () => audio.add_audio(new_sound()),
      () => a_sound && audio.remove_audio(a_sound),
      () => a_sound && audio.set_audio(a_sound, 'volume', random(100) / 100),
      () => a_sound && audio.set_audio_order(place_in(audio_order), place_in(audio_order)),
      () => midimusic_op.add_midimusic(new_piece(), gap_in(midi_order)),
      () => a_piece && midimusic_op.remove_midimusic(a_piece),
      () => a_piece && midimusic_op.edit_midimusic(a_piece.id, 'name', name()),
      () => a_piece && midimusic_op.edit_midimusic(a_piece.id, 'vol', random(100)),
      () => a_piece && midimusic_op.set_midimusic({ ...a_piece, mode: random(3) }),
      () => a_piece && midimusic_op.set_midimusic({ ...a_piece, data: { ...a_piece.data, inst: name() } }),
      () => a_piece && midimusic_op.set_midimusic_order(place_in(midi_order), place_in(midi_order)),
      () => video.add_video({ id: new_id(), name: name(), url: 'clip', visible: true, ...point(), ...size }),
      () => a_video && video.set_video_props(a_video, one_of({ ...point(), name: name(), visible: coin(), scale: 2 })),
      () => a_video && video.remove_video(a_video),
    ];
  }

  // The names default to none for a scene without an entry in `broadcasts`. `coin` ignores what
  // filter passes to it, so each name stays or goes by its own toss: ['Hi'] becomes ['Hi'] or [].
  const edit_broadcasts = (scene_id: string, names: string[] = []) => [
    () => broadcast.add_broadcast(scene_id, name()),
    () => broadcast.updata_broadcast(scene_id, names.filter(coin)),
  ];

  return function edit_something() {
    const { theatre, broadcasts, variable_order, audio_order, midimusic, midi_order } = open_document();
    // The cast holds as long as the opened project has a scene, since `edit_scenes` leaves the
    // last one.
    const a_scene = pick(Object.values(theatre.scenes)) as SceneRecord;
    // The scene is one candidate beside all actors of the project: with four actors it is one in
    // five.
    const owner = pick([a_scene, ...Object.values(theatre.actors)]) ?? a_scene;
    const actor_ids = Object.keys(theatre.actors);
    // Entries of `midimusic` are pairs, and the record is the second item.
    const pieces = midimusic.map(([, piece]) => piece);
    // The kind is drawn before the entry, so a long list does not crowd out a short one. With even
    // draws, renaming the project comes up once in 9 calls, and each of the 14 media edits once in
    // 126.
    const kind = pick([
      () => edit_scenes(theatre.scenes_order, a_scene),
      () => edit_actors(a_scene, theatre.groups, actor_ids),
      () => edit_groups(a_scene, theatre.groups),
      () => edit_styles(owner),
      () => edit_variables(variable_order, actor_ids),
      () => edit_media(audio_order, pieces, midi_order, Object.keys(theatre.videos)),
      () => [() => timer.add_timer(point(), 1), () => theatre.timer && timer.remove_timer()],
      () => edit_broadcasts(a_scene.id, broadcasts[a_scene.id]),
      () => [() => project.set_project_name(name())],
    ]);
    // Only the chosen kind is called, so the others draw no numbers. The second draw picks the
    // entry, which then runs.
    pick<() => unknown>(kind?.() ?? [])?.();
  };
}
