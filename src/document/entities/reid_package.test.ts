/*
 * Checks that copied and imported entities get ids and names of their own and that their scripts
 * follow them. The tests fill the freshly opened project through `project_doc_ops`, build a
 * package with `construct_copy_tpxp` and pass it, or one shaped after it, to the functions under
 * test. Since the originals stay in the document, the names of the copies have to give way to
 * theirs.
 */
import { v4 as new_id } from 'uuid';
import { beforeEach, expect, test } from 'vitest';
import type { BlockRecord } from '#plyk';
import { construct_copy_tpxp } from '../builders/construct_copy_tpxp.ts';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { open_document } from '../open_document.ts';
import type { ActorRecord, StyleRecord, VariableRecord } from '../project_document.ts';
import { MASCOT, MASCOT_GROUP, open_project, SCENE } from '../testing/open_project.ts';
import { reid_copy_package, reid_imported_entities } from './reid_package.ts';

/**
 * Full UUIDs, which the 36-character pattern for ids finds anywhere in the text of the scripts.
 */
const LOCAL = new_id();
const GLOBAL = new_id();

// `void` drops the result, because Vitest would take a function returned from this hook for its
// cleanup.
beforeEach(() => void open_project());

/**
 * Read from the document at the time of the call, as the project is opened anew before each test.
 */
const costume = () => open_document().theatre.actors[MASCOT]?.styles[2] ?? '';

/** Adds blocks that hold the given fields. */
function add_blocks(entity_id: string, blocks: (Partial<BlockRecord> & { type: string })[]) {
  // A block of the scene serves as the template and supplies the properties a test does not name.
  // The ids start at b0 on each call, so a second call for the same entity would repeat them.
  const [example] = Object.values(open_document().theatre.scenes[SCENE]?.block_data_json.blocks ?? {});
  project_doc_ops.block.mutation_update_action(entity_id, {
    insert: blocks.map((block, i) => ({ path: ['blocks', `b${i}`], value: { ...example, ...block, id: `b${i}` } })),
  });
}

test('the scripts of a copied scene mean the copy, and it has names and variables of its own', () => {
  // Both variables name the mascot as their entity, so only `is_global` decides which one is
  // copied.
  const variable = { name: 'score', current_entity: MASCOT, is_global: false } as VariableRecord;
  project_doc_ops.variable.add_variable({ ...variable, id: LOCAL });
  project_doc_ops.variable.add_variable({ ...variable, id: GLOBAL, name: 'lives', is_global: true });
  // Only a group with `is_group` set gets a unique name; the implicit one around a single actor
  // keeps its own.
  project_doc_ops.group.set_group(MASCOT_GROUP, { is_group: true, name: 'Team' });
  // The number is cut off before a free name is looked for, so the copy can be plain "Level" and
  // not "Level(3)(1)".
  project_doc_ops.scene.set_scene_props_value(SCENE, { screen_name: 'Level(3)' });
  add_blocks(MASCOT, [
    { type: 'tell', fields: { sprite: MASCOT } },
    { type: 'get_current_scene', fields: { scene: SCENE } },
    { type: 'self_set_style', shadows: { style: `<shadow><field name='style_id'>${costume()}</field></shadow>` } },
    { type: 'variables_get', fields: { VAR: LOCAL } },
    { type: 'variables_get', fields: { VAR: GLOBAL } },
  ]);
  // The scene's script refers to the actor and its variable, so one map of new ids has to serve
  // all entities of the package.
  add_blocks(SCENE, [{ type: 'get_3', fields: { sprite: MASCOT, attribute: LOCAL } }]);

  const { theatre, variables } = reid_copy_package(construct_copy_tpxp(SCENE));

  const old_ids = [SCENE, MASCOT, MASCOT_GROUP, LOCAL, ...Object.keys(open_document().theatre.styles)];
  // Searching the whole text also finds an old id left in a key or inside the XML of a shadow.
  // GLOBAL is not in the list, since scripts must go on naming it.
  expect(old_ids.filter((id) => JSON.stringify({ theatre, variables }).includes(id))).toEqual([]);
  expect(JSON.stringify(theatre)).toContain(GLOBAL);

  const [actor] = Object.values(theatre.actor);
  const [group] = Object.values(theatre.groups);
  const [copied_variable, ...others] = Object.values(variables);
  // The global variable is left out of the package, so one variable remains.
  expect(others).toEqual([]);
  expect(copied_variable).toMatchObject({ name: 'score', current_entity: actor?.id });
  expect(theatre.scene).toMatchObject({ name: 'Background(1)', screen_name: 'Level', group_order: [group?.id] });
  expect(actor).toMatchObject({ name: 'Velmora(1)', scene: theatre.scene?.id });
  expect(group).toMatchObject({ name: 'Team(1)', actors: [actor?.id] });
  expect(Object.keys(theatre.styles).sort()).toEqual(
    [...(actor?.styles ?? []), ...(theatre.scene?.styles ?? [])].sort(),
  );
  // The current style keeps its position under its new id; falling back to the first style would
  // give 0 here.
  expect(actor?.styles.indexOf(actor.current_style_id)).toBe(4);
  // Blocks that the actor had before are in this list too, hence the check for contained values
  // and not for equality.
  const fields = Object.values(actor?.block_data_json.blocks ?? {}).map((block) => Object.values(block.fields)[0]);
  expect(fields).toEqual(expect.arrayContaining([actor?.id, theatre.scene?.id, copied_variable?.id]));
});

// Ids such as "cat" are too short for the pattern, so they are replaced only in fields known to
// name an element.
test('scripts mean the copy whatever their ids look like, and keep a word that an id happens to be', () => {
  const scripts = (blocks: object[]) => ({
    blocks: Object.fromEntries(blocks.map((block, i) => [`b${i}`, { id: `b${i}`, fields: {}, shadows: {}, ...block }])),
    connections: {},
    comments: {},
  });
  // 80,000 characters of a tag that never closes: it must come back unchanged, and a search that
  // rescans the rest at each repetition would be slow.
  const endless = '<field name="a" '.repeat(5000);
  const { theatre, variables, ...copy } = construct_copy_tpxp(MASCOT);
  const [mascot] = Object.values(theatre.actor);
  // The current style still comes from the mascot and is not in this package, so the copy falls
  // back to its only style.
  const cat = {
    ...mascot,
    id: 'cat',
    styles: ['look'],
    block_data_json: scripts([
      { type: 'tell', fields: { sprite: 'cat' } },
      { type: 'text', fields: { TEXT: 'cat' } },
      { type: 'variables_get', fields: { VAR: 'score' } },
      { type: 'set_costume', shadows: { index: `<shadow><field name='style_id'>look</field></shadow>` } },
      { type: 'set_costume', shadows: { index: endless } },
    ]),
  } as unknown as ActorRecord;
  const copied = reid_copy_package({
    ...copy,
    theatre: { actor: { cat }, groups: {}, styles: { look: { id: 'look', name: 'Look' } as StyleRecord } },
    variables: { score: { id: 'score', name: 'score', is_global: false, current_entity: 'cat' } as VariableRecord },
  });
  const [actor] = Object.values(copied.theatre.actor);
  const [variable] = Object.values(copied.variables);
  // The same word "cat" is replaced as a sprite but kept as the text of a block.
  expect(Object.values(actor?.block_data_json.blocks ?? {})).toMatchObject([
    { fields: { sprite: actor?.id } },
    { fields: { TEXT: 'cat' } },
    { fields: { VAR: variable?.id } },
    { shadows: { index: `<shadow><field name='style_id'>${actor?.styles[0]}</field></shadow>` } },
    { shadows: { index: endless } },
  ]);
  expect(actor?.id).toHaveLength(36);
  expect(variable?.current_entity).toBe(actor?.id);
});

test('imported actors keep their variables', () => {
  add_blocks(MASCOT, [{ type: 'tell', fields: { sprite: MASCOT } }]);
  const { theatre } = construct_copy_tpxp(MASCOT);
  const own = { id: LOCAL, name: 'score', current_entity: MASCOT } as VariableRecord;
  // The copied package stands in for one read from files; its actors go under `entity`, the key
  // that imports use.
  const imported = reid_imported_entities({
    theatre: { entity: theatre.actor, styles: theatre.styles },
    variables: { [LOCAL]: own },
  });
  const [actor] = Object.values(imported.theatre.entity);
  // The variable is still found under its old id, and only its owner has changed.
  expect(imported.variables[LOCAL]?.current_entity).toBe(actor?.id);
  expect(actor?.name).toBe('Velmora(1)');
  const blocks = Object.values(actor?.block_data_json.blocks ?? {});
  expect(blocks.find(({ type }) => type === 'tell')?.fields).toEqual({ sprite: actor?.id });
});
