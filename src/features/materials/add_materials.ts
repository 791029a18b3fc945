import { create_task_queue } from '#app/utils/task_queue.ts';
import { note_addition } from '#document/additions.ts';
import { add_actor_from_material } from '#document/entities/actors.ts';
import { add_styles_from_material } from '#document/entities/add_styles.ts';
import { type Place, selected_place } from '#document/entities/place.ts';
import { add_library_sound } from '#features/sounds/add_sounds.ts';
import { to_library_item } from './material_item.ts';
import type { MaterialItem } from './material_library.ts';
import { show_material_request_error } from './material_toast.ts';

type TakeSound = (id: string) => void;

async function add_material(material: MaterialItem, as_styles: boolean, place: Place, take_sound?: TakeSound) {
  const item = to_library_item(material);
  if (material.file_type === 'AUDIO') await add_library_sound(item, take_sound);
  else if (as_styles) place.entity = await add_styles_from_material(item, place.entity);
  else if (material.file_type === 'BACKGROUND') await add_styles_from_material(item, place.scene);
  else await add_actor_from_material(item, place.scene);
}

const in_turn = create_task_queue();

/**
 * Adds materials in their order, after all batches before them; one that fails does not keep the others away.
 * With `as_styles` images become styles of the selected actor or scene, not new actors and backgrounds. What the user
 * selects or opens meanwhile gets nothing. `take_sound` gets the id of each sound.
 */
export function add_materials_to_project(
  materials: MaterialItem[],
  as_styles = false,
  selected = selected_place(),
  take_sound?: TakeSound,
) {
  const place = { ...selected };
  const added = in_turn(async () => {
    for (const material of materials) {
      if (place.project.aborted) return;
      await add_material(material, as_styles, place, take_sound).catch((error) => {
        console.error('A material could not be added', error);
        if (!place.project.aborted) show_material_request_error();
      });
    }
  });
  return note_addition(added);
}
