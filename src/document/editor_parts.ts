import type { JSONOpList } from 'ot-json1';
import type { PageParts } from '#app/page_parts.ts';
import type { BlockDataJson, Field } from '#plyk';
import type { CompiledEntity, VornUtil } from '#vorn';
import type { CollElementType } from './collaboration_terms.ts';
import type { EffectParts } from './effects/effect_parts.ts';
import type { FileParts } from './file_parts.ts';
import type { CollUserState, Point } from './project_document.ts';

/**
 * The parts of the editor that stand above the document and that its operations call. Each hands itself in
 * when it starts, so that nothing here imports upwards. Without a page, or before a part is loaded, it is absent.
 */
export type EditorParts = EffectParts &
  FileParts &
  PageParts & {
    /** The manager of the one block workspace. */
    workspace_panel: {
      /** Puts what the workspace shows into the record of the entity that it shows. */
      save_blocks(): void;
      get_workspaces_by_id(entity_id: string): { get_workspace_offset(): Point | undefined } | undefined;
      /** Locks the blocks while a co-editor holds them. */
      lock_workspace_block(locked: boolean, user_id?: string): void;
    };
    /** The hold that this user has on the scripts of an entity while changing them. */
    workspace_lock: {
      /** Gives it back now instead of after a pause. */
      release(entity_id: string): void;
    };
    toolbox: {
      /** Draws the open flyout anew if it shows that category. */
      refresh_category_if_open(key: string): void;
      /** Searches again for what the block search is showing. */
      refresh_search(): void;
    };
    /** Turns changes of the block workspace into operations, and co-editors' operations into changes. */
    workspace_ot_adapter: {
      /** Carries a co-editor's change of the scripts shown into the blocks on the screen. */
      decompose_and_transform_op(op: JSONOpList): void;
      /** Forgets what was held back; the entity it belonged to is gone. */
      reset(): void;
      op_generator: {
        generate_create_op(data: Partial<BlockDataJson>): JSONOpList | null;
        generate_move_op(kind: 'blocks', block_id: string, is_top: true, location: [number, number]): JSONOpList | null;
      };
    };
    /** Compiles the scripts of the whole project; throws when one cannot be compiled. */
    compile_driver: {
      compile_all_workspaces(flag: boolean): CompiledEntity[];
      /** Each scene, then its actors from the bottom to the top. */
      order_compile_result_by_scene(result: CompiledEntity[]): CompiledEntity[];
      util: VornUtil;
    };
    /** The AI package: data tables and models, by id. */
    ai_features: {
      matrix_manager: {
        matrix_list: Record<string, { id: string; name: string }>;
        get_excel_name_by_id(id: string): string;
      };
      ml_model_manager: {
        get_models(): Record<string, { id: string; name: string }>;
        get_model_name_by_id(id: string): string;
      };
    };
    /** The ready pictures for the 5 × 5 lights of a board; `value` holds 0 or 1 for each light. */
    get_lattice_pictures(): { title: string; index: number; value: number[] }[];
    midi_module: {
      /** Lets a note such as "C4" sound. */
      play_note(note: string): void;
    };
    /** Opens the piano that sets a field of a block. */
    show_midi_keyboard(field: Field): void;
    /** Shows a block and what hangs on it as a picture to keep. */
    show_block_to_image_dialog(block_id: string): void;
    /** What the user has selected, as co-editors see it. */
    build_user_state(kind: CollElementType, value: string, sub_kind?: string): CollUserState;
  };

export const editor_parts: Partial<EditorParts> = {};

export function connect_editor_parts(parts: Partial<EditorParts>) {
  Object.assign(editor_parts, parts);
}
