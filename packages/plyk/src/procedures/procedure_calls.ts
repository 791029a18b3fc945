/** The blocks that call a child's own functions, with and without a result: a name and a socket for each parameter. */

import type { BlockRegistry } from '../definitions/definitions.ts';
import { Msg } from '../definitions/messages.ts';
import { FieldLabelSerializable } from '../fields/field_label.ts';
import type { Block } from '../model/block.ts';
import { dom_to_text, text_to_dom } from '../stored/xml_text.ts';
import {
  CALL_TYPES,
  PROCEDURE_BLOCK_FIELD_NAMES,
  PROCEDURE_BLOCK_INPUT_NAMES,
  PROCEDURE_BLOCK_TYPES,
} from './procedure_names.ts';

const { PROCEDURE_NAME } = PROCEDURE_BLOCK_FIELD_NAMES;
const { ARG_PREFIX } = PROCEDURE_BLOCK_INPUT_NAMES;

export const NUMBER_ZERO = "<shadow type='math_number'><field name='NUM'>0</field></shadow>";

/** The name of a function, with what the call notes of it: only `follow_functions` changes that. */
class FunctionLabel extends FieldLabelSerializable {
  mutation = '<mutation/>';
}

export function define_calls(Blocks: BlockRegistry) {
  for (const type of CALL_TYPES) {
    Blocks[type] = {
      keeps_itself: true,
      init() {
        this.set_colour(Msg.PROCEDURES_HUE ?? '');
        this.set_inputs_inline(true);
        this.append_dummy_input().append_field(new FunctionLabel(), PROCEDURE_NAME);
        if (type === PROCEDURE_BLOCK_TYPES.CALL_RETURN) {
          this.set_output(true);
        } else {
          this.set_previous_statement(true);
          this.set_next_statement(true);
        }
      },
      mutationToDom(this: Block) {
        return text_to_dom((this.get_field(PROCEDURE_NAME) as FunctionLabel).mutation);
      },
      domToMutation(this: Block, mutation: Element) {
        const label = this.get_field(PROCEDURE_NAME) as FunctionLabel;
        label.set_value(mutation.getAttribute('name') ?? '');
        label.mutation = dom_to_text(mutation);
        const names = [...mutation.children].map((parameter) => parameter.getAttribute('name') ?? '');
        set_parameters(this, names);
      },
    };
  }
}

const get_sockets = (call: Block) => call.inputList.filter(({ name }) => name.startsWith(ARG_PREFIX));

function set_parameters(call: Block, names: string[]) {
  for (const { name } of get_sockets(call).slice(names.length)) call.remove_input(name);
  const sockets = get_sockets(call);
  for (const [index, name] of names.entries()) {
    const label = sockets[index]?.fieldRow[0];
    if (label) label.set_value(name);
    else call.append_shadow_input(`${ARG_PREFIX}${index}`, NUMBER_ZERO).append_field(name);
  }
}
