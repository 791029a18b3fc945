import { create_action, create_reducer } from '#app/store/actions.ts';
import type { WorkLayer } from '../document/work_layer.ts';
import type { PainterStyle } from '../painter_data.ts';

export type PainterFrameItem = {
  /** The style's id; a new one for a frame that is made here. */
  id: string;
  layer: WorkLayer;
  /** The image that the layer is filled with when it is first needed, and that stands for it until it is edited. */
  source?: PainterStyle;
  /** Empty for an empty frame. */
  thumb: string;
};

export const FRAME_SPEEDS = [
  { label: '0.5X', intvl: 500 },
  { label: '1X', intvl: 400 },
  { label: '2X', intvl: 300 },
  { label: '3X', intvl: 200 },
  { label: '4X', intvl: 100 },
];

type PainterFrameState = {
  list: PainterFrameItem[];
  currentIndex: number;
  isPlaying: boolean;
  /** Milliseconds per frame, when playing and in a GIF. */
  intvl: number;
  /** The frame before shows faintly under the current one. */
  hasPrevSnapshot: boolean;
};

export const setFrameList = create_action<{ frames: PainterFrameItem[]; currentIndex: number }>('SET_FRAME_LIST');
export const setCurrentFrameIndex = create_action<number>('SET_CuRRENT_FRAME_INDEX');
/** The frame becomes the current one. */
export const insertFrame = create_action<{ frame: PainterFrameItem; index: number }>('INSERT_FRAME');
/** After the current frame, which stays so. */
export const insertFramesBehind = create_action<PainterFrameItem[]>('INSERT_FRAMES_BEHIND');
export const deleteFrame = create_action<number>('DELETE_FRAME');
export const moveFrame = create_action<{ from: number; to: number }>('MOVE_FRAME');
export const setFrameThumb = create_action<{ id: string; thumb: string }>('SET_FRAME_THUMB');
export const setFrameIsPlaying = create_action<boolean>('SET_FRAME_IS_PLAYING');
export const setFrameIntvl = create_action<number>('SET_FRAME_INTVL');
export const setFrameHasPrevSnapshot = create_action<boolean>('SET_FRAME_HAS_PREV_SNAPSHOT');

const initial: PainterFrameState = { list: [], currentIndex: -1, isPlaying: false, intvl: 400, hasPrevSnapshot: false };

export const frame = create_reducer(initial, (on) => {
  on(setFrameList, (state, { frames, currentIndex }) => ({
    ...state,
    list: frames,
    currentIndex,
    hasPrevSnapshot: false,
  }));
  on(setCurrentFrameIndex, (state, currentIndex) => (state.list[currentIndex] ? { ...state, currentIndex } : state));
  on(insertFrame, (state, { frame: item, index }) => ({
    ...state,
    list: state.list.toSpliced(index, 0, item),
    currentIndex: index,
  }));
  on(insertFramesBehind, (state, frames) => ({
    ...state,
    list: state.list.toSpliced(state.currentIndex + 1, 0, ...frames),
  }));
  on(deleteFrame, (state, index) => {
    if (!state.list[index] || state.list.length === 1) return state;
    const currentIndex = Math.max(0, state.currentIndex - (index <= state.currentIndex ? 1 : 0));
    return { ...state, list: state.list.toSpliced(index, 1), currentIndex };
  });
  on(moveFrame, (state, { from, to }) => {
    const [moved, current] = [state.list[from], state.list[state.currentIndex]];
    if (!moved || !current) return state;
    const list = state.list.toSpliced(from, 1).toSpliced(to, 0, moved);
    return { ...state, list, currentIndex: list.indexOf(current) };
  });
  on(setFrameThumb, (state, { id, thumb }) => ({
    ...state,
    list: state.list.map((item) => (item.id === id ? { ...item, thumb } : item)),
  }));
  on(setFrameIsPlaying, (state, isPlaying) => ({ ...state, isPlaying }));
  on(setFrameIntvl, (state, intvl) => ({ ...state, intvl }));
  on(setFrameHasPrevSnapshot, (state, hasPrevSnapshot) => ({ ...state, hasPrevSnapshot }));
});
