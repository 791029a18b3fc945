import { expect, test, vi } from 'vitest';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { new_actor_record } from '#document/entities/new_records.ts';
import { open_document } from '#document/open_document.ts';
import type { VariableRecord } from '#document/project_document.ts';
import { MASCOT_GROUP, open_project, SCENE } from '#document/testing/open_project.ts';
import { remove_actor } from './entity_commands.ts';

vi.mock('#runtime/control/run_control.ts', () => ({ request_stop() {} }));

test.each(['a note', 'a list', 'a lock', 'nothing'])('an actor with %s goes after a question only if so', (holds) => {
  open_project();
  const actor = new_actor_record({ name: 'Fish', actors_styles: [], scene: SCENE });
  const comments = Object.fromEntries(holds === 'a note' ? [['plan', {} as never]] : []);
  project_doc_ops.actor.copy_actor_in_group(
    { ...actor, lock: holds === 'a lock', block_data_json: { blocks: {}, connections: {}, comments } },
    MASCOT_GROUP,
    0,
  );
  const list = { id: 'words', name: 'words', value: ['a'], is_global: false, current_entity: actor.id };
  if (holds === 'a list') project_doc_ops.variable.add_variable(list as VariableRecord);
  remove_actor(actor.id);
  expect(actor.id in open_document().theatre.actors).toBe(holds !== 'nothing');
});
