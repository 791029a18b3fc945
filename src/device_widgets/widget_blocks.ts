/** Makes blocks of a widget's description. */
import { dial, project_menu } from '#blocks/definitions/building/arguments.ts';
import {
  type Argument,
  type BlockTable,
  hat,
  reporter,
  statement,
  type TableBlock,
} from '#blocks/definitions/building/block_table.ts';
import { type Block, type DropdownOption, type FieldDropdown, Plyk } from '#plyk';
import {
  NO_CHOICE,
  type WidgetBlockSpec,
  type WidgetInfo,
  type WidgetParamSpec,
  widget_block_type,
} from './widget_info.ts';

type MenuSpec = Extract<WidgetParamSpec, { fieldType: 'dropdown' }>;

const widget_option_list = ({ fieldOptions }: MenuSpec) =>
  typeof fieldOptions === 'function' ? fieldOptions() : fieldOptions;

function menu_of(param: MenuSpec) {
  return function (this: FieldDropdown): DropdownOption[] {
    const options = widget_option_list(param).map(({ label, value }): DropdownOption => [label, value]);
    if (!param.defaultText) return options;
    return [[param.defaultText, NO_CHOICE], ...(this.source_block?.is_in_flyout ? [] : options)];
  };
}

function argument_of(param: WidgetParamSpec): Argument {
  if (param.fieldType === 'dropdown') return project_menu(param.key, menu_of(param));
  if (param.fieldType === 'colour') {
    return { type: 'field_colour', name: param.key, colour: param.fieldOptions.defaultValue };
  }
  const { min, max } = param.fieldOptions;
  return dial(param.key, param.defaultValue, `${min[0]},${max[0]}`);
}

function choose_first_entries(block: Block, { params }: WidgetBlockSpec) {
  if (block.disposed || block.is_in_flyout) return;
  for (const param of params) {
    const [first] = param.fieldType === 'dropdown' ? widget_option_list(param) : [];
    if (first && block.get_field_value(param.key) === NO_CHOICE) block.set_field_value(param.key, first.value);
  }
}

function block_of({ type, color }: WidgetInfo, spec: WidgetBlockSpec): TableBlock {
  const is_event = spec.type === 'event';
  const { icon } = spec;
  const head: Argument[] = icon ? [{ type: 'field_icon', is_head: true, src: icon, width: 38, height: 38 }] : [];
  const args = [...head, ...spec.params.map(argument_of)];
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
    toolbox: mutation + block.toolbox,
    members: {
      stash_opt: spec.params.find(({ fieldType }) => !fieldType)?.fieldOptions,
      mutationToDom: () => Plyk.xml.text_to_dom(mutation),
      domToMutation(this: Block) {
        // Its stored choices are read after the mutation.
        setTimeout(() => choose_first_entries(this, spec));
      },
    },
  };
}

export const widget_blocks = (info: WidgetInfo): BlockTable =>
  Object.fromEntries(info.groups.flat().map((spec) => [widget_block_type(info.type, spec.key), block_of(info, spec)]));
