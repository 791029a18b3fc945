import { app_store } from '#app/store/app_store.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { action_set_painter_color_state } from './painter_state.ts';

export function install_painter() {
  project_hooks.add({
    painter: { open: (tpx) => void app_store.dispatch(action_set_painter_color_state(tpx.painter.color ?? [])) },
  });
}
