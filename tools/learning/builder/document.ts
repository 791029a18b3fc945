/** Makes the project document of a work: its records here, its scripts and lettering in the editor. */

import { APPLICATION_VERSION, WORK_TYPE } from '#app/config/application.ts';
import { record_defaults as defaults } from '#coll';
import { type ProjectDocument, type VariableRecord, WorkSourceLabel } from '#document/project_document.ts';
import { default_toolbox } from '#document/templates/toolbox_defaults.ts';
import type { MlModelRecord } from '#features/ai/models/ml_model_manager.ts';
import type { BlockDataJson } from '#plyk';
import type { BlockSource, Named, Part, Script } from '../source/script.ts';
import type { ActorSource, Language, Lettering, SceneSource, VariableSource, Work } from '../source/work.ts';
import { uuid_of, with_stable_ids } from './ids.ts';
import { library_files } from './library.ts';
import { translator } from './translate.ts';

/**
 * The two steps that need the editor's page. The rest of a document is built in Node, so a stub is
 * enough where no page is open yet.
 */
export type Editor = {
  build_scripts(scripts: Script[]): Promise<BlockDataJson>;
  draw_lettering(lettering: Lettering, language: Language): Promise<string>;
};

const BACKGROUND = { zh: '背景', tw: '背景', en: 'Background' };
const CENTER = { x: 0, y: 0 };

/**
 * The categories that the work names are switched on over the defaults; what else
 * `default_toolbox` returns is spread in as it is.
 */
function empty_document(work: Work, project_name: string): ProjectDocument {
  const { toolbox, ...orders } = default_toolbox();
  return {
    hidden_toolbox: { toolbox: [], blocks: [] },
    work_source_label: WorkSourceLabel.SAMPLE,
    version: 25,
    application_version: APPLICATION_VERSION,
    work_type: WORK_TYPE,
    size: { width: 620, height: 900 },
    type: 1,
    project_name,
    theatre: { scenes_order: [], scenes: {}, actors: {}, videos: {}, styles: {}, groups: {}, timer: {} },
    variables: {},
    variable_order: [],
    cloud_variables: {},
    audio: {},
    audio_order: [],
    midimusic: [],
    midi_order: [],
    matrix: {},
    models: {},
    toolbox: { ...toolbox, ...Object.fromEntries((work.toolbox ?? []).map((name) => [name, true])) },
    ...orders,
    hardware_type: '',
    is_partial: false,
    ai_lab: {},
    broadcasts: {},
    painter: { color: [] },
  };
}

/**
 * Fills the empty document in an order that the scripts rely on: variables, pieces and models come
 * first, then the scenes, each after its actors. Variables and models in scripts are looked up in
 * what is recorded by then, so one added later would count as missing. Entities are built one at a
 * time, because the editor has one workspace, which is cleared for each.
 */
export async function build_document(work: Work, language: Language, editor: Editor): Promise<ProjectDocument> {
  const translate = translator(work, language);
  // Names go in untranslated, so a thing has the same id in every language. The work's name leads
  // the path, which keeps equal names in two works apart.
  const id_of = (...path: string[]) => uuid_of(work.name, ...path);
  const tpx = empty_document(work, translate(work.name));
  const { theatre } = tpx;

  // Without an owner the variable is global, and its id has an empty part where the owner's id
  // would be. Texts are translated, in lists too, and numbers stay. A variable without a monitor
  // is hidden, at x = 10 - 620 / 2 = -300 and y = 900 / 2 - 10 = 440.
  function add_variable({ name, value, monitor }: VariableSource, owner?: string) {
    const text = (item: number | string) => (typeof item === 'string' ? translate(item) : item);
    const record: VariableRecord = {
      id: id_of('variable', owner ?? '', name),
      name: translate(name),
      type: Array.isArray(value) ? 'list' : 'any',
      value: Array.isArray(value) ? value.map(text) : text(value),
      is_global: !owner,
      ...(owner && { current_entity: owner }),
      theme: monitor?.theme ?? 'common',
      visible: monitor !== undefined && !monitor.hidden,
      scale: monitor?.scale ?? 1,
      offset: CENTER,
      position: { x: monitor?.x ?? 10 - tpx.size.width / 2, y: monitor?.y ?? tpx.size.height / 2 - 10 },
    };
    tpx.variables[record.id] = record;
    tpx.variable_order.push(record.id);
  }

  // A library file is named as `cdn_url`: the editor fetches it from beside the page, and embeds or uploads it at a save.
  async function add_styles({ styles }: ActorSource, owner: string) {
    const ids: string[] = [];
    const add = (key: string, name: string, url: string, cdn_url = '') => {
      const id = id_of('style', owner, key);
      theatre.styles[id] = { id, name, rotate_center: CENTER, url, cdn_url, pivot: CENTER };
      ids.push(id);
    };
    for (const style of styles) {
      if (typeof style === 'string') {
        // An animation gives a style for each frame, with the file's name as key, so a script can
        // name a single frame.
        for (const { key, names, url } of library_files(style, 'svg')) add(key, names[language], '', url);
      } else {
        const url =
          'svg' in style
            ? `data:image/svg+xml;base64,${Buffer.from(style.svg).toString('base64')}`
            : await editor.draw_lettering({ ...style, text: translate(style.text) }, language);
        add(style.name, translate(style.name), url);
      }
    }
    return ids;
  }

  function add_sound(name: string) {
    const id = id_of('sound', name);
    // A sound that is already recorded gives an empty list, so a second use only returns the id.
    for (const { names, url: cdn_url } of tpx.audio[id] ? [] : library_files(name, 'mp3')) {
      tpx.audio[id] = { id, name: names[language], effects: [], playback_rate: 100, volume: 100, cdn_url, url: '' };
      tpx.audio_order.push(id);
    }
    return id;
  }

  /** The scripts with ids in place of names, and their texts translated. */
  function resolve_scripts({ scripts = [] }: ActorSource, owner: string, scene: SceneSource): Script[] {
    const known = (id: string, records: object) => (id in records ? id : undefined);
    const lookups: Record<Named['kind'], (name: string) => string | undefined> = {
      text: translate,
      sound: add_sound,
      // Checked against the source, not the records: a script may name an actor that is built
      // later.
      actor: (name) => scene.actors.find((one) => one.name === name) && id_of('actor', scene.name, name),
      scene: (name) => work.scenes.find((one) => one.name === name) && id_of('scene', name),
      piece: (name) => work.pieces?.[name] && id_of('piece', name),
      model: (name) => known(id_of('model', name), tpx.models),
      style: (name) => known(id_of('style', owner, name), theatre.styles),
      // An entity's own variable hides a global one of the same name.
      variable: (name) =>
        known(id_of('variable', owner, name), tpx.variables) ?? known(id_of('variable', '', name), tpx.variables),
      // Collects the scene's messages as its scripts mention them; the set keeps each once, in the
      // order of first use.
      message(name) {
        const scene_id = id_of('scene', scene.name);
        tpx.broadcasts[scene_id] = [...new Set([...(tpx.broadcasts[scene_id] ?? []), translate(name)])];
        return translate(name);
      },
    };
    // Plain numbers and strings stay as they are. A list is a stack of blocks and an object with a
    // `type` is one block; both lead back here for their own parts. What remains is a `Named`, and
    // a name that is not found stops the build.
    function resolve(part: Part): Part {
      if (typeof part !== 'object') return part;
      if (Array.isArray(part)) return part.map(resolve_block);
      if ('type' in part) return resolve_block(part);
      const name = lookups[part.kind](part.name);
      if (name === undefined) throw new Error(`${work.name}, ${scene.name}: there is no ${part.kind} "${part.name}"`);
      return { ...part, name };
    }
    // In a mutation only the text between double braces is translated, and the braces go:
    // `{{Hello}}` becomes the translation of `Hello`.
    const resolve_block = (block: BlockSource): BlockSource => ({
      ...block,
      mutation: block.mutation?.replace(/\{\{(.*?)\}\}/g, (_, text: string) => translate(text)),
      parts: Object.fromEntries(Object.entries(block.parts).map(([name, part]) => [name, resolve(part)])),
    });
    return scripts.map(({ comment, blocks, at }) => ({
      comment: comment && translate(comment),
      blocks: blocks.map(resolve_block),
      at,
    }));
  }

  // Serves actors and scenes alike. Variables and styles are added before the scripts that look
  // them up. The direction is turned from degrees into radians, so 90 becomes about 1.57, and the
  // first style is the current one. The resolved scripts also go as text to `with_stable_ids`,
  // which leaves the ids found in them unchanged.
  async function entity_record(source: ActorSource, id: string, scene: SceneSource) {
    for (const variable of source.variables ?? []) add_variable(variable, id);
    const styles = await add_styles(source, id);
    const scripts = resolve_scripts(source, id, scene);
    return {
      id,
      name: translate(source.name),
      x: source.x ?? 0,
      y: source.y ?? 0,
      scale: source.scale ?? 100,
      rotation: ((source.direction ?? 0) / 180) * Math.PI,
      rotation_type: source.rotation_type ?? 0,
      draggable: false,
      visible: !source.hidden,
      current_style_id: styles[0] ?? '',
      styles,
      workspace_offset: { x: 100, y: 30 },
      block_data_json: with_stable_ids(await editor.build_scripts(scripts), id, JSON.stringify(scripts)),
    };
  }

  for (const variable of work.variables ?? []) add_variable(variable);
  for (const [name, data] of Object.entries(work.pieces ?? {})) {
    const id = id_of('piece', name);
    tpx.midimusic.push([id, { id, name: translate(name), data, vol: 100, mode: 0 }]);
    tpx.midi_order.push(id);
  }
  for (const name of work.models ?? []) {
    const id = id_of('model', name);
    const model: MlModelRecord = { id, name: translate(name), output_value: [], training_times: 0 };
    tpx.models[id] = model;
  }
  for (const source of work.scenes) {
    const scene = id_of('scene', source.name);
    const actors: string[] = [];
    const group_order: string[] = [];
    // Set before the actors are built, so a scene without messages has an empty list too.
    tpx.broadcasts[scene] = [];
    for (const actor of source.actors) {
      const [id, group] = [id_of('actor', source.name, actor.name), id_of('group', source.name, actor.name)];
      const record = await entity_record(actor, id, source);
      theatre.actors[id] = { ...defaults.actor(), ...record, scene };
      theatre.groups[group] = {
        id: group,
        name: '',
        is_fold: false,
        is_group: false,
        actors: [id],
        scene,
        visible: true,
      };
      actors.push(id);
      group_order.push(group);
    }
    // The scene goes through the same steps as an actor. Its own name then moves to `screen_name`,
    // and `name` says background.
    const record = await entity_record(source, scene, source);
    theatre.scenes[scene] = { ...record, name: BACKGROUND[language], screen_name: record.name, actors, group_order };
    theatre.scenes_order.push(scene);
  }
  return tpx;
}
