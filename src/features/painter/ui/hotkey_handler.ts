import { report_click } from '#app/reports/analytics.ts';
import { project } from '../document/paint_project.ts';
import { stepHistory } from '../flows/undo_redo.ts';
import { paper } from '../geometry/paper_scope.ts';
import { dispatch, getState } from '../store/painter_store.ts';
import { setPaperIsGrabbing } from '../store/paper_slice.ts';
import {
  copySelectedItems,
  deleteItems,
  getSelection,
  pasteCopiedItems,
  selectAllItems,
  selectItems,
} from '../tools/selection_commands.ts';
import { isPointerDown } from '../tools/toolset.ts';

type Shortcut = { run?: () => void; report?: string };

/** Drawing units. */
const NUDGE = 3;

const nudge = (x: number, y: number): Shortcut => ({
  report: '移动',
  run() {
    const selection = getSelection();
    selection?.moveBy(new paper.Point(x, y).multiply(NUDGE));
    if (selection) project.touchMainLayer();
  },
});

const whileSelecting = (run: () => void) => () => getState().paper.currentTool === 'select' && run();

const KEYS: Record<string, Shortcut> = {
  Escape: { run: () => selectItems([]) },
  Delete: { run: deleteItems, report: '删除' },
  Backspace: { run: deleteItems, report: '删除' },
  ' ': { run: () => dispatch(setPaperIsGrabbing(true)), report: '抓手' },
  ArrowLeft: nudge(-1, 0),
  ArrowRight: nudge(1, 0),
  ArrowUp: nudge(0, -1),
  ArrowDown: nudge(0, 1),
  Shift: { report: 'shift' },
};

const redo: Shortcut = { run: () => stepHistory('redo') };

/** With Ctrl or Cmd. */
const COMMAND_KEYS: Record<string, Shortcut> = {
  z: { run: () => stepHistory('undo'), report: '撤销' },
  y: redo,
  'shift+z': redo,
  c: { run: whileSelecting(copySelectedItems), report: '复制' },
  v: { run: whileSelecting(() => pasteCopiedItems()) },
  a: { run: whileSelecting(selectAllItems), report: '全选' },
};

function isForPainter({ target, key }: KeyboardEvent) {
  const { frame, notices, palette } = getState();
  if (frame.isPlaying || notices.loadingState || palette.colorPick || isPointerDown()) return false;
  if (!(target instanceof Element) || target.matches('textarea, input:not([type=range])')) return false;
  if (target.matches('input') && key.startsWith('Arrow')) return false;
  // A dialog over the painter has the keyboard.
  return target === document.body || target.closest('.painter') !== null;
}

export function listenToHotkeys(signal: AbortSignal) {
  const onKeyDown = (event: KeyboardEvent) => {
    const isCommand = event.ctrlKey || event.metaKey;
    const command = `${event.shiftKey ? 'shift+' : ''}${event.key.toLowerCase()}`;
    const shortcut = isCommand ? COMMAND_KEYS[command] : KEYS[event.key];
    if (!shortcut || !isForPainter(event)) return;
    event.preventDefault();
    if (shortcut.report && !event.repeat) report_click(`画板-快捷键-${shortcut.report}`);
    shortcut.run?.();
  };
  const release = () => getState().paper.isGrabbing && dispatch(setPaperIsGrabbing(false));
  document.addEventListener('keydown', onKeyDown, { signal });
  document.addEventListener('keyup', release, { signal });
  window.addEventListener('blur', release, { signal });
}
