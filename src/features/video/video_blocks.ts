import { block_image_field, menu, project_menu } from '#blocks/definitions/building/arguments.ts';
import { blocks_of, statement } from '#blocks/definitions/building/block_table.ts';
import { add_entry, choices, EMPTY_OPTION, LINE, show_or_hide } from '#blocks/definitions/building/options.ts';
import { get_block_data_provider as provider } from '#blocks/definitions/building/provider_slot.ts';
import type { DropdownOption } from '#plyk';

/** A project holds one video: with it, no other can be added. */
function videos(): DropdownOption[] {
  const list = provider().get_videos().slice(1);
  return list.length > 0
    ? [{ ...add_entry('video'), enabled: false }, LINE, ...list]
    : [add_entry('video'), EMPTY_OPTION];
}

const head = block_image_field('BLOCK_VIDEO_HEAD');
const video = project_menu('video', 'video', videos, () => videos().length - 1);

export const video_blocks = blocks_of('VIDEO_HUE', {
  play_video: { ...statement('PLAY_VIDEO', head, video), extensions: ['disable_inside_warp_loop'] },
  play_video_until_end: statement('PLAY_VIDEO_UNTIL_END', head, video),
  continue_pause_video: statement(
    'CONTINUE_PAUSE_VIDEO',
    head,
    menu('option', choices(['VIDEO_CONTINUE', 'continue'], ['PAUSE', 'pause'])),
    video,
  ),
  show_hide_video: statement('SHOW_HIDE_VIDEO', head, menu('display', show_or_hide), video),
});
