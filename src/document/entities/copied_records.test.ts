import { expect, test } from 'vitest';
import { type BlockRecord, ProcedureManager } from '#plyk';
import { connect_editor_parts } from '../editor_parts.ts';
import type { ActorRecord } from '../project_document.ts';
import { open_project } from '../testing/open_project.ts';
import { receive_copies } from './copied_records.ts';

function actor_with(id: string, type: string): ActorRecord {
  const block = { id, type, fields: { NAME: 'jump' }, mutation: '<mutation name="jump"/>' } as unknown as BlockRecord;
  return { id, block_data_json: { blocks: { [id]: block }, connections: { [id]: {} }, comments: {} } } as ActorRecord;
}

test('an actor that is copied with another one calls the function of that copy', () => {
  open_project();
  const procedures = new ProcedureManager(() => []);
  procedures.load_from_json(actor_with('original', 'procedures_2_defnoreturn').block_data_json, false);
  connect_editor_parts({ receive_scripts: (scripts) => procedures.load_from_json(scripts, true) });

  const copies = [actor_with('caller', 'procedures_2_callnoreturn'), actor_with('owner', 'procedures_2_defnoreturn')];
  const kept = copies.map(receive_copies(copies, 'scene')).map(({ block_data_json }) => block_data_json.blocks);
  expect(kept).toMatchObject([{ caller: { fields: { NAME: 'jump2' } } }, { owner: { fields: { NAME: 'jump2' } } }]);
  expect(procedures.get_procedure_by_caller_id('caller')?.def_id).toBe('owner');
});
