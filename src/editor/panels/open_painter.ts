import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { action_set_painter_state, PainterEntrance } from '#features/painter/painter_state.ts';

/** The editor may come without a paint editor. */
export const has_painter = () => app_store.get_state().common_state.ui_cfg?.painter === true;

function show(entrance: PainterEntrance, current_entity = '', current_style = '') {
  app_store.dispatch(action_set_painter_state({ visible: true, current_entity, current_style, entrance }));
}

export function paint_new_actor() {
  report_click('画板入口-新增角色');
  show(PainterEntrance.add_sprite);
}

/** Without a style, a new one is painted. */
export function paint_style(owner_id: string, is_scene: boolean, style_id?: string) {
  report_click(`画板入口-${style_id ? '编辑-' : '新增'}${is_scene ? '背景' : '造型帧'}`);
  const entrance = style_id ? PainterEntrance.edit_style : PainterEntrance.add_style;
  show(entrance, owner_id, style_id);
}
