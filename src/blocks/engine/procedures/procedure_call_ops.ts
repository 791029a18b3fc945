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
import { type CallChange, take_back_or } from './argument_history.ts';
import { add_number_input, remove_input } from './input_edits.ts';
import { ScriptEdit } from './script_edit.ts';

const { PROCEDURE_NAME } = PROCEDURE_BLOCK_FIELD_NAMES;
const { ARG_PREFIX } = PROCEDURE_BLOCK_INPUT_NAMES;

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

export function effect_of_rename_proc(
  old_name: string,
  new_name: string,
  kept: ReadonlySet<string>,
  param_names: string[],
  scripts: BlockDataJson,
) {
  const edit = new ScriptEdit(scripts);
  for (const call of Plyk.json.find_caller_blocks(scripts, old_name)) {
    if (kept.has(call.id)) {
      take_back_or(() => {})(edit, call);
      continue;
    }
    edit.set(['blocks', call.id, 'fields', PROCEDURE_NAME], new_name);
    change_mutation(edit, call, (element) => element.setAttribute('name', new_name));
  }
  // A deleted function may have left calls under the new name, without places for all parameters.
  const give_all = take_back_or(give_arguments([...param_names.entries()]));
  for (const call of Plyk.json.find_caller_blocks(edit.scripts, new_name)) give_all(edit, call);
  return edit.ops;
}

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
  { param_name, index }: { param_name: string; index: number },
  scripts: BlockDataJson,
) =>
  change_calls(
    scripts,
    procedure_name,
    take_back_or(change === 'increase' ? give_arguments([[index, param_name]]) : remove_last_argument),
  );

/** Scripts whose calls of a function have so many arguments as it takes now, under the names of its parameters. */
export function with_parameters(scripts: BlockDataJson, procedure_name: string, param_names: string[]): BlockDataJson {
  const edit = new ScriptEdit(scripts);
  for (const { id } of Plyk.json.find_caller_blocks(scripts, procedure_name)) {
    const change = (change_call: CallChange) => {
      const call = edit.scripts.blocks[id];
      if (call) change_call(edit, call);
    };
    const count = count_arguments(scripts.blocks[id]);
    for (let last = count; last > param_names.length; last -= 1) change(remove_last_argument);
    change(give_arguments([...param_names.entries()]));
  }
  return edit.scripts;
}

const count_arguments = (call?: BlockRecord) =>
  Plyk.utils.string_to_dom(call?.mutation || '<mutation/>').children.length;

/** A call that a deleted function of this name has left has some arguments already, and keeps what is in them. */
const give_arguments =
  (parameters: [index: number, name: string][]): CallChange =>
  (edit, call) => {
    const added: string[] = [];
    change_mutation(edit, call, (element) => {
      for (const [index, name] of parameters) {
        const present = element.children[index];
        if (present) {
          present.setAttribute('name', name);
          continue;
        }
        added.push(`${ARG_PREFIX}${element.children.length}`);
        const parameter = `<${PARAMETER_TAG} name="${escape_xml(name)}" value="0"/>`;
        element.append(element.ownerDocument.importNode(Plyk.utils.string_to_dom(parameter), true));
      }
    });
    for (const input of added) add_number_input(edit, call, input);
  };

const remove_last_argument: CallChange = (edit, call) => {
  let input = '';
  change_mutation(edit, call, (element) => {
    element.lastElementChild?.remove();
    input = `${ARG_PREFIX}${element.children.length}`;
  });
  remove_input(edit, call, input);
};
