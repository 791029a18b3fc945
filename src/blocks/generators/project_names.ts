/** Fields hold ids; the text shows what the things are called now. An id that names nothing is written as it is. */
import { get_block_data_provider as provider, type VariableKind } from '#blocks/definitions/building/provider_slot.ts';
import { choice_of, type DropdownOption, find_choice } from '#plyk';
import type { Text } from './converter_table.ts';

export const option_text = (value: string, options: DropdownOption[]) => choice_of(options, value)?.text ?? value;

/** An empty value stands for the first option. */
const option_text_or_first = (value: string, options: DropdownOption[]) =>
  value ? option_text(value, options) : (find_choice(options, () => true)?.text ?? '');

/** Of an actor, or of a group, which some blocks can name in its place. */
export const actor_name = (id: string) =>
  option_text(id, [...provider().get_actors_current_scene(), ...provider().get_groups_current_scene()]);

/** The option after the "?". */
export const first_actor_name = () => provider().get_actors_current_scene()[1]?.text ?? '';

export const scene_name = (id: string) => option_text_or_first(id, provider().get_scenes().scene_name_to_id);
export const style_name = (id: string) => option_text(id, provider().get_styles_current_entity().style_name_to_id);
export const sound_name = (id: string) => option_text_or_first(id, provider().get_audio_dropdown());

/** The actor that a field names, or the word for one of its other values. */
export const actor =
  (field_name: string, words: Record<string, string> = {}): Text =>
  (read) => {
    const value = read.field(field_name);
    return Object.hasOwn(words, value) ? (words[value] as string) : actor_name(value);
  };

/** Keywords of both languages, and the objects whose functions the texts call. */
const TAKEN = new Set(
  `False None True and as assert async await break class continue def del elif else except finally for from global if
  import in is lambda nonlocal not or pass raise return try while with yield
  case catch const debugger default delete do enum export extends false function instanceof let new null super switch
  this throw true typeof var void
  Math Tavlon Velmora math random`.split(/\s+/),
);

/** Children's names may hold spaces and brackets, begin with a digit or be taken; identifiers may not. */
export function to_identifier(name: string): string {
  const letters = name.replace(/\P{XID_Continue}/gu, '_');
  if (TAKEN.has(letters)) return `${letters}_`;
  return /^(\p{XID_Start}|_|$)/u.test(letters) ? letters : `_${letters}`;
}

export function variable_name(id: string, kind: VariableKind): string {
  const name = id === '?' ? undefined : choice_of(provider().get_variables(kind), id)?.text;
  return name === undefined ? id : to_identifier(name);
}

export function cloud_variable_name(id: string, fallback = ''): string {
  return to_identifier(provider().get_variables_name_by_id(id)) || fallback;
}
