/** The blocks that every project has, whatever its categories: numbers, texts, empty slots and the if block. */

import type { Field } from '../fields/field.ts';
import { FieldLabelSerializable } from '../fields/field_label.ts';
import { MutationAddButton, MutationRemoveButton } from '../fields/field_mutation.ts';
import { FieldNumber } from '../fields/field_number.ts';
import { FieldTextInput } from '../fields/field_text_input.ts';
import type { Block } from '../model/block.ts';
import { text_to_dom } from '../stored/xml_text.ts';
import type { BlockRegistry } from './definitions.ts';
import { Msg } from './messages.ts';

const EMPTY_SLOT_XML = "<empty type='logic_empty'><field name='BOOL'></field></empty>";

/** Nobody clicks a thousand times: a file that asks for more would only keep the page busy. */
export const MOST_INPUTS = 1000;

/** How many inputs a mutation asks for; `standard` where it does not say. */
export function read_count(text: string | null, standard = 0) {
  const count = Number.parseInt(text ?? '', 10);
  return Number.isNaN(count) ? standard : Math.min(MOST_INPUTS, Math.max(0, count));
}

/** The row that carries the buttons of blocks that grow. */
export const BUTTON_INPUT = 'MUTATE_BUTTON';

export function init_basic_blocks({ Blocks }: { Blocks: BlockRegistry }) {
  define_reporter(Blocks, 'math_number', 'Number', 'NUM', () => new FieldNumber());
  define_reporter(Blocks, 'text', 'String', 'TEXT', () => new FieldTextInput());
  define_reporter(Blocks, 'logic_empty', 'Boolean', 'BOOL', () => new FieldLabelSerializable());
  Blocks.controls_if = controls_if;
}

/** A reporter that is nothing but one field. */
function define_reporter(
  Blocks: BlockRegistry,
  type: string,
  output: string,
  field_name: string,
  make_field: () => Field,
) {
  Blocks[type] = {
    init() {
      this.append_dummy_input().append_field(make_field(), field_name);
      this.set_output(true, output);
    },
  };
}

/**
 * Branches IF0/DO0, IF1/DO1 ... and perhaps ELSE. Code generators count three inputs for each branch and three for the
 * else, so every branch has an empty input between condition and body.
 */
const controls_if = {
  init(this: Block) {
    this.set_colour(Msg.CONTROL_HUE ?? '');
    this.set_inputs_inline(true);
    this.set_previous_statement(true);
    this.set_next_statement(true);
    append_branch(this, 0);
    this.append_dummy_input(BUTTON_INPUT);
    update_buttons(this);
  },
  mutationToDom(this: Block) {
    const elseif = count_branches(this) - 1;
    const has_else = this.get_else_count() === 1;
    return elseif || has_else
      ? text_to_dom(`<mutation${elseif ? ` elseif='${elseif}'` : ''}${has_else ? " else='1'" : ''}/>`)
      : null;
  },
  domToMutation(this: Block, element: Element) {
    if (element.getAttribute('else') === '1' && !this.get_input('ELSE')) {
      this.append_dummy_input('', BUTTON_INPUT).append_field(Msg.CONTROLS_IF_MSG_ELSE ?? '');
      this.append_statement_input('ELSE', BUTTON_INPUT);
    }
    const branches = 1 + read_count(element.getAttribute('elseif'));
    while (count_branches(this) < branches) append_branch(this, count_branches(this));
    update_buttons(this);
  },
  /** Adds an "else if". */
  addMutation(this: Block) {
    append_branch(this, count_branches(this));
    update_buttons(this);
  },
  removeMutation(this: Block) {
    const last = count_branches(this) - 1;
    if (last > 0) {
      for (const name of [`IF${last}`, `THEN${last}`, `DO${last}`]) this.remove_input(name);
      update_buttons(this);
    }
  },
};

const count_branches = (block: Block) => block.inputList.filter(({ name }) => /^IF\d+$/.test(name)).length;

function append_branch(block: Block, index: number) {
  // Further branches stand before the else, which begins with its label.
  const body = block.get_input('ELSE');
  const place = body ? block.inputList.indexOf(body) - 1 : index > 0 ? BUTTON_INPUT : undefined;
  const at = typeof place === 'number' ? (offset: number) => place + offset : () => place;
  const label = index === 0 ? Msg.CONTROLS_IF_MSG_IF : Msg.CONTROLS_IF_MSG_ELSEIF;
  const condition = block.append_shadow_input(`IF${index}`, EMPTY_SLOT_XML, at(0));
  condition.set_check('Boolean').append_field(label ?? '');
  block.append_dummy_input(`THEN${index}`, at(1));
  block.append_statement_input(`DO${index}`, at(2));
}

function update_buttons(block: Block) {
  set_buttons(block, { remove: count_branches(block) > 1, add: true });
}

/** Puts the buttons that make sense for now into the block's button row. */
export function set_buttons(block: Block, { remove, add }: { remove: boolean; add: boolean }) {
  const row = block.get_input(BUTTON_INPUT);
  if (!row) return;
  row.remove_field('REMOVE');
  row.remove_field('ADD');
  if (remove) row.append_field(new MutationRemoveButton(), 'REMOVE');
  if (add) row.append_field(new MutationAddButton(), 'ADD');
}
