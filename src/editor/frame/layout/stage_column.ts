import { app_store } from '#app/store/app_store.ts';
import { get_dom_element } from '#app/utils/dom_elements.ts';
import type { Size } from '#document/project_document.ts';
import { StageType } from '#document/stage_size.ts';
import { action_set_scale_ratio, action_set_thumbnail_panel_width } from '#document/theatre/theatre_actions.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { hide_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import {
  dragged_width,
  full_screen_view_size,
  stage_scale_ratio,
  stage_view_size,
  thumbnail_panel_size,
  widest_stage_area,
} from './stage_sizes.ts';

/** Why the column is measured again. */
export const ResizeKind = { USER: 0, AUTO: 1, STAGE_TYPE_CHANGE: 2 } as const;
export type ResizeKind = (typeof ResizeKind)[keyof typeof ResizeKind];

const DRAG_BAR = 10;

/** The wanted width of the stage area, and the widest it may be in the window. */
let content_stage_width = 0;
let stage_max_width = 0;
let is_stage_modified_by_user = false;

function width_for_new_type(type: StageType) {
  if (is_stage_modified_by_user) return content_stage_width;
  return type === StageType.Vertical ? stage_max_width : window.innerWidth / 3;
}

/** Fits the stage column and the stage view into the window. The widths are set without redrawing the editor. */
export function resize_stage_column(kind: ResizeKind = ResizeKind.AUTO) {
  const theatre_area = get_dom_element('stage_vertical_bg');
  const content_stage = get_dom_element('content_stage');
  const stage_container = document.getElementById('stage-container');
  if (!theatre_area || !content_stage || !stage_container) return;
  const { theatre_state, context_menu_state } = app_store.get_state();
  const { stage_type, full_screen, size } = theatre_state;
  if (context_menu_state.is_show) app_store.dispatch(hide_context_menu());

  if (full_screen) {
    stage_container.style.width = '';
    const view = full_screen_view_size({ width: window.innerWidth, height: window.innerHeight }, size);
    show_stage_in(view.width, view.height, stage_type);
    return;
  }
  const height = theatre_area.clientHeight;
  const old_max = stage_max_width;
  // In an upright window a stage of full height would leave the scripts no room.
  stage_max_width = widest_stage_area(Math.min(height, (window.innerWidth * 5) / 8), stage_type);
  if (kind === ResizeKind.STAGE_TYPE_CHANGE) content_stage_width = width_for_new_type(stage_type);
  else content_stage_width = old_max ? (content_stage_width * stage_max_width) / old_max : stage_max_width;
  content_stage_width = Math.min(content_stage_width, stage_max_width);

  const is_gliding = kind === ResizeKind.STAGE_TYPE_CHANGE;
  for (const element of [content_stage, stage_container]) element.classList.toggle('gliding', is_gliding);
  content_stage.style.width = `${content_stage_width}px`;
  stage_container.style.width = `${content_stage_width - DRAG_BAR}px`;
  const view = stage_view_size(content_stage_width, height, stage_type);
  if (kind === ResizeKind.USER) stretch_stage(view);
  else show_stage_in(view.width, view.height, stage_type);
  if (stage_max_width !== old_max) fit_thumbnail_panel(stage_max_width);
}

function show_stage_in(width: number, height: number, type: StageType) {
  get_stage_facade().view_resize(width, height);
  app_store.dispatch(action_set_scale_ratio(stage_scale_ratio(width, type)));
}

/** On the way to its next size the stage shows the image that it has. */
function stretch_stage({ width, height }: Size) {
  Object.assign(get_stage_facade().core.get_view().style, { width: `${width}px`, height: `${height}px` });
}

function fit_thumbnail_panel(area_width: number) {
  const { stage_type, thumbnail_panel_width } = app_store.get_state().theatre_state;
  const size = thumbnail_panel_size(area_width, stage_type);
  if (size.thumbnail_panel_width !== thumbnail_panel_width) {
    app_store.dispatch(action_set_thumbnail_panel_width(size));
  }
}

/** While the bar is dragged, the scripts move along as they are. */
const hold_scripts = (on: boolean) => get_dom_element('content_blockly')?.classList.toggle('held', on);

export const begin_dragging_stage_column = () => hold_scripts(true);

export function drag_stage_column(pointer_x: number) {
  content_stage_width = dragged_width(pointer_x, stage_max_width);
  is_stage_modified_by_user = true;
  resize_stage_column(ResizeKind.USER);
}

export const get_stage_column_width = () => Math.round(content_stage_width);

export function end_dragging_stage_column() {
  hold_scripts(false);
  resize_stage_column();
  fit_thumbnail_panel(content_stage_width);
}

export function widen_stage_column(by: number) {
  drag_stage_column(content_stage_width + by);
  end_dragging_stage_column();
}
