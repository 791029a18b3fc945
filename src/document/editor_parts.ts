import type { JSONOpList } from 'ot-json1';
import type { BlockDataJson } from '#plyk';
import type { CompiledEntity, VornUtil } from '#vorn';
import type { EffectParts } from './effects/effect_parts.ts';
import type { CollUserState, Point } from './project_document.ts';

/**
 * The parts of the editor that stand above the document and that its operations call. Each hands itself in
 * when it starts, so that nothing here imports upwards. Without a page, or before a part is loaded, it is absent.
 */
export type EditorParts = EffectParts & {
  /** The manager of the one block workspace. */
  workspace_panel: {
    /** Puts what the workspace shows into the record of the entity that it shows. */
    save_blocks(): void;
    get_workspaces_by_id(entity_id: string): { get_workspace_offset(): Point | undefined } | undefined;
  };
  /** What the block engine has on the page. */
  main_workspace: {
    get_block_by_id(block_id: string): { get_location(): [number, number] } | undefined;
  };
  /** Turns changes of the block workspace into operations. */
  workspace_ot_adapter: {
    op_generator: {
      generate_create_op(data: Partial<BlockDataJson>): JSONOpList | null;
      generate_move_op(kind: 'blocks', block_id: string, is_top: true, location: [number, number]): JSONOpList | null;
    };
  };
  /** Compiles the scripts of the whole project; throws when one cannot be compiled. */
  compile_driver: {
    compile_all_workspaces(flag: boolean): CompiledEntity[];
    /** Each scene, then its actors from the bottom to the top. */
    order_compile_result(result: CompiledEntity[]): CompiledEntity[];
    util: VornUtil;
  };
  /** What the user has selected, as co-editors see it. */
  build_user_state(kind: string, value: string, sub_kind?: string): CollUserState;
};

export const editor_parts: Partial<EditorParts> = {};

export function connect_editor_parts(parts: Partial<EditorParts>) {
  Object.assign(editor_parts, parts);
}
