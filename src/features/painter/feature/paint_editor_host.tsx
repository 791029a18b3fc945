import { useEffect, useState } from 'react';
import { report_painter_action } from '#app/reports/analytics.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import {
  action_set_material_mode,
  LibraryCategory,
  MaterialDialogMode,
} from '#features/materials/material_dialog_state.ts';
import { open_material_dialog } from '#features/materials/open_material_dialog.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { after_draft_question } from '#ui_kit/dialogs/draft_question.ts';
import { blur_editor, unblur_editor } from '#ui_kit/dialogs/editor_blur.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import type { PainterData } from '../painter_data.ts';
import { action_set_painter_color_state, close_painter } from '../painter_state.ts';
import { PaintEditor } from '../ui/paint_editor.tsx';
import { get_painter_data } from './build_painter_data.ts';
import { add_drawing } from './painter_result.ts';

function open_library() {
  open_material_dialog(LibraryCategory.ACTOR, false);
  app_store.dispatch(action_set_material_mode({ mode: MaterialDialogMode.painter }));
}

/** What is chosen there has no other place to go. */
function close_library() {
  app_store.dispatch(close_dialog({ dialog_type: 'new_material' }));
  app_store.dispatch(action_set_material_mode({ mode: MaterialDialogMode.tavlon }));
}

/** The stage without the edited actor, and without the frame around the selected one. */
async function screenshot_without(actor_id: string) {
  const stage = get_stage_facade();
  // Of a running program, which may have hidden it.
  const was_visible = stage.get_actor_by_id(actor_id)?.get_visible();
  const framed = stage.get_editor().get_target_id();
  if (was_visible) stage.hide(actor_id);
  stage.hide_editor();
  try {
    return await stage.screenshot(undefined, { scale: 1 });
  } catch (error) {
    console.error(error);
    return '';
  } finally {
    if (was_visible) stage.show(actor_id);
    if (framed) stage.show_actor_editor(framed);
  }
}

function leave(is_saved: boolean) {
  report_painter_action('leave', is_saved);
  app_store.dispatch(close_painter());
}

/** When the drawing cannot be taken over, the painter stays open with it. */
async function take_result(given: PainterData, pending: Promise<PainterData>) {
  try {
    const result = await pending;
    await add_drawing(result, given);
    app_store.dispatch(action_set_painter_color_state(result.color));
    leave(true);
  } catch (error) {
    console.error(error);
    show_error_toast('bad_network_notice');
  }
}

/** Mounted for one opening of the painter. */
export function PaintEditorHost() {
  const [data] = useState(get_painter_data);
  const [entrance] = useState(() => app_store.get_state().painter_state.entrance);
  const material_data = useAppSelector((state) => state.painter_state.material_data);
  useEffect(() => {
    report_painter_action('enter');
    blur_editor();
    return () => {
      unblur_editor();
      close_library();
    };
  }, []);
  return (
    <PaintEditor
      data={data}
      entrance={entrance}
      materialData={material_data}
      onClose={() => after_draft_question(() => leave(false))}
      onExport={(result) => take_result(data, result)}
      openMaterialDialog={open_library}
      screenshot={() => screenshot_without(data.current_entity_id)}
    />
  );
}
