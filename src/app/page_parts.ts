import type { BlockShowState } from '#document/project_document.ts';

/** What the page's start, the desktop window and the shared flows ask of the parts that stand above them. */
export type PageParts = {
  stage: {
    hide_editor(): void;
    /** `full` also takes the timer and the pictures. */
    clear(full?: boolean): void;
    load_stage_from_state(): unknown;
  };
  run_control: {
    /** Runs the whole project from its first scene, or from the one shown if the user wants that. */
    start_work(): unknown;
    /** Ends the program after its present step. */
    request_stop(): void;
    stop_if_running(): void;
    /** Ends the run of a single stack. */
    end_debug(): void;
    /** Runs the stack of a block by itself, with a glow round it; ends that run if it is on. */
    debug_block_stack(block_id: string): void;
  };
  runtime_manager: {
    /** Calls back each time the running program has nothing left to do. */
    on_idle(listener: () => void): void;
    get_global_variable(id: string): unknown;
  };
  toolbox: {
    set_show_state(name: keyof BlockShowState, value: unknown): void;
    is_flyout_auto_close_setting_on(): boolean;
    refresh_toolbox(selected_key?: string, auto_close?: boolean, scroll_to_bottom?: boolean): void;
  };
  /** Whether closing or replacing the project would lose something. */
  is_unsave_tpx(): boolean;
  /** Asks whether to save; the pending next step runs unless the user cancels. */
  add_unsave_hint(): void;
  publish(skip_save: boolean): unknown;
  /** Ends the user's session. */
  logout(): void;
  /** Starts the project with the values that its cloud variables have. */
  start_cloud_variables(): unknown;
  /** Saves the project and shows a code with which a phone opens it. */
  show_qr_code(): unknown;
  /** Gives the id of the work that was joined. */
  join_coll_work_by_invite(invite_code: string): Promise<string | undefined>;
  open_course_by_id(course_id: string): void;
  start_guide_v2(guide_id: string): void;
};
