import { add_actor_from_material } from '#document/entities/actors.ts';
import { is_still_there, type Place, selected_place } from '#document/entities/place.ts';
import { add_styles_from_material } from '#document/entities/styles.ts';
import { add_library_sound } from '#features/sounds/add_sounds.ts';
import { to_library_item } from './material_item.ts';
import type { MaterialItem } from './material_library.ts';
import { show_material_request_error } from './material_toast.ts';

/** The actor or scene that gets the images as styles. */
function owner_of({ file_type }: MaterialItem, as_styles: boolean, { scene, entity }: Place) {
  if (file_type === 'AUDIO') return undefined;
  if (as_styles) return entity;
  return file_type === 'BACKGROUND' ? scene : undefined;
}

function add_material(material: MaterialItem, owner_id: string | undefined, { scene }: Place) {
  const item = to_library_item(material);
  if (material.file_type === 'AUDIO') return add_library_sound(item);
  return owner_id ? add_styles_from_material(item, owner_id) : add_actor_from_material(item, scene);
}

let queue = Promise.resolve();

/**
 * Adds materials in their order, after all batches before them; one that fails does not keep the others away.
 * With `as_styles` images become styles of the selected actor or scene, not new actors and backgrounds. What the user
 * selects or opens meanwhile gets nothing.
 */
export function add_materials_to_project(materials: MaterialItem[], as_styles = false, place = selected_place()) {
  for (const material of materials) {
    const owner_id = owner_of(material, as_styles, place);
    const is_wanted = () => is_still_there(place.project, owner_id);
    queue = queue
      .then(() => (is_wanted() ? add_material(material, owner_id, place) : undefined))
      .catch((error) => {
        console.error('A material could not be added', error);
        if (is_wanted()) show_material_request_error();
      });
  }
  return queue;
}
