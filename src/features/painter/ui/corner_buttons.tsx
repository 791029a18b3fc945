import { on_each_press } from '#ui_kit/double_click.ts';
import { stepHistory } from '../flows/undo_redo.ts';
import { resetView, setViewZoom, toggleBackgroundPreview } from '../flows/view.ts';
import { painter_text } from '../painter_text.ts';
import { dispatch, usePainter } from '../store/painter_store.ts';
import { MAX_ZOOM, MIN_ZOOM, nextZoom, setPaperIsGrabbing } from '../store/paper_slice.ts';
import { IconButton } from './icon_font.tsx';

export function UndoRedoButtons() {
  const canUndo = usePainter(({ paper }) => paper.mainLayerState.canUndo && !paper.isGrabbing);
  const canRedo = usePainter(({ paper }) => paper.mainLayerState.canRedo && !paper.isGrabbing);
  return (
    <div className="painter-corner">
      <IconButton iconType="icon-undo" label="undo" disabled={!canUndo} {...on_each_press(() => stepHistory('undo'))} />
      <IconButton iconType="icon-redo" label="redo" disabled={!canRedo} {...on_each_press(() => stepHistory('redo'))} />
    </div>
  );
}

export function PreviewButton({ screenshot }: { screenshot: () => Promise<string> }) {
  const isVisible = usePainter((state) => state.paper.backgroundVisible);
  return (
    <>
      <IconButton
        iconType="icon-background"
        label="background"
        report="画板-舞台预览"
        aria-pressed={isVisible}
        onClick={() => toggleBackgroundPreview(screenshot)}
      />
      <hr />
    </>
  );
}

export function ZoomGrabButtons() {
  const zoom = usePainter((state) => state.paper.viewZoom);
  const isGrabbing = usePainter((state) => state.paper.isGrabbing);
  return (
    <>
      <IconButton
        iconType="icon-zoom-out"
        label="zoomOut"
        report="画板-画布缩小"
        disabled={zoom <= MIN_ZOOM}
        {...on_each_press(() => setViewZoom(nextZoom(zoom, -1)))}
      />
      <button
        type="button"
        className="painter-button painter-zoom"
        data-aria-label={painter_text('resetZoom')}
        onClick={resetView}
      >
        {zoom}%
      </button>
      <IconButton
        iconType="icon-zoom-in"
        label="zoomIn"
        report="画板-画布放大"
        disabled={zoom >= MAX_ZOOM}
        {...on_each_press(() => setViewZoom(nextZoom(zoom, 1)))}
      />
      <IconButton
        iconType="icon-grab"
        label="drag"
        report="画板-抓手"
        aria-pressed={isGrabbing}
        onClick={() => dispatch(setPaperIsGrabbing(!isGrabbing))}
      />
    </>
  );
}
