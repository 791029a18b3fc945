import { add_actor_from_material } from '#document/entities/actors.ts';
import { is_still_there, type Place, selected_place } from '#document/entities/place.ts';
import { add_styles_from_material } from '#document/entities/styles.ts';
import { add_library_sound } from '#features/sounds/add_sounds.ts';
import { to_library_item } from './material_item.ts';
import type { MaterialItem } from './material_library.ts';
import { show_material_request_error } from './material_toast.ts';

function add_material(material: MaterialItem, as_styles: boolean, { scene, entity }: Place) {
  const item = to_library_item(material);
  if (material.file_type === 'AUDIO') return add_library_sound(item);
  if (as_styles) return add_styles_from_material(item, entity);
  return material.file_type === 'BACKGROUND'
    ? add_styles_from_material(item, scene)
    : add_actor_from_material(item, scene);
}

let queue = Promise.resolve();

/**
 * Adds materials in their order, after all batches before them; one that fails does not keep the others away.
 * With `as_styles` images become styles of the selected actor or scene, not new actors and backgrounds. What the user
 * selects or opens meanwhile gets nothing.
 */
export function add_materials_to_project(materials: MaterialItem[], as_styles = false, place = selected_place()) {
  const is_wanted = () => is_still_there(place.project, as_styles ? place.entity : place.scene);
  for (const material of materials) {
    queue = queue
      .then(() => (is_wanted() ? add_material(material, as_styles, place) : undefined))
      .catch((error) => {
        console.error('A material could not be added', error);
        if (is_wanted()) show_material_request_error();
      });
  }
  return queue;
}
