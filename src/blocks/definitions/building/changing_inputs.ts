/** Blocks whose inputs follow a choice on the block, or come and go with its plus and minus buttons. */
import { BINDING, type Block, type DropdownOption, type Input, Plyk, read_count } from '#plyk';
import { message } from './options.ts';

/** An input to be there, in its place. `lasting` ones hold something of the child's and are moved, never rebuilt. */
export type InputPart = { name: string; lasting: boolean; append: (block: Block) => Input };

export type Layout = (block: Block) => InputPart[];

/** Makes the block's inputs, from `first` on, those of the list, in its order. */
export function arrange_inputs(block: Block, parts: InputPart[], first: number) {
  const lasting = new Set(parts.filter((part) => part.lasting).map(({ name }) => name));
  const { collapsed } = block;
  block.workspace.change(() => {
    // A folded block hides its inputs behind one of its own.
    block.set_collapsed(false);
    for (const { name } of block.inputList.slice(first)) if (!lasting.has(name)) block.remove_input(name);
    for (const part of parts) {
      if (block.get_input(part.name)) block.move_input_before(part.name);
      else part.append(block);
    }
    block.set_collapsed(collapsed);
  });
}

export const label = (key: string): InputPart => ({
  name: key,
  lasting: false,
  append: (block) => block.append_dummy_input(key).append_field(message(key)),
});

export const image_part = (key: string): InputPart => ({
  name: key,
  lasting: false,
  append(block) {
    const size = Plyk.Msg.BLOCK_TYPE_ICON_WIDTH;
    const Image = Plyk.di_container.get(BINDING.FieldImage);
    return block.append_dummy_input(key).append_field(new Image({ src: message(key), width: size, height: size }));
  },
});

export const socket = (name: string, check?: string | string[], shadow?: string): InputPart => ({
  name,
  lasting: true,
  append: (block) =>
    (shadow ? block.append_shadow_input(name, shadow) : block.append_value_input(name)).set_check(check),
});

/** A menu whose choice may change the block's inputs. */
export const choice = (name: string, options: () => DropdownOption[]): InputPart => ({
  name,
  lasting: true,
  append(block) {
    const Dropdown = Plyk.di_container.get(BINDING.FieldDropdown);
    const field = new Dropdown({ menu_generator: options, opt_onchange: () => block.updateShape_?.() });
    return block.append_dummy_input(name).append_field(field, name);
  },
});

type Growth = { least: number; start: number; most: number; value?: number };

/**
 * A block with as many inputs as the child wants. The limits are for its buttons: a file may have more or less. The
 * layout reads `itemCount_`. Other programs of this format take from `value` what a further input starts with.
 */
export const growing = ({ least, start, most, value }: Growth) => ({
  itemCount_: start,
  mutationToDom(this: Block) {
    return Plyk.xml.text_to_dom(
      `<mutation items="${this.itemCount_}"${value === undefined ? '' : ` value="${value}"`}/>`,
    );
  },
  domToMutation(this: Block, element: Element) {
    this.itemCount_ = read_count(element.getAttribute('items'), start);
    this.cache_id = {};
    this.updateShape_?.();
  },
  addMutation(this: Block) {
    const count = this.itemCount_ ?? start;
    this.itemCount_ = Math.max(count, Math.min(most, count + 1));
    this.updateShape_?.();
  },
  removeMutation(this: Block) {
    const count = this.itemCount_ ?? start;
    this.itemCount_ = Math.min(count, Math.max(least, count - 1));
    this.updateShape_?.();
  },
});

/** The buttons of a growing block. */
export const buttons = ({ minus, plus }: { minus: boolean; plus: boolean }): InputPart => ({
  name: 'MUTATE_BUTTON',
  lasting: false,
  append(block) {
    const input = block.append_dummy_input('MUTATE_BUTTON');
    if (minus) input.append_field(new (Plyk.di_container.get(BINDING.MutationRemoveButton))());
    if (plus) input.append_field(new (Plyk.di_container.get(BINDING.MutationAddButton))());
    return input;
  },
});
