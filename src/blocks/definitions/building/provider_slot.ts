import type { DropdownOption } from '#plyk';
import type { WidgetRequest } from './widget_request.ts';

export type BasicOption = Extract<DropdownOption, { type: 'basic' }>;

/** A list of the project, and which entry of it is the current one. */
export type NamedList<Key extends string> = Record<Key, BasicOption[]> & { selected_index: number };

export type CloudKind = 'public' | 'private' | 'public_list';
export type VariableKind = 'any' | 'list';

/** What the blocks ask of the open project. Every answer is as of the moment of the call. */
export type BlockDataProvider = {
  get_audio_dropdown(): BasicOption[];
  get_midi_dropdown(): BasicOption[];
  get_scenes(): NamedList<'scene_name_to_id'>;
  /** "?" first, then the actors. */
  get_actors_current_scene(): BasicOption[];
  get_groups_current_scene(): BasicOption[];
  get_styles_current_entity(): NamedList<'style_name_to_id'>;
  /** The scene or actor whose blocks are edited. */
  get_current_entity(): string;
  get_current_scene(): string;
  /** "?" first, then the videos. */
  get_videos(): BasicOption[];
  get_broadcasts(): BasicOption[];
  get_notes_dropdown(): BasicOption[];
  get_num_notes_dropdown(): BasicOption[];
  /** `default_word`: an empty list is called by its kind instead of "?". */
  get_variables(kind: VariableKind, default_word?: boolean): DropdownOption[];
  get_entity_variables_dropdown(kind: VariableKind, entity_id: string, icon_colour: string): BasicOption[];
  get_variables_dropdown(kind: VariableKind, default_word?: boolean): DropdownOption[];
  get_models_dropdown(): DropdownOption[];
  get_procedures(): BasicOption[];
  get_matrix_dropdown(): BasicOption[];
  get_cv_dropdown(kinds: CloudKind[], placeholder?: string): DropdownOption[];
  /** The name of a cloud variable or list; for an unknown id the fallback. */
  get_variables_name_by_id(id: string, fallback?: string): string;
  get_mobile_dropdown(): BasicOption[];
  /** Opens the editor's own menu or picker for a field. */
  show_widget(request: WidgetRequest): void;
  hide_widget(): void;
};

let provider: BlockDataProvider | undefined;

/** The editor hands in the project once, before the blocks are installed. */
export function set_block_data_provider(given: BlockDataProvider) {
  provider = given;
}

export function get_block_data_provider(): BlockDataProvider {
  if (!provider) throw new Error('The blocks have not been given the project yet.');
  return provider;
}
