import './layout/editor_layout.css';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { embed_api } from '#app/embed/embed_api.ts';
import { init_analytics } from '#app/reports/analytics.ts';
import { remove_boot_loader } from '#app/start/boot_loader.ts';
import { route_startup_project } from '#app/start/startup_routing.ts';
import { app_store, type RootState } from '#app/store/app_store.ts';
import { get_iframe_platform, is_in_iframe } from '#app/url/url_params.ts';
import { register_dom_element } from '#app/utils/dom_elements.ts';
import { PropertiesPanel } from '#editor/panels/properties/properties_panel.tsx';
import { ScenesManageBar } from '#editor/panels/scenes/scenes_manage_bar.tsx';
import { SpritePanel } from '#editor/panels/sprites/sprite_panel.tsx';
import { StagePanel } from '#editor/panels/stage/stage_panel.tsx';
import { HeaderBar, type HeaderBarProps } from './header/header_bar.tsx';
import { ResizeKind, resize_stage_column } from './layout/stage_column.ts';
import { StageDragBar } from './layout/stage_drag_bar.tsx';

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

/** The editor's window: stage and properties, actors, scripts, and the header above them. */
export function EditorMainContainer({ set_language }: HeaderBarProps) {
  const { stage_type } = useSelector((state: RootState) => state.theatre_state);
  useEffect(() => {
    resize_stage_column();
    const fit = () => resize_stage_column(ResizeKind.AUTO);
    window.addEventListener('resize', fit);
    return () => window.removeEventListener('resize', fit);
  }, []);
  useEffect(() => {
    if (stage_type) resize_stage_column(ResizeKind.STAGE_TYPE_CHANGE);
  }, [stage_type]);
  useEffect(() => {
    init_analytics();
    if (is_in_iframe() && get_iframe_platform()) void embed_api.is_ready(set_language);
    else route_startup_project();
    // It stays while a project is on its way.
    if (!app_store.get_state().loader_state.is_show) remove_boot_loader();
  }, [set_language]);
  return (
    <div className="editor">
      <div id="stage-container">
        <ScenesManageBar />
        <StagePanel />
      </div>
      <div id="tavlon_main_container">
        <div ref={elements.header}>
          <HeaderBar set_language={set_language} />
        </div>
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
          <main id="content_blockly" ref={elements.content_blockly} />
        </div>
      </div>
    </div>
  );
}
