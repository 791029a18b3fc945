/** The history page shows a version in a second editor, in a frame. The two talk by window messages. */

export const PREVIEW_FRAME_NAME = 'tavlon_history';

export const HistoryMessageType = {
  CLOSE_HISTORY: 'close_history',
  RESTORE_HISTORY: 'restore_history',
  SHOW_PREVENT_SAVE_TOAST: 'show_prevent_save_toast',
} as const;
type HistoryMessageType = (typeof HistoryMessageType)[keyof typeof HistoryMessageType];

/** Whether this editor is the one in the frame, which saves nothing. */
export const is_history_preview = () => window.name === PREVIEW_FRAME_NAME;

export function post_history_message(type: HistoryMessageType, to_self = false, content: object = {}) {
  // What goes to the parent holds no data, and its origin may be another.
  (to_self ? window : window.parent).postMessage({ type, content: { ...content } }, to_self ? '/' : '*');
}
