import { beforeEach, describe, expect, test, vi } from 'vitest';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { open_document } from '../open_document.ts';
import type { ProjectDocument, VariableRecord } from '../project_document.ts';
import { project_hooks, run_close_hooks, run_open_hooks } from '../project_hooks.ts';
import { provide_saved_parts } from '../saved_parts.ts';
import { project_doc_adapter } from '../store/project_doc_store.ts';
import { MASCOT, MASCOT_GROUP, open_project, SCENE } from '../testing/open_project.ts';
import { construct_copy_tpxp } from './construct_copy_tpxp.ts';
import { generate_tpx } from './generate_tpx.ts';
import { generate_tpxp } from './generate_tpxp.ts';

const variable = (id: string, current_entity?: string): VariableRecord => ({
  id,
  name: id,
  type: 'any',
  value: 0,
  is_global: !current_entity,
  current_entity,
  theme: 'common',
  visible: true,
  scale: 1,
  offset: { x: 0, y: 0 },
  position: { x: 0, y: 0 },
});

beforeEach(() => void open_project());

describe('a saved project', () => {
  test('has its keys in order and is of this version', () => {
    const tpx = JSON.parse(JSON.stringify(generate_tpx()));
    expect(Object.keys(tpx).join(' ')).toBe(
      'hidden_toolbox work_source_label sample_id version application_version work_type size type project_name theatre ' +
        'variables variable_order cloud_variables audio audio_order midimusic midi_order matrix models toolbox ' +
        'toolbox_order last_toolbox_order hardware_type device_widget_type is_partial ai_lab broadcasts painter',
    );
    expect(Object.keys(tpx.theatre).join(' ')).toBe('scenes_order scenes actors videos styles groups timer');
    expect(tpx).toMatchObject({
      version: 25,
      application_version: '4.11.15',
      size: { width: 620, height: 900 },
      broadcasts: { toJSON: ['Hi'] },
    });
  });

  test('is the same when it is read and written again', () => {
    const text = JSON.stringify(generate_tpx());
    open_project(JSON.parse(text));
    expect(JSON.stringify(generate_tpx())).toBe(text);
  });

  test('is the caller’s own', () => {
    generate_tpx().theatre.scenes[SCENE]?.group_order.pop();
    expect(open_document().theatre.scenes[SCENE]?.group_order).toHaveLength(1);
  });

  test('holds nothing that hangs nowhere', () => {
    project_doc_ops.variable.add_variable(variable('own', MASCOT));
    project_doc_ops.variable.add_variable(variable('shared'));
    project_doc_ops.group.set_group_order_in_scene(SCENE, ['gone']);
    const { theatre, variables, variable_order } = generate_tpx();
    expect(theatre.scenes[SCENE]?.group_order).toEqual([]);
    expect([theatre.groups, theatre.actors]).toEqual([{}, {}]);
    expect(Object.keys(theatre.styles)).toEqual(theatre.scenes[SCENE]?.styles);
    expect([Object.keys(variables), variable_order]).toEqual([['shared'], ['shared']]);
  });

  test('keeps the share of a feature until that has taken over this very project', async () => {
    let tables = {};
    const open = vi.fn((tpx: ProjectDocument) => {
      tables = { ...tpx.matrix, edited: true };
    });
    const load = (matrix: ProjectDocument['matrix']) => {
      run_close_hooks();
      project_doc_adapter.createDocFromTPX({ ...open_document(), matrix });
      expect(generate_tpx().matrix).toEqual(matrix);
      return run_open_hooks(open_document());
    };
    await load({ first: { name: 'First' } });
    // The feature starts after the project was opened.
    project_hooks.add({ tables: { open } });
    provide_saved_parts('tables', { matrix: () => tables });
    expect(generate_tpx().matrix).toEqual({ first: { name: 'First' }, edited: true });

    vi.spyOn(console, 'error').mockImplementation(() => {});
    open.mockRejectedValueOnce(new Error('offline'));
    await load({ second: { name: 'Second' } });
    expect(generate_tpx().matrix).toEqual({ second: { name: 'Second' } });
  });

  test('says in its name that it is a copy', () => {
    expect(generate_tpx(true).project_name).toBe('New project-Copy');
  });
});

describe('a package', () => {
  test('of an actor holds what its scripts use and what it owns', () => {
    for (const record of [variable('own', MASCOT), variable('used'), variable('other')]) {
      project_doc_ops.variable.add_variable(record);
    }
    const blocks = open_document().theatre.actors[MASCOT]?.block_data_json.blocks;
    const [, block] = Object.entries(blocks ?? {})[0] ?? [];
    project_doc_ops.block.mutation_update_action(MASCOT, {
      insert: ['used', 'own'].map((id) => ({
        path: ['blocks', id],
        value: { ...block, id, type: 'variables_get', fields: { VAR: id } },
      })),
    });
    const tpxp = generate_tpxp(MASCOT);
    expect(tpxp.variable_order).toEqual(['used', 'own']);
    expect(Object.keys(tpxp.theatre.styles)).toHaveLength(5);
    expect(tpxp.is_partial).toBe(true);
  });

  test.each([
    ['an actor', MASCOT, { scene: false, groups: [], actors: [MASCOT], variables: ['of_actor'], styles: 5 }],
    [
      'a group',
      MASCOT_GROUP,
      { scene: false, groups: [MASCOT_GROUP], actors: [MASCOT], variables: ['of_actor'], styles: 5 },
    ],
    [
      'a scene',
      SCENE,
      { scene: true, groups: [MASCOT_GROUP], actors: [MASCOT], variables: ['of_scene', 'of_actor'], styles: 6 },
    ],
  ])('of %s to be copied holds all that it owns', (_, id, expected) => {
    for (const record of [variable('of_actor', MASCOT), variable('of_scene', SCENE), variable('global')]) {
      project_doc_ops.variable.add_variable(record);
    }
    const { theatre, variables } = construct_copy_tpxp(id);
    expect({
      scene: !!theatre.scene,
      groups: Object.keys(theatre.groups),
      actors: Object.keys(theatre.actor),
      variables: Object.keys(variables),
      styles: Object.keys(theatre.styles).length,
    }).toEqual(expected);
  });
});
