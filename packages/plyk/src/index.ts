import { Plyk } from './plyk.ts';

export { init_basic_blocks } from './basic_blocks.ts';
export { init_extensions } from './basic_extensions.ts';
export * from './block.ts';
export type * from './block_data.ts';
export type { BlockOp } from './block_ops.ts';
export { BU } from './block_utils.ts';
export * from './change.ts';
export * from './connection.ts';
export type { BlockArgument, BlockDefinition, BlockInit } from './definitions.ts';
export { BINDING } from './di_container.ts';
export * from './events.ts';
export * from './field.ts';
export * from './fields/field_colour.ts';
export * from './fields/field_dropdown.ts';
export * from './fields/field_image.ts';
export * from './fields/field_label.ts';
export * from './fields/field_mutation.ts';
export * from './fields/field_number.ts';
export * from './fields/field_text_input.ts';
export type * from './injection_options.ts';
export * from './input.ts';
export * as I from './interfaces.ts';
export * from './ot_adapter.ts';
export { register_procedure_blocks } from './procedure_blocks.ts';
export * from './procedure_manager.ts';
export * from './procedure_names.ts';
export { hue_colours } from './theme.ts';
export { vec2 } from './vec2.ts';
export { BlockSvg } from './view.ts';
export * from './workspace.ts';
export * from './workspace_comment.ts';
export { WorkspaceSvg } from './workspace_svg.ts';
export { Plyk };

// Pages and extensions reach the engine by this name.
Object.assign(globalThis, { Blockly: Plyk });
