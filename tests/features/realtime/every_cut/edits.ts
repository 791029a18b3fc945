import type { Doc, JSONOpList } from 'ot-json1';
import { apply_ops, record_defaults } from '#coll';
import type { ActorRecord, ProjectDocument, SceneRecord } from '#document/project_document.ts';
import { MASCOT, MASCOT_GROUP, open_project, SCENE } from '#document/testing/open_project.ts';
import { PROCEDURE_BLOCK_TYPES } from '#plyk';
import type { Friend } from '../one_process.ts';

export const project = { ...open_project(), toolbox_order: [] };
const { actors, groups, scenes } = project.theatre;
// Without large images, the runs are quick.
const style = { ...Object.values(project.theatre.styles)[0], url: '' };
const mascot = { ...actors[MASCOT], styles: [], current_style_id: '' };
project.theatre = {
  ...project.theatre,
  styles: {},
  actors: { [MASCOT]: mascot as unknown as ActorRecord },
  scenes: { [SCENE]: { ...scenes[SCENE], styles: [], current_style_id: '' } as unknown as SceneRecord },
};

const in_scene = (list: string, scene = SCENE): JSONOpList => ['theatre', 'scenes', scene, list];
/** In a list, what arrives twice shows. */
export const mark = (text: string): JSONOpList => ['toolbox_order', 0, { i: text }];
export const move_to = (x: number): JSONOpList => ['theatre', 'actors', MASCOT, 'x', { r: true, i: x }];
export const add_block = (kind: string, entity: string, id: string): JSONOpList => {
  const i = { ...record_defaults.block(), id, type: 'self_go_forward' } as unknown as Doc;
  return ['theatre', kind, entity, 'block_data_json', 'blocks', id, { i }];
};

export const define_function = (kind: string, entity: string, name: string): JSONOpList => {
  const id = `${entity} ${name}`;
  const i = {
    ...record_defaults.block(),
    id,
    type: PROCEDURE_BLOCK_TYPES.DEF,
    fields: { NAME: name },
  } as unknown as Doc;
  return ['theatre', kind, entity, 'block_data_json', 'blocks', id, { i }];
};
export const function_names = ({ theatre }: ProjectDocument) =>
  Object.values(theatre.actors)
    .flatMap(({ block_data_json }) => Object.values(block_data_json.blocks))
    .flatMap(({ type, fields }) => (type === PROCEDURE_BLOCK_TYPES.DEF ? (fields.NAME ?? '') : []))
    .sort();

export function add_actor(id: string, scene = SCENE): JSONOpList[] {
  const [style_id, group] = [`${id} style`, `${id} group`];
  const record = { ...mascot, id, scene, styles: [style_id], current_style_id: style_id };
  return [
    ['theatre', 'styles', style_id, { i: { ...style, id: style_id } as unknown as Doc }],
    ['theatre', 'actors', id, { i: record as unknown as Doc }],
    ['theatre', 'groups', group, { i: { ...groups[MASCOT_GROUP], id: group, scene, actors: [id] } as unknown as Doc }],
    [...in_scene('actors', scene), 0, { i: id }],
    [...in_scene('group_order', scene), 0, { i: group }],
  ];
}

/** One in a group of its own. */
export function delete_actor({ store }: Friend, id: string): JSONOpList[] {
  const { scenes, groups = {} } = store.getDoc()?.theatre ?? {};
  const { actors = [], group_order = [] } = scenes?.[SCENE] ?? {};
  const group = group_order.find((one) => groups[one]?.actors.includes(id)) ?? '';
  return [
    ...actors.flatMap((one, index): JSONOpList[] => (one === id ? [[...in_scene('actors'), index, { r: true }]] : [])),
    [...in_scene('group_order'), group_order.indexOf(group), { r: true }],
    ['theatre', 'groups', group, { r: true }],
    ['theatre', 'actors', id, { r: true }],
  ];
}

export const in_scripts = (...path: string[]): JSONOpList => ['theatre', 'actors', MASCOT, 'block_data_json', ...path];
export const write_number = (block_id: string, i: string): JSONOpList => [
  ...in_scripts('blocks', block_id, 'fields', 'NUM'),
  { i },
];
export const number_on = (doc: ProjectDocument, block_id: string) =>
  doc.theatre.actors[MASCOT]?.block_data_json.blocks[block_id]?.fields.NUM;
/** Takes a block out of one script and hangs it below a block of another. */
export const hang = (id: string, from: string, to: string): JSONOpList[] => [
  [...in_scripts('connections', from, id), { r: true }],
  [...in_scripts('connections', to, id), { i: { type: 'next' } }],
  [...in_scripts('blocks', id, 'parent_id'), { r: true, i: to }],
];

/** Scripts of two blocks, by the id of the first. */
export function with_scripts(...ids: string[]) {
  const step = { ...record_defaults.block(), type: 'self_go_forward' };
  const scripts = ids.flatMap((id): JSONOpList[] => [
    [...in_scripts('blocks', id), { i: { ...step, id } as unknown as Doc }],
    [...in_scripts('blocks', `${id} end`), { i: { ...step, id: `${id} end`, parent_id: id } as unknown as Doc }],
    [...in_scripts('connections', id), { i: { [`${id} end`]: { type: 'next' } } }],
    [...in_scripts('connections', `${id} end`), { i: {} }],
  ]);
  return apply_ops(project as unknown as Doc, scripts) as unknown as ProjectDocument;
}

export const with_actor = (id: string, doc: ProjectDocument = project) =>
  apply_ops(doc as unknown as Doc, add_actor(id)) as unknown as ProjectDocument;

const music = (name: string, inst: string) => ({ header: { name, tempos: [] }, tracks: [], inst, obb: '' });
export const compose = (inst: string): JSONOpList => ['midimusic', 0, 1, 'data', { r: true, i: music('old', inst) }];

export function add_piece(name: string, inst: string): JSONOpList[] {
  const piece = { id: inst, name, data: music(name, inst), vol: 100, mode: 0 };
  return [
    ['midimusic', 0, { i: [inst, piece] }],
    ['midi_order', 0, { i: inst }],
  ];
}

export const with_piece = apply_ops(project as unknown as Doc, add_piece('old', 'first')) as unknown as ProjectDocument;

const list = { ...record_defaults.variable(), id: 'list', type: 'list', value: ['old'] };
export const with_list = { ...project, variables: { list }, variable_order: ['list'] } as unknown as ProjectDocument;
export const write_list = (...value: string[]): JSONOpList => ['variables', 'list', 'value', { r: true, i: value }];

export const two_scenes: ProjectDocument = {
  ...project,
  theatre: {
    ...project.theatre,
    scenes_order: [SCENE, 'empty'],
    scenes: {
      ...project.theatre.scenes,
      empty: { ...project.theatre.scenes[SCENE], id: 'empty', actors: [], group_order: [] } as unknown as SceneRecord,
    },
  },
};

export const add_to_group = (of: string, id: string): JSONOpList => [
  'theatre',
  'groups',
  `${of} group`,
  'actors',
  0,
  { i: id },
];

/** As the panel does it, which leaves one. */
export function delete_scene({ store }: Friend, id: string): JSONOpList[] {
  const { scenes = {}, scenes_order = [] } = store.getDoc()?.theatre ?? {};
  if (scenes_order.length < 2) return [];
  const owned = [['scenes', id], ...(scenes[id]?.group_order ?? []).map((group) => ['groups', group])];
  const actors = (scenes[id]?.actors ?? []).map((actor) => ['actors', actor]);
  return [
    ['theatre', 'scenes_order', scenes_order.indexOf(id), { r: true }],
    ...[...owned, ...actors].map((path): JSONOpList => ['theatre', ...path, { r: true }]),
  ];
}
export const marks = ({ toolbox_order }: ProjectDocument) => [...toolbox_order].sort();
export const blocks = (doc: ProjectDocument, kind: 'scenes' | 'actors', id: string) =>
  Object.keys(doc.theatre[kind][id]?.block_data_json.blocks ?? {});
