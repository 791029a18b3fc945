/*
 * Defines a statement block and a reporter block that share one shape: a head image, a label, an
 * editable function name and a changing number of inputs. The buttons at the end alter the count
 * from which the layout is built.
 */
import { ANYTHING, number_shadow } from '#blocks/definitions/building/arguments.ts';
import { blocks_of, reporter, statement } from '#blocks/definitions/building/block_table.ts';
import {
  buttons,
  growing,
  type InputPart,
  image_part,
  type Layout,
  label,
  socket,
} from '#blocks/definitions/building/changing_inputs.ts';
import { BINDING, Plyk } from '#plyk';

/** "function" is a reserved word of the generated code. */
const validator = (name: string) => (name === 'function' ? 'function1' : name);

const FUNCTION_NAME: InputPart = {
  name: 'NAME',
  lasting: true,
  // The field's class is fetched from the container when a block is built, not when this module
  // loads.
  append(block) {
    const TextInput = Plyk.di_container.get(BINDING.FieldTextInput);
    const field = new TextInput({ text: 'function1', validator, spellcheck: false });
    return block.append_dummy_input('NAME').append_field(field, 'NAME');
  },
};

/**
 * A count of 2 gives the sockets VAR0 and VAR1, each with a 0 as its shadow. At 0 the minus button
 * is gone, matching the least count below.
 */
const layout: Layout = ({ itemCount_ = 0 }) => [
  image_part('BLOCK_NOLVO_HEAD'),
  label('FENN_BLOCK'),
  FUNCTION_NAME,
  ...Array.from({ length: itemCount_ }, (_, index) => socket(`VAR${index}`, ANYTHING, number_shadow(0))),
  buttons({ minus: itemCount_ > 0, plus: true }),
];

const call = {
  layout,
  members: growing({ least: 0, start: 0, most: Number.POSITIVE_INFINITY }),
  toolbox: '<mutation items="0"></mutation>',
};

/**
 * The shared part is spread last, so its toolbox entry and members win over those of the base
 * block.
 */
export const fenn_blocks = blocks_of('PROCEDURES_HUE', {
  fenn_block_set: { ...statement(''), ...call },
  fenn_block_get: { ...reporter(true, ''), ...call },
});
