/** The extensions that block definitions of all categories may name. */

import type { BaseEvent } from '../change/events.ts';
import { BlockEventType } from '../interfaces.ts';
import type { Block } from '../model/block.ts';
import { text_to_dom } from '../stored/xml_text.ts';
import { BUTTON_INPUT, read_count, set_buttons } from './basic_blocks.ts';
import type { Extensions } from './extensions.ts';
import { Msg } from './messages.ts';

/**
 * tooltip_by_operator and text_join are constants set further down, so the call must come after
 * this module has finished loading.
 */
export function init_extensions({ extensions }: { extensions: Extensions }) {
  // A warp runs its blocks in one go: what takes time can't be inside.
  extensions.register_mixin('disable_inside_warp_loop', {
    // The event's own block is not compared with this one: moving an outer stack can carry this
    // block into or out of a warp too.
    onchange(this: Block, event: BaseEvent) {
      if (!this.is_in_flyout && (event.kind === BlockEventType.MOVE || event.kind === BlockEventType.CREATE)) {
        this.set_disabled(this.find_around(({ type }) => type === 'warp') !== null);
      }
    },
  });
  extensions.register('math_op_tooltip', tooltip_by_operator('MATH_ARITHMETIC_TOOLTIP_'));
  extensions.register('logic_op_tooltip', tooltip_by_operator('LOGIC_OPERATION_TOOLTIP_'));
  extensions.register_mutator('text_join_mutator_velmora', text_join);
}

/** The tooltip follows the operator chosen in field OP. */
const tooltip_by_operator = (key: string) =>
  function (this: Block) {
    // Given as a function, so OP and Msg are read at each call: with OP at "ADD" the key is the
    // prefix followed by ADD. A missing key gives an empty tooltip.
    this.set_tooltip(() => Msg[key + this.get_field_value('OP')] ?? '');
  };

/** Joins as many texts as the child wants: inputs ADD0, ADD1 ... */
const text_join = {
  itemCount_: 0,
  mutationToDom(this: Block) {
    return text_to_dom(`<mutation items='${this.itemCount_}'/>`);
  },
  domToMutation(this: Block, element: Element) {
    const count = read_count(element.getAttribute('items'));
    this.cache_id = {};
    // Each call raises itemCount_ by one, which ends the loop: from 2 to items='4' it adds ADD2
    // and ADD3 and leaves ADD0 and ADD1 alone.
    while ((this.itemCount_ ?? 0) < count) this.addMutation?.();
    while ((this.itemCount_ ?? 0) > count) this.removeMutation?.();
  },
  addMutation(this: Block) {
    if (!this.get_input(BUTTON_INPUT)) {
      this.append_dummy_input('TITLE').append_field(Msg.TEXT_JOIN_TITLE_HEAD ?? '');
      this.append_dummy_input(BUTTON_INPUT).append_field(Msg.TEXT_JOIN_TITLE_TAIL ?? '');
    }
    const count = this.itemCount_ ?? 0;
    this.append_shadow_input(`ADD${count}`, "<shadow type='text'><field name='TEXT'></field></shadow>", BUTTON_INPUT);
    this.itemCount_ = count + 1;
    // count is still the number before this input, so removal is offered from two inputs on, as in
    // removeMutation, where last is the number left.
    set_buttons(this, { remove: count > 0, add: true });
  },
  removeMutation(this: Block) {
    const last = (this.itemCount_ ?? 0) - 1;
    if (last >= 0) {
      this.remove_input(`ADD${last}`);
      this.itemCount_ = last;
      set_buttons(this, { remove: last > 1, add: true });
    }
  },
};
