/** The block that defines a child's own function. The calls on the same workspace follow it in the same edit. */

import { type BaseEvent, CreateEvent } from '../change/events.ts';
import { BUTTON_INPUT, set_buttons } from '../definitions/basic_blocks.ts';
import type { BlockRegistry } from '../definitions/definitions.ts';
import { Msg } from '../definitions/messages.ts';
import { FieldIcon } from '../fields/field_image.ts';
import { FieldTextInput } from '../fields/field_text_input.ts';
import type { Block } from '../model/block.ts';
import { escape_text, text_to_dom } from '../stored/xml_text.ts';
import { get_calls, give_argument, remove_last_argument } from './procedure_calls.ts';
import type { ProcedureManager } from './procedure_manager.ts';
import { PROCEDURE_BLOCK_FIELD_NAMES, PROCEDURE_BLOCK_TYPES } from './procedure_names.ts';
import { add_parameter, add_parameter_socket, get_param_names, remove_last_parameter } from './procedure_parameters.ts';

const { PROCEDURE_NAME } = PROCEDURE_BLOCK_FIELD_NAMES;

/** Asks for a new name; the empty text leaves the old one. */
export type RenameCallback = (def_id: string) => Promise<string | undefined>;
export type AddParamCallback = (def_id: string) => Promise<{ param_name: string } | undefined>;

/** The name on a definition: pressing it asks for another one. */
class ProcedureNameField extends FieldTextInput {
  private readonly ask: (block: Block) => void;

  constructor(ask: (block: Block) => void) {
    super({ text: Msg.PROCEDURES_DEFNORETURN_PROCEDURE ?? '' });
    this.ask = ask;
  }

  override show_editor() {
    if (this.source_block) this.ask(this.source_block);
  }
}

export function define_definition(
  Blocks: BlockRegistry,
  manager: ProcedureManager,
  rename_callback: RenameCallback,
  add_param_callback: AddParamCallback,
) {
  // While the child is asked, a co-editor may remove the block.
  const ask_name = async ({ workspace, id }: Block) => {
    const name = await rename_callback(id);
    const definition = workspace.get_block_by_id(id);
    if (name && definition) rename(definition, name, get_calls(definition));
  };
  const ask_parameter = async ({ workspace, id }: Block) => {
    const parameter = await add_param_callback(id);
    const definition = workspace.get_block_by_id(id);
    if (parameter && definition) {
      workspace.change(() => {
        const index = get_param_names(definition).length;
        add_parameter(definition, parameter.param_name);
        for (const call of get_calls(definition)) give_argument(call, parameter.param_name, index);
      });
    }
  };

  Blocks[PROCEDURE_BLOCK_TYPES.DEF] = {
    init() {
      this.set_colour(Msg.PROCEDURES_HUE ?? '');
      this.set_inputs_inline(true);
      const head = this.append_dummy_input();
      if (Msg.BLOCK_PROCEDURE_HEAD_ICON) {
        head.append_field(new FieldIcon({ src: Msg.BLOCK_PROCEDURE_HEAD_ICON, opt_is_head: true }));
      }
      head
        .append_field(Msg.PROCEDURES_DEFNORETURN_TITLE ?? '')
        .append_field(new ProcedureNameField(ask_name), PROCEDURE_NAME);
      this.append_dummy_input(BUTTON_INPUT);
      this.append_statement_input('STACK').append_field(Msg.PROCEDURES_DEFNORETURN_DO ?? '');
      set_buttons(this, { remove: false, add: true });
    },
    mutationToDom(this: Block) {
      const names = get_param_names(this);
      return names.length > 0
        ? text_to_dom(`<mutation>${names.map((name) => `<arg name='${escape_text(name)}'/>`).join('')}</mutation>`)
        : null;
    },
    /** The scripts that hold a definition hold the blocks of its parameters too. */
    domToMutation(this: Block, mutation: Element) {
      for (const _parameter of mutation.children) add_parameter_socket(this);
    },
    addMutation(this: Block) {
      void ask_parameter(this);
    },
    removeMutation(this: Block) {
      get_calls(this).forEach(remove_last_argument);
      remove_last_parameter(this);
    },
    /** A copied definition can't keep its name; where it calls itself, it goes on doing so. */
    onchange(this: Block, event: BaseEvent) {
      if (!(event instanceof CreateEvent) || !event.ids.includes(this.id) || this.is_in_flyout) return;
      const name = this.get_field_value(PROCEDURE_NAME) ?? '';
      const free_name = manager.get_name_for(this.id, name);
      if (free_name !== name) {
        const inside = new Set(this.get_descendants());
        rename(
          this,
          free_name,
          get_calls(this).filter((call) => inside.has(call)),
        );
      }
    },
  };
}

function rename(definition: Block, name: string, calls: Block[]) {
  definition.workspace.change(() => {
    for (const block of [definition, ...calls]) block.set_field_value(PROCEDURE_NAME, name);
    // A deleted one may have left calls under this name, without places for all parameters.
    for (const call of get_calls(definition))
      for (const [index, param] of get_param_names(definition).entries()) give_argument(call, param, index);
  });
}
