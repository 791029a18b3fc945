/** From the record that the painter is opened with to the one it gives back. */
import { by_id } from '#app/utils/by_id.ts';
import { read_as_data_url } from '#app/utils/read_files.ts';
import { shown_url } from '#assets/resources/stand_ins.ts';
import { releaseBitmapsExcept } from '../document/bitmaps.ts';
import { textsIn } from '../document/item_kinds.ts';
import { project } from '../document/paint_project.ts';
import { WorkLayer } from '../document/work_layer.ts';
import { loadFontsOf } from '../fonts/load_font.ts';
import { paper } from '../geometry/paper_scope.ts';
import type { PainterData, PainterStyle } from '../painter_data.ts';
import { PainterEntrance, PainterProjectType } from '../painter_state.ts';
import { painter_text } from '../painter_text.ts';
import { type PainterFrameItem, setFrameList } from '../store/frame_slice.ts';
import { clearToasts, hideLoading, showLoading } from '../store/notice_slice.ts';
import { dispatch, getState } from '../store/painter_store.ts';
import { setInitialTavlonHistoryColorList } from '../store/palette_slice.ts';
import { setTavlonBackgroundVisible } from '../store/paper_slice.ts';
import { type Backdrop, exportFrameSvg } from '../svg/export_svg.ts';
import {
  isAtWork,
  isPointerDown,
  movePointer,
  settleTools,
  switchTool,
  tools,
  undoUnfinished,
} from '../tools/toolset.ts';
import { changeFrames, createBlankFrame, getCurrentFrame, initializeFrame, stopPlayingFrames } from './frames.ts';
import { fitView, showDrawing } from './view.ts';

/** The project's recent colours. Until it has others, the painter's own list goes on, also after a discarded drawing. */
let givenColors: string[] | undefined;

export async function openPainterData(data: PainterData, entrance: PainterEntrance) {
  project.setStage(data.type === PainterProjectType.scene ? 'SCENE' : 'SPRITE', data.stage);
  fitView();
  if (data.color !== givenColors) dispatch(setInitialTavlonHistoryColorList(data.color));
  givenColors = data.color;
  const place = data.current_entity_id ? project.fromStage(data.rotate_center) : undefined;
  tools.sight.setSightPoint(place);
  project.costumeCenter = (project.type === 'SPRITE' && place) || project.recommendedViewZone.center;

  const frames = data.style_order.flatMap((id): PainterFrameItem | [] => {
    const source = data.painter_styles[id];
    return source ? { id, source, layer: new WorkLayer(), thumb: shown_url(source.url) } : [];
  });
  let currentIndex = Math.max(
    frames.findIndex(({ id }) => id === data.current_style_id),
    0,
  );
  if (!frames.length) frames.push(createBlankFrame());
  else if (entrance === PainterEntrance.add_style) frames.splice(++currentIndex, 0, createBlankFrame());

  const toast = painter_text('painter/loading/error/not_loaded_yet');
  dispatch(showLoading({ content: painter_text('painter/loading/material'), toast, delay: 1000, isClosable: true }));
  changeFrames(setFrameList({ frames, currentIndex }));
  const { mainLayer } = project;
  await mainLayer.whenReady();
  dispatch(hideLoading());
  if (project.mainLayer === mainLayer && !isPointerDown()) showDrawing();
}

/** Whether closing the painter without its result would lose anything. */
export function hasUnsavedWork({ style_order, painter_styles }: PainterData) {
  const { list } = getState().frame;
  const given = style_order.filter((id) => painter_styles[id]);
  const kept = list.flatMap(({ id, source }) => (source ? id : []));
  const isDrawn = ({ layer, source }: PainterFrameItem) => layer.canUndo() || !(source || layer.isEmptyLayer());
  return isAtWork() || tools.sight.hasChanged || list.some(isDrawn) || kept.join() !== given.join();
}

/** Lets go of the frames. Tools, colours and copied items stay for the next time. */
export function closePainterData() {
  stopPlayingFrames();
  undoUnfinished();
  switchTool('select');
  movePointer(undefined);
  getState().palette.colorPick?.finish('');
  changeFrames(setFrameList({ frames: [], currentIndex: -1 }));
  project.setMainLayer(new WorkLayer());
  releaseBitmapsExcept(getState().paper.copiedItems);
  dispatch(setTavlonBackgroundVisible(false));
  dispatch(clearToasts());
}

/** The stage, and as much more of a covering image as keeps whole pixels on both sides. */
function backdropOf({ coverSize, backgroundColor }: WorkLayer): Backdrop | undefined {
  if (project.type !== 'SCENE') return undefined;
  const { recommendedViewZone: stage, stageRatio } = project;
  const extra = (coverSize ?? stage.size).subtract(stage.size).divide(2 * stageRatio);
  const wholePixels = paper.Size.max(extra.add(0.001).floor(), new paper.Size(0, 0));
  return { area: stage.expand(wholePixels.multiply(2 * stageRatio)), color: backgroundColor };
}

export async function frameToSvg(frame: PainterFrameItem) {
  await initializeFrame(frame);
  await loadFontsOf(textsIn(frame.layer.items));
  return exportFrameSvg(frame.layer.items, project.stageRatio, backdropOf(frame.layer));
}

/** A frame that has not been edited comes back as it went in, byte for byte. */
async function frameToStyle(frame: PainterFrameItem): Promise<PainterStyle> {
  if (frame.source && !frame.layer.hasEdited) return frame.source;
  const { file, center } = await frameToSvg(frame);
  const adaptive = project.type === 'SCENE';
  return { id: frame.id, url: await read_as_data_url(file), position: project.toStage(center), adaptive };
}

export async function buildResult(data: PainterData): Promise<PainterData> {
  settleTools();
  const { frame, palette } = getState();
  const styles = await Promise.all(frame.list.map(frameToStyle));
  const user_change_r_c = !data.current_entity_id || tools.sight.hasChanged;
  return {
    ...data,
    painter_styles: by_id(styles),
    style_order: styles.map(({ id }) => id),
    current_style_id: getCurrentFrame()?.id ?? '',
    rotate_center: user_change_r_c ? project.toStage(tools.sight.center) : data.rotate_center,
    user_change_r_c,
    color: palette.historyColorList,
  };
}
