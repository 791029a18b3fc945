import { Plyk } from './plyk.ts';

// The root with its services, what their values are compared with, and helpers

export { BINDING } from './di_container.ts';
export * as I from './interfaces.ts';
export { BU } from './utils/block_utils.ts';
export { vec2 } from './utils/vec2.ts';
export { Plyk };

// The engine's own blocks, put in by the page before those of its own

export { init_basic_blocks, read_count } from './definitions/basic_blocks.ts';
export { init_extensions } from './definitions/basic_extensions.ts';
export { register_procedure_blocks } from './procedures/procedure_blocks.ts';

// What a page says of its blocks, workspaces and flyouts

export type { BlockArgument, BlockDefinition } from './definitions/definitions.ts';
export type { InjectionOptions, MenuEntry, MenuItem } from './injection_options.ts';
export type { FlyoutWidget } from './toolbox/flyout_parts.ts';

// Workspaces and what is in them: plain data, and drawn where the name ends in `Svg`

export { between_edits, change_look, forget_steps } from './change/change.ts';
export { type Area, contains, joined, shifted } from './drawing/area.ts';
export { way_to_free_place } from './drawing/free_place.ts';
export { measure_scripts } from './drawing/measure_scripts.ts';
export { BlockSvg } from './drawing/view.ts';
export type { Block } from './model/block.ts';
export { shorten } from './model/block_text.ts';
export type { Connection } from './model/connection.ts';
export type { Input } from './model/input.ts';
export { type UndoStep, Workspace } from './model/workspace.ts';
export { hang_notes } from './notes/block_note.ts';
export type { NoteSvg } from './notes/note_svg.ts';
export { find_scripts_beside } from './notes/notes_beside.ts';
export { WorkspaceSvg } from './page/workspace_svg.ts';
export { VerticalFlyout } from './toolbox/flyout.ts';
export type { ToolboxItem } from './toolbox/toolbox_item.ts';

// Fields

export {
  type Choice,
  choice_of,
  type DropdownOption,
  find_choice,
  list_choices,
  type OptionIcon,
  read_choice,
} from './fields/dropdown_options.ts';
export { Field } from './fields/field.ts';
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
} from './change/events.ts';

// Scripts as they are stored, and the operations that change them

export { type BlockOp, ops_of_entries } from './change/block_ops.ts';
export { ConflictResolver, GlobalCommentPlugin, OTAdapter } from './change/ot_adapter.ts';
export { settled_scripts } from './change/settled_scripts.ts';
export { new_comment_record } from './notes/comment_record.ts';
export { beside } from './stored/beside.ts';
export type { BlockConnection, BlockDataJson, BlockRecord } from './stored/block_data.ts';
export { ChangedBlocks, name_inputs } from './stored/named_inputs.ts';
export { is_deep_equal, with_entries } from './stored/record.ts';

// Procedures, which all scripts of a project share

export { read_call, write_call } from './procedures/function_notes.ts';
export { ProcedureManager } from './procedures/procedure_manager.ts';
export {
  CALL_TYPES,
  PROCEDURE_BLOCK_FIELD_NAMES,
  PROCEDURE_BLOCK_INPUT_NAMES,
  PROCEDURE_BLOCK_TYPES,
} from './procedures/procedure_names.ts';
export { ProcedurePlugin } from './procedures/procedure_plugin.ts';
export {
  find_procedures,
  get_free_name,
  is_call,
  is_definition,
  name_of,
  type Procedure,
} from './procedures/procedure_records.ts';
export {
  callers_in,
  type Functions,
  follow_functions,
  functions_in,
  index_functions,
  settle_functions,
  with_calls_left,
  with_functions,
  with_own_names,
} from './procedures/true_calls.ts';

// Outlines and looks, for images of blocks

export { BLOCK_FONT, blocks_css } from './drawing/css.ts';
export { capsule_path, hex_path, SIZE, statement_path } from './drawing/shapes.ts';

// Pages and extensions reach the engine by this name.
Object.assign(globalThis, { Blockly: Plyk });
