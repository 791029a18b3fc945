/** The parameters of a definition: each is a block in a socket of its own, from which reporters of it are dragged. */
import { BUTTON_INPUT, set_buttons } from '../definitions/basic_blocks.ts';
import type { BlockRegistry } from '../definitions/definitions.ts';
import { Msg } from '../definitions/messages.ts';
import { FieldLabelSerializable } from '../fields/field_label.ts';
import type { Block } from '../model/block.ts';
import { NUMBER_ZERO } from './procedure_calls.ts';
import { PARAMETER_INPUT } from './procedure_names.ts';

const REPORTER = 'procedures_2_parameter';
const STABLE_PARAMETER = 'procedures_2_stable_parameter';

export function define_parameters(Blocks: BlockRegistry) {
  define_parameter(Blocks, REPORTER, {});
  define_parameter(Blocks, STABLE_PARAMETER, {
    /** It goes by the button of its definition, whatever stored scripts say. */
    is_deletable: () => false,
    /** The parameter stays in its definition; what is dragged out is a reporter of it. */
    make_drag_copy(this: Block) {
      return this.workspace.change(() => {
        const copy = this.workspace.new_block(REPORTER);
        copy.set_field_value('param_name', this.get_field_value('param_name') ?? '');
        copy.move_to(...this.get_location());
        return copy;
      });
    },
  });
}

function define_parameter(Blocks: BlockRegistry, type: string, members: object & ThisType<Block>) {
  Blocks[type] = {
    ...members,
    init() {
      this.set_colour(Msg.PROCEDURES_HUE ?? '');
      this.append_dummy_input().append_field(new FieldLabelSerializable(), 'param_name');
      // Only parameters fit into the head of a definition, and they nowhere else.
      this.set_output(true, type === STABLE_PARAMETER ? STABLE_PARAMETER : null);
    },
  };
}

const get_sockets = (definition: Block) => definition.inputList.filter(({ name }) => name.startsWith(PARAMETER_INPUT));

export const get_param_names = (definition: Block): string[] =>
  get_sockets(definition).map(({ connection }) => connection?.targetBlock()?.get_field_value('param_name') ?? '');

export function add_parameter(definition: Block, name: string) {
  const parameter = definition.workspace.new_block(STABLE_PARAMETER);
  parameter.set_field_value('param_name', name);
  const { connection } = add_parameter_socket(definition);
  if (connection && parameter.output_connection) connection.connect(parameter.output_connection);
}

function add_parameter_socket(definition: Block) {
  const name = `${PARAMETER_INPUT}${get_sockets(definition).length}`;
  const socket = definition.append_shadow_input(name, NUMBER_ZERO, BUTTON_INPUT).set_check(STABLE_PARAMETER);
  update_buttons(definition);
  return socket;
}

export function set_parameter_sockets(definition: Block, count: number) {
  for (const { name } of get_sockets(definition).slice(count)) definition.remove_input(name);
  while (get_sockets(definition).length < count) add_parameter_socket(definition);
  update_buttons(definition);
}

export function remove_last_parameter(definition: Block) {
  const last = get_sockets(definition).at(-1);
  if (last) {
    last.connection?.targetBlock()?.dispose();
    definition.remove_input(last.name);
    update_buttons(definition);
  }
}

const update_buttons = (definition: Block) =>
  set_buttons(definition, { remove: get_sockets(definition).length > 0, add: true });
