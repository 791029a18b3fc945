/** Says at a block what went wrong there. */
import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { highlight_error_block, unhighlight_error_block } from '#blocks/engine/workspace/error_block.ts';
import { type BlockSvg, I, Plyk } from '#plyk';
import type { VornErrorReport } from '#vorn';
import { get_error_message } from './error_messages.ts';
import { action_hide_error, action_show_error } from './error_state.ts';

/** Px between the block and the notice above it. */
const GAP = 20;

/** The help that these errors offer more of. */
const WITH_MORE_INFO = ['webgl_color_no_support', 'do_not_support_effect'];

let marked_block: string | undefined;

const find_block = (id: string) => Plyk.mainWorkspace?.get_block_by_id(id) ?? undefined;

/** A class is not led to a script that its teacher has hidden. */
const is_hidden = (block?: BlockSvg) => block?.get_root_block().get_visibility() === I.BlockVisibility.HIDDEN;

function mark(block_id: string) {
  marked_block = block_id;
  return is_hidden(find_block(block_id)) || highlight_error_block(block_id);
}

function unmark(block_id = marked_block) {
  if (block_id !== undefined) unhighlight_error_block(block_id);
}

/** Without a block the notice stands low in the middle of the workspace. */
function place_of(block: BlockSvg | undefined) {
  if (!block || is_hidden(block)) {
    const { left, top, width } = document.getElementById('workspace')?.getBoundingClientRect() ?? new DOMRect();
    return { left: left + width / 2 - 100, bottom: top + 100 };
  }
  const [x, y] = block.get_page_position();
  const width = block.width * block.workspace.get_scale();
  return { left: x + width / 2, bottom: document.body.clientHeight - y + GAP };
}

/** An error of the editor's own marks its block only. */
function show_block_error_notice(block_id: string, vorn_error?: unknown) {
  const { error } = (vorn_error ?? {}) as Partial<VornErrorReport>;
  const block = find_block(block_id);
  if (!error || (block_id && !block)) return;
  const intl = get_intl();
  const { id, values } = get_error_message(error, intl.messages);
  const show_more_info = WITH_MORE_INFO.includes(error.annotation?.client_annotation?.id ?? '');
  const error_string = intl.formatMessage({ id }, values);
  app_store.dispatch(action_show_error({ ...place_of(block), error_string, block_id, show_more_info }));
}

/** Those blocks have changed or gone. */
function hide_block_error_notice(block_ids: string[]) {
  const { show_error, block_id } = app_store.get_state().error_state;
  if (show_error && block_ids.includes(block_id)) app_store.dispatch(action_hide_error());
}

function hide_block_error() {
  const { show_error, block_id } = app_store.get_state().error_state;
  if (!show_error) return;
  app_store.dispatch(action_hide_error());
  unmark(block_id);
}

export const block_errors = {
  highlight_error_block: mark,
  unhighlight_error_block: unmark,
  show_block_error_notice,
  hide_block_error_notice,
  hide_block_error,
};
