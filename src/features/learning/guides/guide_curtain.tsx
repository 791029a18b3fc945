/*
 * Draws four panes around a rectangle and an animated border in the hole between them, whose end
 * it reports to the caller.
 */
import './guide_curtain.css';
import type { Rect } from './guide_layout.ts';

type GuideCurtainProps = { rect?: Rect; on_border_animation_end(): void };

/** Dims the window and takes its presses, but for a hole. */
export function GuideCurtain({ rect, on_border_animation_end }: GuideCurtainProps) {
  // No border is drawn here, so `on_border_animation_end` is not called.
  if (!rect) return <div id="curtain-wrap" className="closed" />;
  const { top, left, width, height } = rect;
  // A hole at top 100, left 200, 300 wide and 50 high has side panes ending at 200 and starting at
  // 500, and a lower pane from 150 down.
  return (
    <div id="curtain-wrap">
      <div className="curtain-pane" style={{ top: 0, left: 0, right: 0, height: top }} />
      <div className="curtain-pane" style={{ top, left: 0, width: left, height }} />
      <div className="curtain-pane" style={{ top, left: left + width, right: 0, height }} />
      <div className="curtain-pane" style={{ top: top + height, left: 0, right: 0, bottom: 0 }} />
      <div className="curtain-hole" style={rect}>
        {/* A new element plays the animation again. */}
        <div
          key={[top, left, width, height].join()}
          className="curtain-border"
          onAnimationEnd={on_border_animation_end}
        />
      </div>
    </div>
  );
}
