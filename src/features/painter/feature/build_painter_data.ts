import { v4 as new_id } from 'uuid';
import { app_store } from '#app/store/app_store.ts';
import { by_id } from '#app/utils/by_id.ts';
import { fallback_style_image } from '#assets/resources/default_resource_images.ts';
import { get_style_data_url, get_style_url } from '#assets/resources/style_url_registry.ts';
import { open_document } from '#document/open_document.ts';
import type { PainterData, PainterStyle } from '../painter_data.ts';
import { PainterProjectType } from '../painter_state.ts';
import { style_position_for_entity } from './painter_position.ts';

const ORIGIN = { x: 0, y: 0 };

/**
 * By which the painter knows a style. A friend's new drawing may still be on its way: what is painted on the earlier image
 * becomes another style.
 */
function painter_id(style_id: string) {
  const { earlier_url = fallback_style_image } = get_style_url(style_id) ?? {};
  return earlier_url === fallback_style_image ? style_id : new_id();
}

/** The record for what the painter has been opened on; that of a new sprite when it is no actor or scene. */
export function get_painter_data(): PainterData {
  const { current_entity, current_style, color } = app_store.get_state().painter_state;
  const { size, theatre } = open_document();
  const [actor, scene] = [theatre.actors[current_entity], theatre.scenes[current_entity]];
  const entity = actor ?? scene;
  const stage = { width: size.width, height: size.height };
  const ids = new Map(entity?.styles.map((id) => [id, painter_id(id)]));
  const styles = [...ids].flatMap(([style_id, id]): PainterStyle | [] => {
    const style = theatre.styles[style_id];
    if (!style || !get_style_url(style_id)) return [];
    // A background stands on the stage's centre.
    const position = style_position_for_entity(actor ?? ORIGIN, stage, style.rotate_center ?? ORIGIN);
    return {
      id,
      position,
      url: get_style_data_url(style_id),
      adaptive: scene !== undefined && style.adaptive !== false,
    };
  });
  const shown_id = current_style || (entity?.current_style_id ?? '');
  return {
    type: scene ? PainterProjectType.scene : PainterProjectType.sprite,
    current_entity_id: entity ? current_entity : '',
    current_style_id: ids.get(shown_id) ?? shown_id,
    name: entity?.name ?? '',
    stage,
    rotate_center: actor ? style_position_for_entity(actor, stage, ORIGIN) : ORIGIN,
    style_order: [...ids.values()],
    painter_styles: by_id(styles),
    color,
  };
}
