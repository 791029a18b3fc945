import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

export const LibraryCategory = { ACTOR: 0, BACKGROUND: 1, MUSIC: 2, LESSON: 3, SCHOOL_LESSON: 4 } as const;
export type LibraryCategory = (typeof LibraryCategory)[keyof typeof LibraryCategory];

/** The default library with the user's groups, or the mall. */
export const LibraryTab = { LIBRARY: 0, MALL: 1 } as const;
export type LibraryTab = (typeof LibraryTab)[keyof typeof LibraryTab];

/** Who gets what is chosen: the work, or the paint editor as frames. */
export const MaterialDialogMode = { tavlon: 0, painter: 1 } as const;
export type MaterialDialogMode = (typeof MaterialDialogMode)[keyof typeof MaterialDialogMode];

type MaterialDialogState = {
  /** Shown first. */
  default_category: LibraryCategory;
  /** Opened for an actor, scene or sound that is there already, not to add new ones. */
  is_open_from_sidebar: boolean;
  mode: MaterialDialogMode;
  /** Takes the id of a sound that was added for it. */
  confirm_cb?: (id: string) => void;
};

/** Whoever opens the dialog says first what for. */
export const action_set_default_category = create_action<
  Pick<MaterialDialogState, 'default_category' | 'is_open_from_sidebar' | 'confirm_cb'>
>('material_dialog/set_default_category');
export const action_set_material_mode = create_action<Pick<MaterialDialogState, 'mode'>>(
  'material_dialog/set_material_mode',
);

const initial: MaterialDialogState = {
  default_category: LibraryCategory.ACTOR,
  is_open_from_sidebar: false,
  mode: MaterialDialogMode.tavlon,
};

export const material_dialog_state = create_reducer(initial, (on) => {
  on(action_set_default_category, (state, { default_category, is_open_from_sidebar, confirm_cb }) =>
    assign_state(state, { default_category, is_open_from_sidebar, confirm_cb }),
  );
  on(action_set_material_mode, assign_state);
});
