import './frame_drawer.css';
import { memo, useEffect, useRef } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { ask_to_remove_own } from '#ui_kit/dialogs/ask_before_removal.ts';
import { on_each_press } from '#ui_kit/double_click.ts';
import { useDragSort } from '#ui_kit/lists/use_drag_sort.tsx';
import {
  copyFrame,
  createFrame,
  removeFrame,
  setCurrentFrame,
  startPlayingFrames,
  stopPlayingFrames,
} from '../flows/frames.ts';
import { painter_text } from '../painter_text.ts';
import { FRAME_SPEEDS, moveFrame, setFrameHasPrevSnapshot, setFrameIntvl } from '../store/frame_slice.ts';
import { dispatch, usePainter } from '../store/painter_store.ts';
import { IconButton, IconFont } from './icon_font.tsx';

export function FrameDrawer({ onClose }: { onClose: () => void }) {
  const { list, currentIndex, isPlaying, hasPrevSnapshot } = usePainter((state) => state.frame);
  const rows = useRef<HTMLDivElement>(null);
  const guide = useDragSort(rows, {
    item: '.painter-frame',
    except: '.painter-button',
    on_sort: (from, to) => dispatch(moveFrame({ from, to })),
    on_end: () => report_click('画板-拖拽移动动画帧'),
  });
  useEffect(() => {
    const [list, row] = [rows.current, rows.current?.children[currentIndex]];
    if (!list || !row) return;
    const [view, place] = [list.getBoundingClientRect(), row.getBoundingClientRect()];
    // `scrollIntoView` would move what lies around the list, too.
    if (place.top < view.top || place.top >= view.bottom) list.scrollTop += place.top - view.top;
    else list.scrollTop += Math.max(place.bottom - view.bottom, 0);
  }, [currentIndex]);

  return (
    <aside className="painter-frames">
      <button
        type="button"
        className="painter-frames-header"
        aria-label={painter_text('painter/export/style_frame')}
        aria-expanded
        data-report-click="画板-造型帧-使用"
        onClick={onClose}
      >
        <IconFont type="icon-back" />
        <IconFont type="icon-sprite" />
      </button>
      <div ref={rows} className="painter-frame-list">
        {list.map(({ id, thumb }, index) => (
          <FrameItem
            key={id}
            index={index}
            thumb={thumb}
            isActive={index === currentIndex}
            noDelete={list.length === 1}
          />
        ))}
      </div>
      {guide}
      <IconButton
        className="painter-add-frame"
        iconType="icon-add"
        label="painter/add_frame"
        report="画板-新增造型"
        onClick={createFrame}
      />
      <div className="painter-frames-footer">
        {isPlaying ? (
          <PlayMenus />
        ) : (
          <>
            <IconButton
              iconType="icon-play"
              label="painter/play"
              report="画板-播放造型帧"
              disabled={list.length < 2}
              onClick={startPlayingFrames}
            />
            <IconButton
              iconType={hasPrevSnapshot ? 'icon-not-snapshot' : 'icon-snapshot'}
              label={hasPrevSnapshot ? 'hidePrevFrameSnapshot' : 'showPrevFrameSnapshot'}
              report="画板-造型帧辅助"
              aria-pressed={hasPrevSnapshot}
              disabled={currentIndex < 1}
              onClick={() => dispatch(setFrameHasPrevSnapshot(!hasPrevSnapshot))}
            />
          </>
        )}
      </div>
    </aside>
  );
}

const nameOf = (index: number) => `${painter_text('painter/export/style_frame')} ${index + 1}`;

type FrameItemProps = { index: number; thumb: string; isActive: boolean; noDelete: boolean };

const FrameItem = memo(({ index, thumb, isActive, noDelete }: FrameItemProps) => (
  <div className="painter-frame">
    <span>{index + 1}</span>
    <button
      type="button"
      className="painter-frame-tile"
      aria-label={nameOf(index)}
      aria-pressed={isActive}
      onClick={() => isActive || setCurrentFrame(index)}
    >
      {thumb && <img src={thumb} alt="" loading="lazy" decoding="async" draggable={false} />}
    </button>
    {!noDelete && (
      <IconButton
        iconType="icon-close"
        aria-label={painter_text('delete')}
        report="画板-删除造型"
        onClick={() => {
          const remove = () => removeFrame(index);
          // Undo steps through the drawing of one frame, and brings none back.
          if (thumb) ask_to_remove_own(nameOf(index))(remove);
          else remove();
        }}
      />
    )}
    <IconButton
      iconType="icon-copy"
      aria-label={painter_text('copy')}
      report="画板-复制造型"
      onClick={() => copyFrame(index)}
    />
  </div>
));

/** A press anywhere else pauses. */
function PlayMenus() {
  const speed = usePainter((state) => FRAME_SPEEDS.findIndex(({ intvl }) => intvl === state.frame.intvl));
  const changeSpeed = (step: number) => {
    const next = FRAME_SPEEDS.at((speed + step) % FRAME_SPEEDS.length);
    if (next) dispatch(setFrameIntvl(next.intvl));
  };
  return (
    <>
      <div className="painter-play-mask" onPointerUp={stopPlayingFrames} />
      <div className="painter-play-menus">
        <IconButton iconType="icon-pause" label="painter/pause" autoFocus onClick={stopPlayingFrames} />
        <IconButton iconType="icon-prev" label="painter/slower" {...on_each_press(() => changeSpeed(-1))} />
        <span>{FRAME_SPEEDS[speed]?.label}</span>
        <IconButton iconType="icon-next" label="painter/faster" {...on_each_press(() => changeSpeed(1))} />
      </div>
    </>
  );
}
