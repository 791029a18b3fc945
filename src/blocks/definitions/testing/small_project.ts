/** The blocks in a language, and a small project for their menus, for tests without the editor. */

import { added_texts_in } from '#app/i18n/added_texts.ts';
import type { LanguagePack } from '#locales/language_pack.ts';
import { FieldNumber, init_basic_blocks, init_extensions, Plyk } from '#plyk';
import { set_language } from '../building/block_language.ts';
import type { BasicOption, BlockDataProvider } from '../building/provider_slot.ts';
import { set_block_data_provider } from '../building/provider_slot.ts';
import { install_blocks } from '../install_blocks.ts';

const list = (...names: string[]): BasicOption[] => names.map((name) => ({ type: 'basic', text: name, value: name }));

/** Things are called by their ids. An actor's scripts are edited. */
export const small_project: BlockDataProvider = {
  get_audio_dropdown: () => list('ding', 'dong', 'boom'),
  get_midi_dropdown: () => [],
  get_scenes: () => ({ scene_name_to_id: list('scene 1', 'scene 2'), selected_index: 1 }),
  get_actors_current_scene: () => list('?', 'Anna', 'Ben'),
  get_groups_current_scene: () => list('friends'),
  get_styles_current_entity: () => ({ style_name_to_id: list('sits', 'flies'), selected_index: 1 }),
  get_current_entity: () => 'Anna',
  get_current_scene: () => 'scene 2',
  get_videos: () => list('?'),
  get_broadcasts: () => list('', 'Hi'),
  get_notes_dropdown: () => list('C4'),
  get_num_notes_dropdown: () => list('39'),
  get_variables: () => list('score'),
  get_entity_variables_dropdown: () => list('3f0c9a52-7d1e-4b58-9c40-1a2b3c4d5e6f'),
  get_variables_dropdown: () => list('__add_variable', 'score', 'lives'),
  get_models_dropdown: () => [],
  get_procedures: () => [],
  get_matrix_dropdown: () => [],
  get_cv_dropdown: () => [],
  get_variables_name_by_id: () => '',
  get_mobile_dropdown: () => [],
  show_widget() {},
  hide_widget() {},
};

/** May be called again with another language. */
export function speak({ blockly, default_blocks }: LanguagePack, code: string) {
  Object.assign(Plyk.Msg, blockly, default_blocks.blockly, added_texts_in(code));
  set_language(code);
}

export function set_up_blocks() {
  init_extensions(Plyk);
  init_basic_blocks(Plyk);
  // The workspace has a number field of its own, with dial and slider.
  Plyk.registry.register('field_number_tavlon', FieldNumber);
  set_block_data_provider(small_project);
  install_blocks();
}
