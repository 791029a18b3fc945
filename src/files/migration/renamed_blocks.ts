/** Blocks that have another type now, by their old one. */
import { child, field, field_text, menu_shadow, number_block, value } from './block_elements.ts';

/** Gives what the block begins with under its new type, and takes out what that replaces; nothing for a block that has another form. */
type Convert = (block: Element) => Element[] | undefined;
type BlockRenames = Record<string, [new_type: string, convert?: Convert]>;

const with_fields =
  (...fields: [name: string, text: string][]): Convert =>
  () =>
    fields.map(([name, text]) => field(name, text));

/** A menu on the block moves into a socket. */
const menu_to_socket =
  (old_field: string, socket: string, type: string, name: string): Convert =>
  (block) => {
    const old = child(block, 'field', old_field);
    if (!old) return undefined;
    old.remove();
    return [value(socket, menu_shadow(type, name, old.textContent ?? ''))];
  };

/** A socket for a number becomes one with a menu; what was in it lies over the menu. */
const number_to_menu =
  (socket: string, type: string, name: string, more: Convert = () => []): Convert =>
  (block) => {
    const old = [...block.children].find((one) => one.tagName === 'value' && child(one, 'shadow'));
    const number = old && field_text(child(old, 'shadow') as Element, 'NUM');
    if (!old || number === undefined) return undefined;
    const plugged = child(old, 'block') ?? number_block(number);
    const before = more(block) ?? [];
    old.remove();
    return [...before, value(socket, menu_shadow(type, name, '?'), plugged)];
  };

/** What the old menus said of a sound becomes a field and a socket. */
const volume_or_rate =
  (...before: [name: string, text: string][]): Convert =>
  (block) => {
    const [audio, key] = [child(block, 'field', 'audio'), child(block, 'field', 'audio_key')];
    if (!audio || !key) return undefined;
    audio.remove();
    key.remove();
    return [
      ...before.map(([name, text]) => field(name, text)),
      key,
      value('audio', menu_shadow('get_whole_audios', 'sound_id', audio.textContent ?? '')),
    ];
  };

/** Each axis had blocks of its own. */
const on_axis =
  (axis: 'x' | 'y', ...more: [name: string, text: string][]): Convert =>
  (block) => {
    child(block, 'value', axis)?.setAttribute('name', 'value');
    return with_fields(['coordinary', axis], ...more)(block);
  };

const play = menu_to_socket('audio', 'audio', 'get_audios', 'sound_id');
const own = with_fields(['actor', '__self']);
const increase = with_fields(['increase', 'increase']);

export const renames_of_version_17: BlockRenames = {
  get_2: ['get_3'],
  set_volume_or_rate: ['set_volume_or_rate_2', volume_or_rate()],
  change_volume_or_rate: ['change_volume_or_rate_2', volume_or_rate(['increase', 'increase'])],
  play_audio: ['play_audio_2', play],
  play_audio_and_wait: ['play_audio_and_wait_2', play],
  show_stage_dialog: ['create_stage_dialog', own],
  self_on_tap: ['sprite_on_tap', own],
  self_next_style: ['self_prev_next_style', with_fields(['prev_or_next', 'next'])],
  check_sence: [
    'check_screen',
    number_to_menu('screen', 'get_sensing_current_scene', 'scene', (block) => {
      const stay = child(block, 'field', 'options');
      stay?.remove();
      return [field('is_stay', stay?.textContent ?? '')];
    }),
  ],
  set_scene_by_index: ['switch_to_screen', number_to_menu('screen', 'get_current_scene', 'scene')],
  set_scene: ['switch_to_screen', menu_to_socket('scene', 'screen', 'get_current_scene', 'scene')],
  set_costume_by_index: ['set_costume', number_to_menu('index', 'get_current_costume', 'style_id')],
  set_costume_by_id: ['set_costume', menu_to_socket('sid', 'index', 'get_current_costume', 'style_id')],
};

export const renames_of_version_18: BlockRenames = {
  when_switch_to_current_screen: ['on_running_group_activated'],
  set_top: ['set_theatre_layer', with_fields(['layer', 'peak'])],
  reset_timer: ['set_timer_state', with_fields(['actions', 'reset'])],
  self_change_effect_2: ['self_change_effect_3', increase],
  self_change_pen_color_property: ['self_change_pen_color_property_2', increase],
  self_change_pen_color: ['self_change_pen_color_property_2', with_fields(['scope', 'hue'], ['increase', 'increase'])],
  self_change_pen_shade: [
    'self_set_pen_color_property',
    (block) => {
      const steps = child(block, 'value', 'steps');
      if (!steps) return undefined;
      steps.remove();
      return [field('scope', 'brightness'), value('val', ...steps.children)];
    },
  ],
  self_change_pen_size: ['self_change_pen_size_2', increase],
  add_width_height_scale: ['add_width_height_scale_2', increase],
  self_change_scale: ['self_change_scale_2', increase],
  self_set_x: ['self_set_position', on_axis('x')],
  self_set_y: ['self_set_position', on_axis('y')],
  self_change_x: ['self_change_coordinate', on_axis('x', ['increase', 'increase'])],
  self_change_y: ['self_change_coordinate', on_axis('y', ['increase', 'increase'])],
  self_glide_x: ['self_glide_coordinate', on_axis('x', ['increase', 'increase'])],
  self_glide_y: ['self_glide_coordinate', on_axis('y', ['increase', 'increase'])],
  self_glide_position: ['self_glide_coordinate', increase],
  self_change_position: ['self_change_coordinate', increase],
  get_choice_index: ['get_choice_or_index', with_fields(['type', 'select_index'])],
  get_choice: ['get_choice_or_index', with_fields(['type', 'select_content'])],
  self_gradually_disappear: ['self_gradually_show_hide', with_fields(['is_show', 'hide'])],
  self_gradually_appear: ['self_gradually_show_hide', with_fields(['is_show', 'show'])],
  pen_close_path: ['set_pen_path', with_fields(['point', 'end_point'])],
  pen_begin_path: ['set_pen_path', with_fields(['point', 'start_point'])],
  stop_all_audios: ['stop_audio_2', () => [value('audio', menu_shadow('get_whole_audios', 'sound_id', 'all'))]],
  controls_if_no_else: ['controls_if'],
};

/** No new type is an old one of the same table, so each block is looked up once. */
export function rename_blocks(scripts: Element, renames: BlockRenames) {
  for (const block of scripts.querySelectorAll('block')) {
    const [new_type, convert] = renames[block.getAttribute('type') ?? ''] ?? [];
    if (!new_type) continue;
    const beginning = convert ? convert(block) : [];
    if (!beginning) continue;
    block.setAttribute('type', new_type);
    block.prepend(...beginning);
  }
}
