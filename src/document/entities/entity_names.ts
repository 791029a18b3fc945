import { get_entity_kind } from '../entity_kind.ts';
import { unique_numbered_name, unique_numbered_name_capped } from '../naming/unique_names.ts';
import { open_document } from '../open_document.ts';

/** Names in use, without the one that its owner is about to give up. */
const rivals = (names: string[], exclude?: string) =>
  names.filter((name) => name !== exclude).map((name) => ({ name }));

const names_of = (records: Record<string, { name: string }>) => Object.values(records).map(({ name }) => name);

export const unique_scene_name = (name: string, exclude?: string) =>
  unique_numbered_name(rivals(names_of(open_document().theatre.scenes), exclude), name);

export function unique_screen_name(name: string, exclude?: string): string {
  const screen_names = Object.values(open_document().theatre.scenes).map((scene) => scene.screen_name);
  return unique_numbered_name_capped(rivals(screen_names, exclude), name);
}

export const unique_group_name = (name: string, exclude?: string, extra_names: string[] = []) =>
  unique_numbered_name(rivals([...names_of(open_document().theatre.groups), ...extra_names], exclude), name);

export const unique_actor_name = (name: string, exclude?: string, extra_names: string[] = []) =>
  unique_numbered_name(rivals([...names_of(open_document().theatre.actors), ...extra_names], exclude), name);

/** A name that no other style of the same actor or scene has. */
export function unique_style_name(name: string, owner_id: string, exclude?: string, extra_names: string[] = []) {
  const { theatre } = open_document();
  const own_styles = theatre[get_entity_kind(owner_id)][owner_id]?.styles ?? [];
  const own_names = own_styles.flatMap((id) => theatre.styles[id]?.name ?? []);
  return unique_numbered_name([...rivals(own_names, exclude), ...rivals(extra_names)], name);
}

/** Makes names unique in the project and among those that it has given before. */
export function name_giver(unique_name: (name: string, exclude: undefined, extra_names: string[]) => string) {
  const given: string[] = [];
  return (name: string) => {
    const unique = unique_name(name, undefined, given);
    given.push(unique);
    return unique;
  };
}
