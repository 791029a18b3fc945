/** The block that defines a child's own function. The calls on the same workspace follow it in the same edit. */

import { BUTTON_INPUT, set_buttons } from '../definitions/basic_blocks.ts';
import type { BlockRegistry } from '../definitions/definitions.ts';
import { Msg } from '../definitions/messages.ts';
import { FieldIcon } from '../fields/field_image.ts';
import { FieldTextInput } from '../fields/field_text_input.ts';
import type { Block } from '../model/block.ts';
import { escape_text, text_to_dom } from '../stored/xml_text.ts';
import { PROCEDURE_BLOCK_FIELD_NAMES, PROCEDURE_BLOCK_TYPES } from './procedure_names.ts';
import {
  add_parameter,
  get_param_names,
  remove_last_parameter,
  set_parameter_sockets,
} from './procedure_parameters.ts';

const { PROCEDURE_NAME } = PROCEDURE_BLOCK_FIELD_NAMES;

/** Asks for a new name; the empty text leaves the old one. */
export type RenameCallback = (def_id: string) => Promise<string | undefined>;
export type AddParamCallback = (def_id: string) => Promise<{ param_name: string } | undefined>;

/** The name on a definition: pressing it asks for another one. */
class ProcedureNameField extends FieldTextInput {
  /** As the mutation notes it. */
  stands_for = '';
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
  rename_callback: RenameCallback,
  add_param_callback: AddParamCallback,
) {
  // While the child is asked, a co-editor may remove the block.
  const ask_name = async ({ workspace, id }: Block) => {
    const name = await rename_callback(id);
    const definition = workspace.get_block_by_id(id);
    if (name) definition?.set_field_value(PROCEDURE_NAME, name);
  };
  const ask_parameter = async ({ workspace, id }: Block) => {
    const parameter = await add_param_callback(id);
    const definition = workspace.get_block_by_id(id);
    if (parameter && definition) definition.workspace.change(() => add_parameter(definition, parameter.param_name));
  };

  Blocks[PROCEDURE_BLOCK_TYPES.DEF] = {
    keeps_itself: true,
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
      const { stands_for } = this.get_field(PROCEDURE_NAME) as ProcedureNameField;
      if (names.length === 0 && !stands_for) return null;
      const attribute = stands_for && ` for='${escape_text(stands_for)}'`;
      return text_to_dom(
        `<mutation${attribute}>${names.map((name) => `<arg name='${escape_text(name)}'/>`).join('')}</mutation>`,
      );
    },
    /** The scripts that hold a definition hold the blocks of its parameters too. */
    domToMutation(this: Block, mutation: Element) {
      (this.get_field(PROCEDURE_NAME) as ProcedureNameField).stands_for = mutation.getAttribute('for') ?? '';
      set_parameter_sockets(this, mutation.children.length);
    },
    addMutation(this: Block) {
      void ask_parameter(this);
    },
    removeMutation(this: Block) {
      remove_last_parameter(this);
    },
  };
}
