import type { BlockRegistry } from '../definitions/definitions.ts';
import { Msg } from '../definitions/messages.ts';
import { text_to_dom } from '../stored/xml_text.ts';
import { define_calls, NUMBER_ZERO } from './procedure_calls.ts';
import { type AddParamCallback, define_definition, type RenameCallback } from './procedure_definition.ts';
import type { ProcedureManager } from './procedure_manager.ts';
import { RETURN_TYPE } from './procedure_names.ts';
import { define_parameters } from './procedure_parameters.ts';

/** The blocks of a child's own functions. The callbacks ask the child for names. */
export function register_procedure_blocks(
  { Blocks }: { Blocks: BlockRegistry },
  _manager: ProcedureManager,
  rename_callback: RenameCallback,
  add_param_callback: AddParamCallback,
) {
  define_definition(Blocks, rename_callback, add_param_callback);
  define_parameters(Blocks);
  define_calls(Blocks);
  define_return(Blocks);
}

/** Gives a result back to the call, and ends the function. */
function define_return(Blocks: BlockRegistry) {
  Blocks[RETURN_TYPE] = {
    init() {
      this.set_colour(Msg.PROCEDURES_HUE ?? '');
      this.set_inputs_inline(true);
      this.append_shadow_input('VALUE', NUMBER_ZERO).append_field(Msg.PROCEDURES_DEFRETURN_RETURN ?? '');
      this.set_previous_statement(true);
    },
    mutationToDom: () => text_to_dom("<mutation items='1'/>"),
    domToMutation() {},
  };
}
