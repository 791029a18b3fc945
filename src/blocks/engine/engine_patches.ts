/** What the editor's blocks do otherwise than the engine's: once for the page, before the first workspace. */
import { app_store } from '#app/store/app_store.ts';
import { get_toolbox_manager } from '#blocks/toolbox/toolbox_manager.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { BlockSvg, FieldDropdown, FieldImage, I, shorten, VerticalFlyout, WorkspaceSvg } from '#plyk';
import { use_colour_palette } from './fields/colour_palette.ts';
import { show_flyout_help } from './flyout_help.ts';

/** They show what the project has, so the flyout makes them again each time it opens. */
const CHANGING_BLOCKS = [
  'self_listen',
  'self_broadcast',
  'self_broadcast_and_wait',
  'play_audio_2',
  'play_audio_and_wait_2',
  'set_volume_or_rate_2',
  'stop_audio_2',
  'change_volume_or_rate_2',
  'switch_to_screen',
  'get_current_scene',
  'check_screen',
  'get_sensing_current_scene',
  'set_entity_show_hide',
  'self_move_to',
  'self_glide_to',
  'self_rotate_around',
  'set_costume',
  'bump',
  'bump_into_color',
  'set_input_tensor',
  'set_output_tensor',
  'get_excel',
  'show_ranking',
  'mirror',
  'get_clone_index_property',
  'get_clone_num',
  'clone',
];
const CHANGING_FAMILIES = /variable|list|procedures|video|midi/;

function rebuild_changing_blocks() {
  const { check_if_cache_block } = VerticalFlyout.prototype;
  VerticalFlyout.prototype.check_if_cache_block = function (element) {
    const type = element.getAttribute('type') ?? '';
    const changes = CHANGING_BLOCKS.includes(type) || CHANGING_FAMILIES.test(type);
    return !changes && check_if_cache_block.call(this, element);
  };
}

/** A teacher sees what is hidden from the class; with neither, nothing is hidden. */
function follow_tuition_mode() {
  BlockSvg.prototype.get_visibility = function () {
    const { VISIBLE, TRANSLUCENT, HIDDEN } = I.BlockVisibility;
    const mode = app_store.get_state().switch_mode_dialog_states.current_mode;
    if (mode === 'default' || this.visible === VISIBLE) return VISIBLE;
    return mode === 'teacher' ? TRANSLUCENT : HIDDEN;
  };
}

/** Every script may begin with the same start: the first step tells them apart. */
function name_starts_by_first_step() {
  const { to_string } = BlockSvg.prototype;
  BlockSvg.prototype.to_string = function (max, empty) {
    const step = this.type === 'start_on_click' && !this.collapsed ? this.get_next_block() : null;
    if (!step) return to_string.call(this, max, empty);
    const text = `${to_string.call(this, undefined, empty)} ${step.to_string(undefined, empty)}`;
    return max === undefined ? text : shorten(text, max);
  };
}

/** A menu is for editing: what a trial run shows goes first. The guided tutorial has no menus. */
function end_trials_before_menus() {
  for (const { prototype } of [BlockSvg, WorkspaceSvg]) {
    const { show_context_menu } = prototype;
    prototype.show_context_menu = function (this: BlockSvg & WorkspaceSvg, event: MouseEvent) {
      if (app_store.get_state().tutorial_state.guide_v2) return;
      editor_parts.block_errors?.hide_block_error();
      editor_parts.run_control?.end_debug();
      show_context_menu.call(this, event);
    };
  }
}

const NOTE_BLOCKS = ['midi_get', 'midi_play_note'];

export function patch_engine() {
  rebuild_changing_blocks();
  follow_tuition_mode();
  name_starts_by_first_step();
  end_trials_before_menus();
  use_colour_palette();
  show_flyout_help();
  FieldDropdown.prototype.show_editor_extend = function () {
    const show = editor_parts.show_midi_keyboard;
    if (!show || !NOTE_BLOCKS.includes(this.source_block?.type ?? '')) return false;
    show(this);
    return true;
  };
  const with_large_images = new Set(get_toolbox_manager().get_blocks_with_type_icon());
  FieldImage.prototype.get_img_scale = function () {
    return with_large_images.has(this.source_block?.type ?? '') ? 1.2 : 1;
  };
}
