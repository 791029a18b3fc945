export const ESaveType = { NORMAL: 1, AUTO: 2 } as const;

/** What is asked of a save to the cloud. */
export type SaveRequest = {
  /** Saves as a new work. */
  is_save_as?: boolean;
  /** Asked by the timed auto save, which keeps quiet. */
  is_timed_task?: boolean;
  show_toast_on_success?: boolean;
  /** The name of the file that has just been written, too: one notice tells of both. */
  written_file?: string;
  /** Who asked; goes with the events that tell the outcome. */
  entry?: string;
  save_type?: (typeof ESaveType)[keyof typeof ESaveType];
};

/** A work as it was stored in the cloud. */
export type SavedWork = { work_id: string; preview_url?: string; tpx_url: string; work_name: string };
