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
import { take_back_or } from './argument_history.ts';
import { add_number_input, remove_input } from './input_edits.ts';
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

export const effect_of_rename_proc = (
  old_name: string,
  new_name: string,
  kept: ReadonlySet<string>,
  scripts: BlockDataJson,
) =>
  change_calls(scripts, old_name, (edit, call) => {
    if (kept.has(call.id)) return;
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
export function effect_of_update_param(
  change: 'increase' | 'decrease',
  procedure_name: string,
  { param_name, index }: { param_name: string; index: number },
  scripts: BlockDataJson,
) {
  const parameter = `${procedure_name}(${param_name})`;
  const change_call =
    change === 'increase'
      ? take_back_or(`add ${parameter}`, `remove ${parameter}`, give_argument(param_name, index))
      : take_back_or(`remove ${parameter}`, `add ${parameter}`, remove_last_argument);
  return change_calls(scripts, procedure_name, change_call);
}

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
    for (const name of param_names.slice(count)) change(add_argument(name));
    change((_, call) => change_mutation(edit, call, (element) => name_arguments(element, param_names)));
  }
  return edit.scripts;
}

const count_arguments = (call?: BlockRecord) =>
  Plyk.utils.string_to_dom(call?.mutation || '<mutation/>').children.length;

function name_arguments({ children }: Element, names: string[]) {
  for (const [index, name] of names.entries()) children[index]?.setAttribute('name', name);
}

/** A call that a deleted function of this name has left has the argument already, and keeps what is in it. */
const give_argument =
  (param_name: string, index: number): CallChange =>
  (edit, call) => {
    if (index >= count_arguments(call)) return add_argument(param_name)(edit, call);
    change_mutation(edit, call, ({ children }) => children[index]?.setAttribute('name', param_name));
  };

const add_argument =
  (param_name: string): CallChange =>
  (edit, call) => {
    let input = '';
    change_mutation(edit, call, (element) => {
      input = `${ARG_PREFIX}${element.children.length}`;
      const parameter = `<${PARAMETER_TAG} name="${escape_xml(param_name)}" value="0"/>`;
      element.append(element.ownerDocument.importNode(Plyk.utils.string_to_dom(parameter), true));
    });
    add_number_input(edit, call, input);
  };

const remove_last_argument: CallChange = (edit, call) => {
  let input = '';
  change_mutation(edit, call, (element) => {
    element.lastElementChild?.remove();
    input = `${ARG_PREFIX}${element.children.length}`;
  });
  remove_input(edit, call, input);
};
