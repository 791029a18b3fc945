import { resolve_messages } from '../definitions/messages.ts';
import { type RowItem, SIZE } from '../drawing/shapes.ts';
import { svg_element } from '../drawing/svg.ts';
import { text_width } from '../drawing/text_width.ts';
import { shared_colours } from '../drawing/theme.ts';
import type { BlockSvg } from '../drawing/view.ts';
import { page_hooks } from '../page_hooks.ts';
import { draw_icon, ICON_SIZE, open_dropdown_menu } from './dropdown_menu.ts';
import { choice_of, type DropdownOption, find_choice, type OptionIcon } from './dropdown_options.ts';
import { Field } from './field.ts';

/** Called with the field as receiver, so that it can read the block's other fields. */
export type MenuGenerator = DropdownOption[] | ((this: FieldDropdown) => DropdownOption[]);

type FieldDropdownOptions = {
  menu_generator?: MenuGenerator;
  /** Options that are computed again each time the menu opens. */
  menu_generator_advanced?: MenuGenerator;
  /** The option that a new block shows; the first one when absent. */
  selected_index?: number | (() => number);
  /** Runs at every value change, loading included. */
  opt_onchange?: (this: FieldDropdown, value: string) => void;
};

const SIDE = 12;
/** Room for the arrow behind the text. */
const ARROW = 16;
const ICON_GAP = 6;
/** The value of a choice that is still to be made, or whose thing is gone. */
const NOTHING = '?';

/** A menu. It keeps a value that its options lack: things of other actors, or things deleted since. */
export class FieldDropdown extends Field {
  override field_type = 'FieldDropdown';
  readonly menu_generator: MenuGenerator | undefined;
  readonly menu_generator_advanced: MenuGenerator | undefined;
  private readonly selected_index: number | (() => number) | undefined;
  private readonly opt_onchange: ((this: FieldDropdown, value: string) => void) | undefined;
  private chosen = false;
  private arrow: SVGPathElement | undefined;
  /** Of the chosen option, as last measured. It stands before the text. */
  private icon: OptionIcon | undefined;
  private icon_group: SVGElement | undefined;

  constructor({ menu_generator, menu_generator_advanced, selected_index, opt_onchange }: FieldDropdownOptions) {
    super();
    this.menu_generator = menu_generator;
    this.menu_generator_advanced = menu_generator_advanced;
    this.selected_index = selected_index;
    this.opt_onchange = opt_onchange;
  }

  get_options(): DropdownOption[] {
    return this.read(this.menu_generator);
  }

  get_advanced_options(): DropdownOption[] {
    return this.read(this.menu_generator_advanced);
  }

  /** Until a value is set, the field holds the option that a new block shows; it is looked up only when needed. */
  override get_value() {
    if (!this.chosen) {
      this.chosen = true;
      this.value_ = this.get_start_value();
    }
    return this.value_;
  }

  private get_start_value() {
    const [advanced, basic] = [this.get_advanced_options(), this.get_options()];
    const index = typeof this.selected_index === 'function' ? this.selected_index() : (this.selected_index ?? 0);
    const selected = advanced[index] ?? basic[index - advanced.length];
    const options = [selected ? [selected] : [], advanced, basic].map(
      (list): DropdownOption => ({ type: 'group', name: '', options: list }),
    );
    // "__add_..." entries create something when they are chosen; a new block never starts on one.
    const start = find_choice(options, ({ value }) => !value.startsWith('__add_')) ?? find_choice(options, () => true);
    return start?.value ?? '';
  }

  /** A text that was set, else the chosen option's; "?" for a value that no option has. */
  override get_text() {
    if (this.text_ !== undefined && this.text_ !== NOTHING) return this.text_;
    const choice = this.get_choice();
    return choice ? resolve_messages(choice.text) : NOTHING;
  }

  private get_choice() {
    const value = this.get_value();
    return choice_of(this.get_advanced_options(), value) ?? choice_of(this.get_options(), value);
  }

  protected override take_value(value: string) {
    const take = () => {
      this.chosen = true;
      super.take_value(value);
      // Blocks with another word for it replace `set_text`.
      if (value === NOTHING) this.set_text(NOTHING);
      this.opt_onchange?.call(this, value);
    };
    // One step with whatever the choice changes on the block.
    if (this.source_block) {
      this.source_block.workspace.change(take);
    } else {
      take();
    }
  }

  override measure(): RowItem {
    const text = this.get_shown_text();
    const choice = this.get_choice();
    // An option that is only an icon needs none where the block has its own word for it.
    this.icon = text && !choice?.text ? undefined : choice?.icon;
    const width = this.get_text_start(text) + text_width(text) + ARROW;
    return this.ground === 'body'
      ? { shape: 'capsule', width: Math.max(SIZE.slot_min, width + 2 * SIDE), height: SIZE.slot }
      : { shape: 'text', width, height: SIZE.slot };
  }

  private get_text_start(text: string) {
    return this.icon ? (this.icon.width ?? ICON_SIZE) + (text ? ICON_GAP : 0) : 0;
  }

  override init() {
    super.init();
    this.border_rect = svg_element('rect', { class: 'blocklyFieldRect', rx: SIZE.slot / 2, height: SIZE.slot });
    this.svg_group?.prepend(this.border_rect);
    this.arrow = svg_element('path', { class: 'blocklyDropdownArrow', fill: 'none' }, this.svg_group);
  }

  protected override render_() {
    super.render_();
    const { width } = this.size_;
    const [left, top] = this.corner;
    const side = this.ground === 'body' ? SIDE : 0;
    this.border_rect?.setAttribute('x', String(left));
    this.border_rect?.setAttribute('y', String(top));
    this.border_rect?.setAttribute('width', String(width));
    this.border_rect?.setAttribute('fill', side ? this.colours.dark : 'transparent');
    this.text_element?.setAttribute('x', String(left + side + this.get_text_start(this.get_shown_text())));
    this.arrow?.setAttribute('d', `M${left + width - side - 8} ${top + 12.5}l4 4 4-4`);
    this.arrow?.setAttribute('stroke', this.ground === 'slot' ? shared_colours.slot_arrow : '#fff');
    this.render_icon(left + side, top);
  }

  private render_icon(x: number, top: number) {
    this.icon_group?.remove();
    if (!this.icon) return;
    const { width = ICON_SIZE, height = ICON_SIZE } = this.icon;
    const transform = `translate(${x} ${top + (SIZE.slot - height) / 2})`;
    this.icon_group = svg_element('g', { class: 'blocklyOptionIcon', transform }, this.svg_group);
    // Icons are coloured for white menus: a red flag would be lost on a red block.
    if (this.ground !== 'slot') {
      const paper = { x: -2, y: height / 2 - 11, width: width + 4, height: 22, rx: 11, fill: '#fff' };
      svg_element('rect', paper, this.icon_group);
    }
    draw_icon(this.icon, this.icon_group);
  }

  override is_clickable() {
    return true;
  }

  /** A program may open something of its own for some fields; true when it has. */
  show_editor_extend(): boolean {
    return page_hooks.edit_field(this);
  }

  /** The block's own menu comes first, if its definition brings one. */
  override show_editor() {
    const block = this.source_block as BlockSvg | null;
    if (!block || !this.svg_group || this.show_editor_extend()) return;
    const choose = (value: string) => this.set_value(value);
    const value = this.get_value();
    if (block.show_editor) {
      block.show_editor(choose, value, this);
      return;
    }
    const advanced = this.get_advanced_options();
    const options = advanced.length > 0 ? advanced : this.get_options();
    if (options.length === 0) return;
    // A menu that fills its slot belongs to the whole slot.
    const frame = (block.is_shadow() ? block.svg_group : this.svg_group).getBoundingClientRect();
    open_dropdown_menu(this, { value, options, choose }, frame);
  }

  private read(generator: MenuGenerator | undefined): DropdownOption[] {
    return typeof generator === 'function' ? generator.call(this) : (generator ?? []);
  }
}
