import { create_action, create_reducer } from '#app/store/actions.ts';
import { clamp } from '#app/utils/numbers.ts';
import type { Selection } from '../document/selection.ts';

export type ToolName = 'select' | 'draw' | 'erase' | 'type' | 'sight' | 'matting' | 'clipBitmap' | 'vectorCut';

export type BrushShape = 'circle' | 'rect';
type Tip = { shape: BrushShape; width: number };
export const MIN_TIP_WIDTH = { circle: 1, rect: 7 };

export const MIN_ZOOM = 20;
export const MAX_ZOOM = 800;

export type ExportImageType = 'PNG' | 'SVG' | 'GIF';

type PainterPaperState = {
  currentTool: ToolName;
  /** The hand moves the view; the current tool waits as it is. */
  isGrabbing: boolean;
  tips: { draw: Tip; erase: Tip };
  mattingThreshold: number;
  /** A new object after every change of the drawing. */
  mainLayerState: { canUndo: boolean; canRedo: boolean };
  selectedItems?: Selection;
  /** A scene's background colour can be chosen. */
  isBackgroundSelected: boolean;
  selectedPointText?: paper.PointText;
  copiedItems: paper.Item[];
  /** Per cent of the zoom at which the stage fits. */
  viewZoom: number;
  /** The stage shows behind the drawing. */
  backgroundVisible: boolean;
  exportType: ExportImageType;
};

type Value<Key extends keyof PainterPaperState> = PainterPaperState[Key];

export const setPaperCurrentTool = create_action<ToolName>('SET_PAPER_CURRENT_TOOL');
export const setPaperIsGrabbing = create_action<boolean>('SET_PAPER_IS_GRABBING');
export const setPaperTip = create_action<{ tool: keyof Value<'tips'> } & Partial<Tip>>('SET_PAPER_TIP');
export const setPaperMattingThreshold = create_action<number>('SET_PAPER_MATTING_THRESHOLD');
export const setPaperMainLayerState = create_action<Value<'mainLayerState'>>('SET_PAPER_MAIN_LAYER_STATE');
export const setPaperSelectedItems = create_action<Value<'selectedItems'>>('SET_PAPER_SELECTED_ITEMS');
export const selectPaperBackground = create_action('SELECT_PAPER_BACKGROUND');
export const setPaperSelectedPointText = create_action<Value<'selectedPointText'>>('SET_PAPER_SELECTED_POINT_TEXT');
export const setPaperCopiedItems = create_action<paper.Item[]>('SET_PAPPER_COPIED_ITEMS');
export const setPaperViewZoom = create_action<number>('SET_PAPER_VIEW_ZOOM');
export const setTavlonBackgroundVisible = create_action<boolean>('SET_TAVLON_BACKGROUND_VISIBLE');
export const setPaperExportType = create_action<ExportImageType>('SET_PAPER_EXPORT_TYPE');

const initial: PainterPaperState = {
  currentTool: 'select',
  isGrabbing: false,
  tips: { draw: { shape: 'circle', width: 16 }, erase: { shape: 'circle', width: 40 } },
  mattingThreshold: 30,
  mainLayerState: { canUndo: false, canRedo: false },
  isBackgroundSelected: false,
  copiedItems: [],
  viewZoom: 100,
  backgroundVisible: false,
  exportType: 'PNG',
};

export const paperSlice = create_reducer(initial, (on) => {
  on(setPaperCurrentTool, (state, currentTool) => ({ ...state, currentTool, isGrabbing: false }));
  on(setPaperIsGrabbing, (state, isGrabbing) => ({ ...state, isGrabbing }));
  on(setPaperTip, (state, { tool, ...change }) => {
    const { shape, width } = { ...state.tips[tool], ...change };
    return { ...state, tips: { ...state.tips, [tool]: { shape, width: Math.max(width, MIN_TIP_WIDTH[shape]) } } };
  });
  on(setPaperMattingThreshold, (state, mattingThreshold) => ({ ...state, mattingThreshold }));
  on(setPaperMainLayerState, (state, mainLayerState) => ({ ...state, mainLayerState }));
  on(setPaperSelectedItems, (state, selectedItems) => ({ ...state, selectedItems, isBackgroundSelected: false }));
  on(selectPaperBackground, (state) => ({ ...state, selectedItems: undefined, isBackgroundSelected: true }));
  on(setPaperSelectedPointText, (state, selectedPointText) => ({ ...state, selectedPointText }));
  on(setPaperCopiedItems, (state, copiedItems) => ({ ...state, copiedItems }));
  on(setPaperViewZoom, (state, zoom) => ({ ...state, viewZoom: clamp(Math.round(zoom), MIN_ZOOM, MAX_ZOOM) }));
  on(setTavlonBackgroundVisible, (state, backgroundVisible) => ({ ...state, backgroundVisible }));
  on(setPaperExportType, (state, exportType) => ({ ...state, exportType }));
});

/** The next rung of the ladder 20, 40 … 100, 150, 200 … 800. */
export function nextZoom(zoom: number, direction: 1 | -1) {
  const step = zoom + direction > 100 ? 50 : 20;
  return direction > 0 ? (Math.floor(zoom / step) + 1) * step : (Math.ceil(zoom / step) - 1) * step;
}
