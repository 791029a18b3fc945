import { app_store } from '#app/store/app_store.ts';
import { by_id } from '#app/utils/by_id.ts';
import { get_style_data_url, get_style_url } from '#assets/resources/style_url_registry.ts';
import { open_document } from '#document/open_document.ts';
import type { PainterData, PainterStyle } from '../painter_data.ts';
import { PainterProjectType } from '../painter_state.ts';
import { style_position_for_entity } from './painter_position.ts';

const ORIGIN = { x: 0, y: 0 };

/** The record for what the painter has been opened on; that of a new sprite when it is no actor or scene. */
export function get_painter_data(): PainterData {
  const { current_entity, current_style, color } = app_store.get_state().painter_state;
  const { size, theatre } = open_document();
  const [actor, scene] = [theatre.actors[current_entity], theatre.scenes[current_entity]];
  const entity = actor ?? scene;
  const stage = { width: size.width, height: size.height };
  const style_order = entity?.styles ?? [];
  const styles = style_order.flatMap((id): PainterStyle | [] => {
    const style = theatre.styles[id];
    if (!style || !get_style_url(id)) return [];
    // A background stands on the stage's centre.
    const position = style_position_for_entity(actor ?? ORIGIN, stage, style.rotate_center ?? ORIGIN);
    return {
      id,
      position,
      url: get_style_data_url(id),
      adaptive: scene !== undefined && style.adaptive !== false,
    };
  });
  return {
    type: scene ? PainterProjectType.scene : PainterProjectType.sprite,
    current_entity_id: entity ? current_entity : '',
    current_style_id: current_style || (entity?.current_style_id ?? ''),
    name: entity?.name ?? '',
    stage,
    rotate_center: actor ? style_position_for_entity(actor, stage, ORIGIN) : ORIGIN,
    style_order,
    painter_styles: by_id(styles),
    color,
  };
}
