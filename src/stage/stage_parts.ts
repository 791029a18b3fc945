import type { Point } from '#document/project_document.ts';
import type { RuntimeData, RuntimeManagerFacade } from '#vorn';

/**
 * The parts of the editor that the stage asks and that stand above it. Each hands itself in when it starts; until then
 * no program runs, and nobody else edits the project.
 */
export type StageParts = {
  runtime: Pick<RuntimeData, 'is_running'> & Pick<RuntimeManagerFacade, 'lists_get'>;
  /** Whether the project's scripts use one of these blocks; nothing as long as not all of them are compiled. */
  uses_blocks(types: string[]): boolean | undefined;
  co_editing: {
    /** False for a student and an actor that the teacher has locked. */
    can_edit_actor_in_tuition_mode(actor_id: string): boolean;
    /** Gives an actor the draggability that its lock and the teaching mode allow. */
    apply_actor_draggable(actor_id: string): void;
    /** While the user is at work on the stage, the marks of co-editors show. */
    set_op_stage_state(is_on_stage: boolean): void;
    update_ot_users_tooltip(tooltip: UsersTooltip): void;
    hide_ot_users_tooltip(): void;
  };
};

/** Who is on an actor. Places are pixels of the page. */
export type UsersTooltip = Point & {
  user_list: string[];
  bounds: { top: number; left: number; right: number; bottom: number };
};

export const stage_parts: Partial<StageParts> = {};

export function connect_stage_parts(parts: Partial<StageParts>) {
  Object.assign(stage_parts, parts);
}

export const is_program_running = () => stage_parts.runtime?.is_running() ?? false;
