/** Makes blocks of a widget's description. */
import { dial, menu } from '#blocks/definitions/building/arguments.ts';
import {
  type Argument,
  type BlockTable,
  hat,
  reporter,
  statement,
  type TableBlock,
} from '#blocks/definitions/building/block_table.ts';
import { type Block, type DropdownOption, FieldDropdown, list_choices, Plyk } from '#plyk';
import {
  ANY,
  is_choice,
  NO_CHOICE,
  type WidgetBlockSpec,
  type WidgetInfo,
  type WidgetParamSpec,
  widget_block_type,
} from './widget_info.ts';

/**
 * The extension that every widget block names; it has to be registered before such a block is
 * built.
 */
const WIDGET_MENUS = 'widget_menus';

type MenuSpec = Extract<WidgetParamSpec, { fieldType: 'dropdown' }>;

/**
 * Returns a plain function because the field is its `this`. The options are worked out at each
 * call, so a list that is loaded later shows up in existing menus.
 */
function menu_of({ fieldOptions, defaultText }: MenuSpec) {
  return function (this: FieldDropdown): DropdownOption[] {
    const listed = typeof fieldOptions === 'function' ? fieldOptions() : fieldOptions;
    const options = listed.map(({ label, value }): DropdownOption => [label, value]);
    if (!defaultText) return options;
    // In the flyout the placeholder is the only entry, with the value "?". In a workspace the same
    // text stands first with the value "none", followed by the devices.
    return this.source_block?.is_in_flyout ? [[defaultText, NO_CHOICE]] : [[defaultText, ANY], ...options];
  };
}

function argument_of(param: WidgetParamSpec): Argument {
  if (param.fieldType === 'dropdown') return menu(param.key, menu_of(param));
  if (param.fieldType === 'colour') {
    return { type: 'field_colour', name: param.key, colour: param.fieldOptions.defaultValue };
  }
  const { min, max } = param.fieldOptions;
  return dial(param.key, param.defaultValue, `${min[0]},${max[0]}`);
}

/** A menu whose device is not listed, as before the connection, names the kind of device in place of "?". */
function show_placeholder_for_unlisted(menu: FieldDropdown) {
  // Keeps the field's own method, since the next line covers it on this one field.
  const get_text = menu.get_text.bind(menu);
  menu.get_text = () => {
    const text = get_text();
    if (text !== NO_CHOICE) return text;
    // A workspace menu that still holds "?" has no entry of that value. The first entry that is no
    // real choice, "none", lends its text.
    return list_choices(menu.get_options()).find(({ value }) => !is_choice(value))?.text ?? text;
  };
}

/**
 * Skips the first entry, which names the kind of device. Only "?" is replaced: a chosen "none"
 * stays, and with no device listed nothing changes.
 */
function choose_first(menu: FieldDropdown) {
  const [, first] = list_choices(menu.get_options());
  if (first && menu.get_value() === NO_CHOICE) menu.set_value(first.value);
}

export function register_widget_menus() {
  Plyk.extensions.register(WIDGET_MENUS, function (this: Block) {
    const menus = this.inputList.flatMap(({ fieldRow }) => fieldRow).filter((field) => field instanceof FieldDropdown);
    menus.forEach(show_placeholder_for_unlisted);
    // A block that is built without a device takes the first, once its stored choices have been read.
    setTimeout(() => this.disposed || this.is_in_flyout || menus.forEach(choose_first));
  });
}

/**
 * Joins the parts that the block table makes with the widget's own message, colour and mutation.
 * The fields written after the spread replace those of the base block, which is therefore made
 * with an empty text.
 */
function block_of({ type, color }: WidgetInfo, spec: WidgetBlockSpec): TableBlock {
  const is_event = spec.type === 'event';
  const { icon } = spec;
  const head: Argument[] = icon ? [{ type: 'field_icon', is_head: true, src: icon, width: 38, height: 38 }] : [];
  const args = [...head, ...spec.params.map(argument_of)];
  // Placeholders count from 1, and an icon takes the first. With an icon and two unlabelled
  // parameters the message is "%1 %2 %3", without the icon "%1 %2". Missing labels are filtered
  // out below.
  const words = spec.params.flatMap(({ label, labelAfter }, index) => [
    label,
    `%${head.length + index + 1}`,
    !is_event && labelAfter,
  ]);
  const block = spec.valueType ? reporter(spec.valueType, '', ...args) : (is_event ? hat : statement)('', ...args);
  // Other editors build the block's shape from this.
  const mutation = `<mutation widget_type="${type}" ${is_event ? 'event' : 'method'}="${spec.key}"/>`;
  return {
    ...block,
    type: widget_block_type(type, spec.key),
    colour: color,
    message0: [icon && '%1', spec.label, ...words].filter(Boolean).join(' '),
    extensions: [WIDGET_MENUS],
    toolbox: mutation + block.toolbox,
    members: {
      stash_opt: spec.params.find(({ fieldType }) => !fieldType)?.fieldOptions,
      // Parses the text anew for each call, so every caller gets an element of its own. It is the
      // same mutation that the toolbox entry carries.
      mutationToDom: () => Plyk.xml.text_to_dom(mutation),
    },
  };
}

/**
 * Keyed by widget type and block key, such as BELLS_rings for the key "rings" of the widget BELLS.
 */
export const widget_blocks = (info: WidgetInfo): BlockTable =>
  Object.fromEntries(info.groups.flat().map((spec) => [widget_block_type(info.type, spec.key), block_of(info, spec)]));
