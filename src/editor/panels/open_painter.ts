import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { action_set_painter_state, PainterEntrance, PainterProjectType } from '#painter/painter_state.ts';

/** The editor may come without a paint editor. */
export const has_painter = () =>
  app_store.get_state().common_state.ui_cfg?.painter === true && editor_parts.set_painter_target !== undefined;

function show(open_type: PainterProjectType, entrance: PainterEntrance, current_entity = '') {
  app_store.dispatch(action_set_painter_state({ visible: true, open_type, current_entity, entrance }));
}

export function paint_new_actor() {
  report_click('画板入口-新增角色');
  editor_parts.set_painter_target?.();
  show(PainterProjectType.sprite, PainterEntrance.add_sprite);
}

/** Without a style, a new one is painted. */
export function paint_style(owner_id: string, is_scene: boolean, style_id?: string) {
  report_click(`画板入口-${style_id ? '编辑-' : '新增'}${is_scene ? '背景' : '造型帧'}`);
  editor_parts.set_painter_target?.(owner_id, style_id);
  const entrance = style_id ? PainterEntrance.edit_style : PainterEntrance.add_style;
  show(is_scene ? PainterProjectType.scene : PainterProjectType.sprite, entrance, owner_id);
}
