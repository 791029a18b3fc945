/** The blocks that call a child's own functions, with and without a result: a name and a socket for each parameter. */

import type { BlockRegistry } from '../definitions/definitions.ts';
import { Msg } from '../definitions/messages.ts';
import { FieldLabel, FieldLabelSerializable } from '../fields/field_label.ts';
import type { Block } from '../model/block.ts';
import { escape_text, text_to_dom } from '../stored/xml_text.ts';
import {
  CALL_TYPES,
  PARAMETER_TAG,
  PROCEDURE_BLOCK_FIELD_NAMES,
  PROCEDURE_BLOCK_INPUT_NAMES,
  PROCEDURE_BLOCK_TYPES,
} from './procedure_names.ts';

const { PROCEDURE_NAME } = PROCEDURE_BLOCK_FIELD_NAMES;
const { ARG_PREFIX } = PROCEDURE_BLOCK_INPUT_NAMES;

export const NUMBER_ZERO = "<shadow type='math_number'><field name='NUM'>0</field></shadow>";

/** The name of a parameter, with the start value that stored calls note beside it. */
class ParameterLabel extends FieldLabel {
  readonly start_value: string;

  constructor(param_name: string, start_value: string) {
    super({ text: param_name });
    this.start_value = start_value;
  }
}

export function define_calls(Blocks: BlockRegistry) {
  for (const type of CALL_TYPES) {
    Blocks[type] = {
      init() {
        this.set_colour(Msg.PROCEDURES_HUE ?? '');
        this.set_inputs_inline(true);
        this.append_dummy_input().append_field(new FieldLabelSerializable(), PROCEDURE_NAME);
        if (type === PROCEDURE_BLOCK_TYPES.CALL_RETURN) {
          this.set_output(true);
        } else {
          this.set_previous_statement(true);
          this.set_next_statement(true);
        }
      },
      mutationToDom(this: Block) {
        const name = escape_text(this.get_field_value(PROCEDURE_NAME) ?? '');
        const labels = get_arguments(this).flatMap(({ fieldRow }) => fieldRow as ParameterLabel[]);
        const parameters = labels.map(
          (label) =>
            `<${PARAMETER_TAG} name='${escape_text(label.get_text())}' value='${escape_text(label.start_value)}'/>`,
        );
        return text_to_dom(`<mutation name='${name}'>${parameters.join('')}</mutation>`);
      },
      domToMutation(this: Block, mutation: Element) {
        this.set_field_value(PROCEDURE_NAME, mutation.getAttribute('name') ?? '');
        for (const parameter of mutation.children) {
          add_argument(this, parameter.getAttribute('name') ?? '', parameter.getAttribute('value') ?? '0');
        }
      },
    };
  }
}

/** The calls of a definition on the same workspace. */
export function get_calls(definition: Block): Block[] {
  const name = definition.get_field_value(PROCEDURE_NAME);
  return definition.workspace
    .get_all_blocks()
    .filter((block) => CALL_TYPES.includes(block.type) && block.get_field_value(PROCEDURE_NAME) === name);
}

const get_arguments = (call: Block) => call.inputList.filter(({ name }) => name.startsWith(ARG_PREFIX));

function add_argument(call: Block, param_name: string, start_value = '0') {
  const socket = call.append_shadow_input(`${ARG_PREFIX}${get_arguments(call).length}`, NUMBER_ZERO);
  socket.append_field(new ParameterLabel(param_name, start_value));
}

/** A call that a deleted function of this name has left has the socket already, and keeps what is in it. */
export function give_argument(call: Block, param_name: string, index: number) {
  const label = get_arguments(call)[index]?.fieldRow[0];
  if (label) label.set_value(param_name);
  else add_argument(call, param_name);
}

export function remove_last_argument(call: Block) {
  const last = get_arguments(call).at(-1);
  if (last) call.remove_input(last.name);
}

/** Parameters come and go at the end: the arguments before the first other one stay. */
export function replace_arguments(call: Block, old_names: string[], names: string[]) {
  const kept = old_names.findIndex((name, index) => name !== names[index]);
  const first = kept < 0 ? old_names.length : kept;
  for (const _name of old_names.slice(first)) remove_last_argument(call);
  for (const [index, name] of names.entries()) if (index >= first) give_argument(call, name, index);
}
