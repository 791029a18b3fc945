import { app_store } from '#app/store/app_store.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { provide_saved_parts } from '#document/saved_parts.ts';
import { has_draft } from '#ui_kit/drafts.ts';
import { overlays } from '#ui_kit/overlays.tsx';
import { action_set_painter_color_state, close_painter } from './painter_state.ts';

/** An unfinished drawing stays: once confirmed, it is added again. */
function leave_painter_of(entity_id: string) {
  const { visible, current_entity } = app_store.get_state().painter_state;
  if (visible && current_entity === entity_id && !has_draft()) close();
}

const close = () => void app_store.dispatch(close_painter());

export function install_painter() {
  connect_editor_parts({ leave_painter_of });
  project_hooks.add({
    painter: {
      open: ({ painter }: Partial<ProjectDocument>) =>
        void app_store.dispatch(action_set_painter_color_state(painter?.color ?? [])),
      close: (keeps_drafts) => keeps_drafts || close(),
    },
  });
  provide_saved_parts('painter', { painter: () => ({ color: app_store.get_state().painter_state.color }) });
  overlays.add({
    painter: {
      place: 'page',
      covers_blocks: true,
      load: async () => (await import('./feature/paint_editor_host.tsx')).PaintEditorHost,
      is_shown: (state) => state.painter_state.visible,
      close,
    },
  });
}
