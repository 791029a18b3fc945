import { add_actor_from_material } from '#document/entities/actors.ts';
import { add_material_styles_to_entity, add_material_styles_to_scene } from '#document/entities/styles.ts';
import { add_library_sound } from '#features/sounds/add_sounds.ts';
import { to_library_item } from './material_item.ts';
import type { MaterialItem } from './material_library.ts';
import { show_material_request_error } from './material_toast.ts';

function add_material(material: MaterialItem, as_styles: boolean) {
  const item = to_library_item(material);
  if (material.file_type === 'AUDIO') return add_library_sound(item);
  if (as_styles) return add_material_styles_to_entity(item);
  return material.file_type === 'BACKGROUND' ? add_material_styles_to_scene(item) : add_actor_from_material(item);
}

let queue = Promise.resolve();

/**
 * Adds materials in their order, after all batches before them; one that fails does not keep the others away.
 * With `as_styles` images become styles of the selected actor or scene, not new actors and backgrounds.
 */
export function add_materials_to_project(materials: MaterialItem[], as_styles = false) {
  for (const material of materials) {
    queue = queue
      .then(() => add_material(material, as_styles))
      .catch((error) => {
        console.error('A material could not be added', error);
        show_material_request_error();
      });
  }
  return queue;
}
