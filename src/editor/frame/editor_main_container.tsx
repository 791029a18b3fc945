import './layout/editor_layout.css';
import { useEffect } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { register_dom_element } from '#app/utils/dom_elements.ts';
import { stop_event } from '#app/utils/elements.ts';
import { hide_toolbox_menu } from '#blocks/toolbox/toolbox_menu_state.ts';
import { PropertiesPanel } from '#editor/panels/properties/properties_panel.tsx';
import { ScenesManageBar } from '#editor/panels/scenes/scenes_manage_bar.tsx';
import { SpritePanel } from '#editor/panels/sprites/sprite_panel.tsx';
import { StagePanel } from '#editor/panels/stage/stage_panel.tsx';
import { ToolboxCategoryMenu } from '#editor/panels/toolbox_menu/toolbox_category_menu.tsx';
import { is_history_preview } from '#features/cloud/history/history_page_bridge.ts';
import { RunType } from '#runtime/control/run_state.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { Overlays } from '#ui_kit/overlays.tsx';
import { DropShadow } from './file_drop/drop_shadow.tsx';
import { useFileDrags } from './file_drop/use_file_drags.ts';
import { HeaderBar, type HeaderBarProps } from './header/header_bar.tsx';
import { HistoryHeader } from './header/history_header.tsx';
import { StageDragBar } from './layout/stage_drag_bar.tsx';
import { useStageColumn } from './layout/use_stage_column.ts';
import { BlockErrorNotice } from './workspace/block_error_notice.tsx';
import { BlockWorkspaceContainer } from './workspace/block_workspace.tsx';
import { WorkspaceToolbar } from './workspace/workspace_toolbar.tsx';

/** Lets other parts of the editor find the element under that name. */
const named = (name: string) => (element: HTMLElement | null) => {
  if (element) register_dom_element(name, element);
};
const elements = {
  header: named('header'),
  content_stage: named('content_stage'),
  properties_panel: named('properties_panel'),
  content_entity: named('content_entity'),
  content_blockly: named('content_blockly'),
};

/** A press beside the stage ends the moving of an actor's rotation centre. */
function end_pivot_mode() {
  const stage = get_stage_facade();
  if (stage.is_in_pivot_mode()) stage.open_center_motion_lock(false);
}

/** The editor's window: stage and properties, actors, scripts, and the header above them. */
export function EditorMainContainer({ set_language, on_start }: HeaderBarProps & { on_start(): void }) {
  const full_screen = useAppSelector((state) => state.theatre_state.full_screen);
  const stage_type = useAppSelector((state) => state.theatre_state.stage_type);
  const has_toolbox_menu = useAppSelector((state) => state.toolbox_menu_state.is_show);
  const is_running = useAppSelector((state) => state.run_state.run_state === RunType.global);
  const show_mask = useAppSelector((state) => state.theatre_state.show_mask);
  const is_guided = useAppSelector((state) => Boolean(state.tutorial_state.guide_v2));
  const has_drop_places = useAppSelector((state) => state.shadow_state.is_show_shadow);
  const is_under_history = useAppSelector((state) => state.restore_history_list_state.show_restore_history_page);
  const file_drags = useFileDrags();
  useStageColumn(stage_type, full_screen);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the window starts once
  useEffect(() => on_start(), []);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: files can be chosen in the file menu as well
    <div
      className={class_names('editor', full_screen && 'with-full-screen', is_running && 'running')}
      style={{ zIndex: show_mask ? 0 : undefined }}
      inert={is_under_history}
      onDragStart={stop_event}
      onDragEnter={file_drags.on_enter}
      onDragLeave={file_drags.on_leave}
      onDrop={file_drags.on_drop}
    >
      <div ref={elements.header} onPointerDownCapture={end_pivot_mode}>
        {is_history_preview() ? <HistoryHeader /> : <HeaderBar set_language={set_language} />}
      </div>
      <div id="stage-container" className={class_names(full_screen && `fullscreen stage-type-${stage_type}`)}>
        <ScenesManageBar />
        <StagePanel />
      </div>
      <div id="tavlon_main_container" onPointerDownCapture={end_pivot_mode}>
        <div id="content_draggable_wrap">
          <div id="content_stage" ref={elements.content_stage}>
            <img id="full_screen_bg" alt="" />
            <div ref={elements.properties_panel}>
              <PropertiesPanel />
            </div>
            <StageDragBar />
          </div>
          <div id="content_entity" ref={elements.content_entity}>
            <SpritePanel />
          </div>
          <main id="content_blockly" ref={elements.content_blockly}>
            <BlockWorkspaceContainer />
            {!is_guided && <WorkspaceToolbar />}
            <BlockErrorNotice />
            <Overlays place="workspace" />
          </main>
          <Overlays place="side" />
        </div>
        {has_drop_places && <DropShadow handle_drop={file_drags.on_drop} />}
        {has_toolbox_menu && <ToolboxCategoryMenu hide_toolbox_menu={() => app_store.dispatch(hide_toolbox_menu())} />}
      </div>
    </div>
  );
}
