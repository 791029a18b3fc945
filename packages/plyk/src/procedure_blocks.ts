/**
 * The blocks of a child's own functions: the definition with its parameters, calls with and without a result, the
 * parameter as a reporter and the block that gives a result back. Calls follow their definition in the same edit; the
 * scripts of other actors follow through the procedure manager.
 */
import { BUTTON_INPUT, set_buttons } from './basic_blocks.ts';
import type { Block } from './block.ts';
import type { BlockRegistry } from './definitions.ts';
import { type BaseEvent, CreateEvent } from './events.ts';
import { FieldIcon } from './fields/field_image.ts';
import { FieldLabelSerializable } from './fields/field_label.ts';
import { FieldTextInput } from './fields/field_text_input.ts';
import { Msg } from './messages.ts';
import type { ProcedureManager } from './procedure_manager.ts';
import {
  CALL_TYPES,
  PARAMETER_INPUT,
  PARAMETER_TAG,
  PROCEDURE_BLOCK_FIELD_NAMES,
  PROCEDURE_BLOCK_INPUT_NAMES,
  PROCEDURE_BLOCK_TYPES,
  RETURN_TYPE,
} from './procedure_names.ts';
import { escape_text, text_to_dom } from './xml_text.ts';

const { PROCEDURE_NAME } = PROCEDURE_BLOCK_FIELD_NAMES;
const { ARG_PREFIX } = PROCEDURE_BLOCK_INPUT_NAMES;
/**
 * Fills sockets that hold nothing else: those of parameters in a definition, of arguments in a
 * call, and of the value given back.
 */
const NUMBER_ZERO = "<shadow type='math_number'><field name='NUM'>0</field></shadow>";

/** Asks for a new name; the empty text leaves the old one. */
export type RenameCallback = (def_id: string) => Promise<string | undefined>;
/**
 * Gives the name of the parameter to add; undefined leaves the definition and its calls as they
 * are.
 */
export type AddParamCallback = (def_id: string) => Promise<{ param_name: string } | undefined>;

/** The name on a definition: pressing it asks for another one. */
class ProcedureNameField extends FieldTextInput {
  private readonly ask: (block: Block) => void;

  constructor(ask: (block: Block) => void) {
    super({ text: Msg.PROCEDURES_DEFNORETURN_PROCEDURE ?? '' });
    this.ask = ask;
  }

  /**
   * Doesn't call the inherited editor, so the name can't be typed in place. A new one comes
   * through the callback and rename_procedure, which takes the calls along.
   */
  override show_editor() {
    if (this.source_block) {
      this.ask(this.source_block);
    }
  }
}

/**
 * Has to run before the first block of these types is made, since it puts their definitions into
 * the registry. The callbacks may take their time; the manager is asked only when a definition has
 * been created.
 */
export function register_procedure_blocks(
  { Blocks }: { Blocks: BlockRegistry },
  manager: ProcedureManager,
  rename_callback: RenameCallback,
  add_param_callback: AddParamCallback,
) {
  const ask_name = async ({ workspace, id }: Block) => {
    const name = await rename_callback(id);
    // Looked up again by id, because the block may have gone while the answer was awaited. Without
    // a definition or a name nothing happens.
    const definition = workspace.get_block_by_id(id);
    if (name && definition) {
      rename_procedure(definition, name);
    }
  };
  const ask_parameter = async ({ workspace, id }: Block) => {
    const parameter = await add_param_callback(id);
    const definition = workspace.get_block_by_id(id);
    if (parameter && definition) {
      // One change around the definition and its calls, so that they gain the parameter together
      // and their places keep the same numbers.
      workspace.change(() => {
        add_parameter(definition, parameter.param_name);
        for (const call of get_calls(definition)) {
          add_argument(call, parameter.param_name);
        }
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
      // A new definition has no parameter to take away; add_parameter turns the remove button on.
      set_buttons(this, { remove: false, add: true });
    },
    // Only names are stored here, in the order of the sockets. Without parameters there is no
    // mutation at all.
    mutationToDom(this: Block) {
      const names = get_parameters(this);
      return names.length > 0
        ? text_to_dom(`<mutation>${names.map((name) => `<arg name='${escape_text(name)}'/>`).join('')}</mutation>`)
        : null;
    },
    // Makes one socket for each stored argument. While the block isn't rendered, add_parameter
    // leaves the socket to the stored parameter block and makes none itself.
    domToMutation(this: Block, mutation: Element) {
      for (const argument of mutation.children) {
        add_parameter(this, argument.getAttribute('name') ?? '');
      }
    },
    addMutation(this: Block) {
      void ask_parameter(this);
    },
    // Takes the last parameter away, and from each call its last argument, so the numbers of those
    // that remain don't shift.
    removeMutation(this: Block) {
      for (const call of get_calls(this)) {
        remove_argument(call);
      }
      remove_parameter(this);
    },
    /** A copied definition can't keep its name; where it calls itself, it goes on doing so. */
    onchange(this: Block, event: BaseEvent) {
      // Only the creation of this very block counts, and not in a flyout, where a definition is
      // merely on offer.
      if (!(event instanceof CreateEvent) || !event.ids.includes(this.id) || this.is_in_flyout) {
        return;
      }
      const name = this.get_field_value(PROCEDURE_NAME) ?? '';
      const namesake = manager.get_procedure_by_name(name);
      if (namesake && namesake.def_id !== this.id) {
        // Calls outside the copy belong to the procedure that had the name first, so only those
        // among its descendants are renamed. If "jump" is taken, the copy and the calls inside it
        // become "jump2", or "jump3" if that is taken too.
        const inside = new Set(this.get_descendants());
        const free_name = manager.get_free_name(name);
        // The calls come before the definition: get_calls compares with the name the definition
        // has now, and would miss them once that had changed.
        for (const call of get_calls(this).filter((block) => inside.has(block))) {
          call.set_field_value(PROCEDURE_NAME, free_name);
        }
        this.set_field_value(PROCEDURE_NAME, free_name);
      }
    },
  };

  // Both calls share everything but their shape: one is a reporter, the other stands in a stack.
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
        // The value written is the constant 0, whatever sits in the socket; only name and order of
        // the arguments are read back.
        const parameters = get_arguments(this).map(
          (argument) => `<${PARAMETER_TAG} name='${escape_text(argument)}' value='0'/>`,
        );
        return text_to_dom(`<mutation name='${name}'>${parameters.join('')}</mutation>`);
      },
      // Appends to the places that are there, so it expects a call that has none yet.
      domToMutation(this: Block, mutation: Element) {
        this.set_field_value(PROCEDURE_NAME, mutation.getAttribute('name') ?? '');
        for (const parameter of mutation.children) {
          add_argument(this, parameter.getAttribute('name') ?? '');
        }
      },
    };
  }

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

  define_parameter(Blocks, 'procedures_2_parameter', {});
  define_parameter(Blocks, STABLE_PARAMETER, {
    /** The parameter stays in its definition; what is dragged out is a reporter of it. */
    make_drag_copy(this: Block) {
      return this.workspace.change(() => {
        const copy = this.workspace.new_block('procedures_2_parameter');
        copy.set_field_value('param_name', this.get_field_value('param_name') ?? '');
        // The copy starts exactly where the parameter lies, so nothing jumps when the drag begins.
        copy.move_to(...this.get_location());
        return copy;
      });
    },
  });
}

const STABLE_PARAMETER = 'procedures_2_stable_parameter';

/**
 * The given members are spread first, so an init among them would give way to the one here.
 */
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

/** The calls of a definition on the same workspace. */
function get_calls(definition: Block): Block[] {
  // Calls are tied to their definition by name alone, not by id. Whoever renames has to collect
  // them while the old name still stands.
  const name = definition.get_field_value(PROCEDURE_NAME);
  return definition.workspace
    .get_all_blocks()
    .filter((block) => CALL_TYPES.includes(block.type) && block.get_field_value(PROCEDURE_NAME) === name);
}

export function rename_procedure(definition: Block, name: string) {
  definition.workspace.change(() => {
    // Calls first, for get_calls searches by the definition's present name.
    for (const call of get_calls(definition)) {
      call.set_field_value(PROCEDURE_NAME, name);
    }
    definition.set_field_value(PROCEDURE_NAME, name);
  });
}

/**
 * Inputs without a connection, such as dummy ones, are left out. The length of the result serves
 * as the number of the next input.
 */
const inputs_of = (block: Block, prefix: string) =>
  block.inputList.filter(({ name, connection }) => connection && name.startsWith(prefix));

/** The names stand in blocks of their own, each in its socket of the definition. */
function get_parameters(definition: Block): string[] {
  return inputs_of(definition, PARAMETER_INPUT).map(
    ({ connection }) => connection?.targetBlock()?.get_field_value('param_name') ?? '',
  );
}

function add_parameter(definition: Block, name: string) {
  // Numbers start at 0 and have no gaps, as only the last input is ever removed: with two
  // parameters present, the new one gets 2.
  const input = `${PARAMETER_INPUT}${inputs_of(definition, PARAMETER_INPUT).length}`;
  const { connection } = definition.append_shadow_input(input, NUMBER_ZERO, BUTTON_INPUT).set_check(STABLE_PARAMETER);
  set_buttons(definition, { remove: true, add: true });
  // A stored definition brings its parameter blocks along.
  if (definition.rendered && connection) {
    const parameter = definition.workspace.new_block(STABLE_PARAMETER);
    parameter.set_field_value('param_name', name);
    // It can't be deleted by itself; it goes together with its socket in remove_parameter.
    parameter.set_deletable(false);
    if (parameter.output_connection) {
      connection.connect(parameter.output_connection);
    }
  }
}

function remove_parameter(definition: Block) {
  const last = inputs_of(definition, PARAMETER_INPUT).at(-1);
  if (last) {
    // The parameter block is reached through the input's connection, so it is disposed of before
    // the input is removed.
    last.connection?.targetBlock()?.dispose();
    definition.remove_input(last.name);
    // Counted after the removal: when the only parameter goes, the remove button goes with it.
    set_buttons(definition, { remove: inputs_of(definition, PARAMETER_INPUT).length > 0, add: true });
  }
}

/**
 * The name is the first field in the row of its input, where add_argument puts it. Another field
 * in front of it would be stored as the name.
 */
const get_arguments = (call: Block) => inputs_of(call, ARG_PREFIX).map(({ fieldRow }) => fieldRow[0]?.get_text() ?? '');

function add_argument(call: Block, name: string) {
  call.append_shadow_input(`${ARG_PREFIX}${inputs_of(call, ARG_PREFIX).length}`, NUMBER_ZERO).append_field(name);
}

/**
 * Does nothing on a call without arguments. Unlike remove_parameter, it leaves whatever sits in
 * the socket to remove_input.
 */
function remove_argument(call: Block) {
  const last = inputs_of(call, ARG_PREFIX).at(-1);
  if (last) {
    call.remove_input(last.name);
  }
}
