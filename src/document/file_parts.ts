/** What opening and saving projects ask of the parts that show them, or keep something of the project before. */
export type FileParts = {
  /** The project's own function blocks. */
  procedures: { clear(): void };
  AudioPlayerModule: { stop_all_audio(): void };
  clear_last_compile_result(): void;
  /** The user is writing the project's name in the header. */
  is_project_name_editing(): boolean;
  /** Saves an actor as a package of its own. */
  export_save_tpxp(actor_id: string): Promise<unknown>;
  add_actor_to_backpack(actor_id: string): unknown;
  /** Adds something from the material library; tells whether it had anything to give. */
  add_random_material(): Promise<boolean>;
  /** Builds the paint editor's next picture for a style, for a new style of an actor or scene, or for a new actor. */
  set_painter_target(entity_id?: string, style_id?: string): void;
  /** The guided project that is running. */
  get_current_guide_id(): string | undefined;
  /** Joins the others who work on this project, or leaves them. */
  set_coll_mode(is_on: boolean, work_id?: string): Promise<unknown>;
};
