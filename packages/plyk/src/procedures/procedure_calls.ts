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
  start_value = '0';
}

/** The name of a function, with what stored calls note of it. */
class FunctionLabel extends FieldLabelSerializable {
  notes: { name: string; value: string }[] = [];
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
        const { notes } = this.get_field(PROCEDURE_NAME) as FunctionLabel;
        const attributes = notes.map(({ name, value }) => ` ${name}='${escape_text(value)}'`);
        const name = escape_text(this.get_field_value(PROCEDURE_NAME) ?? '');
        const parameters = get_labels(this).map(
          (label) =>
            `<${PARAMETER_TAG} name='${escape_text(label.get_text())}' value='${escape_text(label.start_value)}'/>`,
        );
        return text_to_dom(`<mutation name='${name}'${attributes.join('')}>${parameters.join('')}</mutation>`);
      },
      domToMutation(this: Block, mutation: Element) {
        this.set_field_value(PROCEDURE_NAME, mutation.getAttribute('name') ?? '');
        const label = this.get_field(PROCEDURE_NAME) as FunctionLabel;
        label.notes = [...mutation.attributes].flatMap(({ name, value }) => (name === 'name' ? [] : { name, value }));
        set_parameters(this, [...mutation.children]);
      },
    };
  }
}

const get_sockets = (call: Block) => call.inputList.filter(({ name }) => name.startsWith(ARG_PREFIX));
const get_labels = (call: Block) => get_sockets(call).flatMap(({ fieldRow }) => fieldRow as ParameterLabel[]);

function set_parameters(call: Block, parameters: Element[]) {
  for (const { name } of get_sockets(call).slice(parameters.length)) call.remove_input(name);
  const labels = get_labels(call);
  for (const [index, parameter] of parameters.entries()) {
    const label = labels[index] ?? new ParameterLabel();
    label.set_value(parameter.getAttribute('name') ?? '');
    label.start_value = parameter.getAttribute('value') ?? '0';
    if (!labels[index]) call.append_shadow_input(`${ARG_PREFIX}${index}`, NUMBER_ZERO).append_field(label);
  }
}
