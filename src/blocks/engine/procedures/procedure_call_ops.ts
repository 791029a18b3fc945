/** What a change of a function means for its calls in the stored scripts of one entity, as operations on them. */
import { escape_xml } from '#app/utils/texts.ts';
import {
  type BlockDataJson,
  type BlockRecord,
  PARAMETER_TAG,
  Plyk,
  PROCEDURE_BLOCK_FIELD_NAMES,
  PROCEDURE_BLOCK_INPUT_NAMES,
  PROCEDURE_BLOCK_TYPES,
} from '#plyk';
import { ScriptEdit } from './script_edit.ts';

const { PROCEDURE_NAME } = PROCEDURE_BLOCK_FIELD_NAMES;
const { ARG_PREFIX } = PROCEDURE_BLOCK_INPUT_NAMES;

type CallChange = (edit: ScriptEdit, call: BlockRecord) => void;

function change_calls(scripts: BlockDataJson, procedure_name: string, change: CallChange) {
  const edit = new ScriptEdit(scripts);
  for (const call of Plyk.json.find_caller_blocks(scripts, procedure_name)) change(edit, call);
  return edit.ops;
}

/** A call repeats the name and the parameters of its function in its mutation. */
function change_mutation(edit: ScriptEdit, { id, mutation }: BlockRecord, change: (element: Element) => void) {
  const element = Plyk.utils.string_to_dom(mutation || '<mutation/>');
  change(element);
  edit.set(['blocks', id, 'mutation'], Plyk.utils.dom_to_string(element));
}

export const effect_of_rename_proc = (old_name: string, new_name: string, scripts: BlockDataJson) =>
  change_calls(scripts, old_name, (edit, call) => {
    edit.set(['blocks', call.id, 'fields', PROCEDURE_NAME], new_name);
    change_mutation(edit, call, (element) => element.setAttribute('name', new_name));
  });

export const effect_of_update_disabled = (
  procedure_name: string,
  no_return: boolean,
  with_return: boolean,
  scripts: BlockDataJson,
) =>
  change_calls(scripts, procedure_name, (edit, { id, type, disabled }) => {
    const is_disabled = type === PROCEDURE_BLOCK_TYPES.CALL_RETURN ? with_return : no_return;
    // "Not disabled" is stored in two ways.
    if ((disabled ?? false) !== is_disabled) edit.set(['blocks', id, 'disabled'], is_disabled || null);
  });

/** Parameters come and go at the end. */
export const effect_of_update_param = (
  change: 'increase' | 'decrease',
  procedure_name: string,
  param_name: string,
  scripts: BlockDataJson,
) => change_calls(scripts, procedure_name, change === 'increase' ? add_argument(param_name) : remove_last_argument);

const add_argument =
  (param_name: string): CallChange =>
  (edit, call) => {
    let input = '';
    change_mutation(edit, call, (element) => {
      input = `${ARG_PREFIX}${element.children.length}`;
      const parameter = `<${PARAMETER_TAG} name="${escape_xml(param_name)}" value="0"/>`;
      element.append(element.ownerDocument.importNode(Plyk.utils.string_to_dom(parameter), true));
    });
    const id = Plyk.utils.gen_uid();
    const zero = `<shadow type="math_number" id="${id}" visible="visible"><field name="NUM" constraints="-Infinity,Infinity,0">0</field></shadow>`;
    const shadow = Plyk.json.block_dom_to_json(Plyk.utils.string_to_dom(zero), call.id).blocks[id];
    edit.set(['blocks', call.id, 'shadows', input], zero);
    edit.set(['blocks', id], { ...shadow, is_output: true });
    edit.set(['connections', id], {});
    if (!edit.scripts.connections[call.id]) edit.set(['connections', call.id], {});
    edit.set(['connections', call.id, id], { type: 'input', input_type: 'value', input_name: input });
  };

/** A block set free lies beside the script that it was in. */
const BESIDE = 40;

const remove_last_argument: CallChange = (edit, call) => {
  const { blocks, connections } = edit.scripts;
  let input = '';
  change_mutation(edit, call, (element) => {
    element.lastElementChild?.remove();
    input = `${ARG_PREFIX}${element.children.length}`;
  });
  for (const [id, connection] of Object.entries(connections[call.id] ?? {})) {
    if (connection.type !== 'input' || connection.input_name !== input) continue;
    edit.set(['connections', call.id, id]);
    if (blocks[id]?.is_shadow) {
      edit.set(['blocks', id]);
      edit.set(['connections', id]);
    } else {
      const [x, y] = get_root(edit.scripts, call).location;
      edit.set(['blocks', id, 'parent_id'], null);
      edit.set(['blocks', id, 'location'], [x + BESIDE, y + BESIDE]);
    }
  }
  edit.set(['blocks', call.id, 'shadows', input]);
};

function get_root({ blocks }: BlockDataJson, block: BlockRecord): BlockRecord {
  let root = block;
  for (let parent = blocks[root.parent_id ?? '']; parent; parent = blocks[root.parent_id ?? '']) root = parent;
  return root;
}
