import { expect, test } from 'vitest';
import type { CompiledBlock, CompiledEntity, VornUtil } from '#vorn';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { connect_editor_parts } from '../editor_parts.ts';
import type { ActorRecord } from '../project_document.ts';
import { MASCOT, MASCOT_GROUP, open_project, SCENE } from '../testing/open_project.ts';
import { generate_tpxc } from './generate_tpxc.ts';

test('a published project has compiled scripts in place of blocks, and its actors from the bottom to the top', () => {
  open_project();
  const below = { id: 'below', styles: [] as string[] } as ActorRecord;
  project_doc_ops.actor.copy_actor_in_group(below, MASCOT_GROUP);
  const wait: CompiledBlock = { id: 'b', type: 'wait', params: { NUM: 0.2, unit: 's' } };
  const entity: CompiledEntity = { id: MASCOT, compiled_block_map: { b: wait }, procedures: {}, running_group_id: {} };
  connect_editor_parts({
    compile_driver: {
      compile_all_workspaces: () => [entity],
      order_compile_result_by_scene: (result) => result,
      util: {
        block: { ast_for_each: (tree: CompiledBlock, visit: (block: CompiledBlock) => void) => visit(tree) },
        misc: { ce_without_cyclical_references: (compiled: CompiledEntity) => structuredClone(compiled) },
      } as VornUtil,
    },
  });
  const { theatre, compile_result } = generate_tpxc();
  expect(theatre.scenes[SCENE]?.actors).toEqual(['below', MASCOT]);
  expect(JSON.stringify(theatre)).not.toContain('block_data_json');
  expect(compile_result[0]?.compiled_block_map.b?.params).toEqual({ NUM: '0.2', unit: 's' });
  expect(wait.params.NUM).toBe(0.2);
});
