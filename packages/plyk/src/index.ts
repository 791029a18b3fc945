import { Plyk } from './plyk.ts';

// The root with its services, what their values are compared with, and helpers

export { BU } from './block_utils.ts';
export { BINDING } from './di_container.ts';
export * as I from './interfaces.ts';
export { vec2 } from './vec2.ts';
export { Plyk };

// The engine's own blocks, put in by the page before those of its own

export { init_basic_blocks } from './basic_blocks.ts';
export { init_extensions } from './basic_extensions.ts';
export { register_procedure_blocks } from './procedure_blocks.ts';

// What a page says of its blocks, workspaces and flyouts

export type { BlockArgument, BlockDefinition } from './definitions.ts';
export type { FlyoutWidget } from './flyout_parts.ts';
export type { InjectionOptions, MenuEntry, MenuItem } from './injection_options.ts';

// Workspaces and what is in them: plain data, and drawn where the name ends in `Svg`

export type { Block } from './block.ts';
export { shorten } from './block_text.ts';
export type { Connection } from './connection.ts';
export { VerticalFlyout } from './flyout.ts';
export type { Input } from './input.ts';
export type { NoteSvg } from './notes/note_svg.ts';
export type { ToolboxItem } from './toolbox_item.ts';
export { BlockSvg } from './view.ts';
export { type UndoStep, Workspace } from './workspace.ts';
export { WorkspaceSvg } from './workspace_svg.ts';

// Fields

export { Field } from './field.ts';
export {
  type Choice,
  type DropdownOption,
  list_choices,
  type OptionIcon,
  read_choice,
} from './fields/dropdown_options.ts';
export { FieldColour } from './fields/field_colour.ts';
export { FieldDropdown, type MenuGenerator } from './fields/field_dropdown.ts';
export { FieldImage } from './fields/field_image.ts';
export { FieldLabelSerializable } from './fields/field_label.ts';
export { FieldNumber } from './fields/field_number.ts';

// What listeners are told

export {
  BaseEvent,
  ChangeEvent,
  ContextMenuOptionEvent,
  CreateEvent,
  DeleteEvent,
  DragAreaChangeEvent,
  EndDragEvent,
  MoveEvent,
  StartDragEvent,
  UIEvent,
} from './events.ts';

// Scripts as they are stored, and the operations that change them

export type { BlockConnection, BlockDataJson, BlockRecord } from './block_data.ts';
export type { BlockOp } from './block_ops.ts';
export { ConflictResolver, GlobalCommentPlugin, OTAdapter } from './ot_adapter.ts';

// Procedures, which all scripts of a project share

export {
  type OnDisabled,
  type OnParam,
  type OnRename,
  ProcedureManager,
} from './procedure_manager.ts';
export {
  CALL_TYPES,
  PARAMETER_TAG,
  PROCEDURE_BLOCK_FIELD_NAMES,
  PROCEDURE_BLOCK_INPUT_NAMES,
  PROCEDURE_BLOCK_TYPES,
} from './procedure_names.ts';
export { ProcedurePlugin } from './procedure_plugin.ts';

// Outlines, for pictures that look like blocks

export { capsule_path, hex_path, SIZE, statement_path } from './shapes.ts';

// Pages and extensions reach the engine by this name.
Object.assign(globalThis, { Blockly: Plyk });
