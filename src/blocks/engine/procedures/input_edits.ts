/** Value inputs of stored blocks that come, go and change places. */
import { type BlockDataJson, type BlockRecord, beside, Plyk } from '#plyk';
import type { ScriptEdit } from './script_edit.ts';

const connection_to = (input_name: string) => ({ type: 'input', input_type: 'value', input_name });

const ids_in = ({ connections }: BlockDataJson, block: BlockRecord, input: string) =>
  Object.entries(connections[block.id] ?? {}).flatMap(([id, connection]) =>
    connection.type === 'input' && connection.input_name === input ? id : [],
  );

function get_root({ blocks }: BlockDataJson, block: BlockRecord): BlockRecord {
  let root = block;
  for (let parent = blocks[root.parent_id ?? '']; parent; parent = blocks[root.parent_id ?? '']) root = parent;
  return root;
}

/** Puts the number 0 into a new input. */
export function add_number_input(edit: ScriptEdit, block: BlockRecord, input: string) {
  const id = Plyk.utils.gen_uid();
  const zero = `<shadow type="math_number" id="${id}" visible="visible"><field name="NUM" constraints="-Infinity,Infinity,0">0</field></shadow>`;
  const shadow = Plyk.json.block_dom_to_json(Plyk.utils.string_to_dom(zero), block.id).blocks[id];
  edit.set(['blocks', block.id, 'shadows', input], zero);
  edit.set(['blocks', id], { ...shadow, is_output: true });
  edit.set(['connections', id], {});
  if (!edit.scripts.connections[block.id]) edit.set(['connections', block.id], {});
  edit.set(['connections', block.id, id], connection_to(input));
}

/** Its shadow goes with it; any other block in it is set free. */
export function remove_input(edit: ScriptEdit, block: BlockRecord, input: string) {
  for (const id of ids_in(edit.scripts, block, input)) {
    edit.set(['connections', block.id, id]);
    if (edit.scripts.blocks[id]?.is_shadow) {
      edit.set(['blocks', id]);
      edit.set(['connections', id]);
    } else {
      edit.set(['blocks', id, 'parent_id'], null);
      edit.set(['blocks', id, 'location'], beside(get_root(edit.scripts, block).location));
    }
  }
  edit.set(['blocks', block.id, 'shadows', input]);
}

/** All at once, so that two inputs can swap what they hold. */
export function move_inputs(edit: ScriptEdit, block: BlockRecord, moves: { from: string; to: string }[]) {
  const contents = moves.map(({ from, to }) => ({
    to,
    ids: ids_in(edit.scripts, block, from),
    shadow: edit.scripts.blocks[block.id]?.shadows[from],
  }));
  for (const { from } of moves) edit.set(['blocks', block.id, 'shadows', from]);
  for (const { to, ids, shadow } of contents) {
    edit.set(['blocks', block.id, 'shadows', to], shadow);
    for (const id of ids) edit.set(['connections', block.id, id], connection_to(to));
  }
}
