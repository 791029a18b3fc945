/** Where a step's highlight and its bubble lie. */
import type { CSSProperties } from 'react';
import type { HighlightArea } from './guide_projects.ts';

export type Rect = { top: number; left: number; width: number; height: number };
type GuideLayout = { rect?: Rect; bubble: CSSProperties };

/** The list of actors, the style panel and a strip of the blocks. */
const STYLE_PANEL_REACH = 377;
/** Holds the start button, which is not to be pressed yet. */
const STAGE_FOOTER = 48;

export const INTRO_LAYOUT: GuideLayout = { bubble: { right: 'calc(50% - 300px)', bottom: 'calc(50% - 200px)' } };

/** In a narrow window the bubble lies over the highlight's edge, and is whole. */
const right_of = (left: number): CSSProperties => ({
  left: `min(${left}px, 100% - var(--guide-speech-width))`,
  top: '50%',
  translate: '0 -50%',
  transformOrigin: 'left',
});

const areas: Record<HighlightArea, { selector: string; layout(element: Rect): GuideLayout }> = {
  STAGE: {
    selector: '#stage-container',
    layout: (stage) => ({ rect: { ...stage, width: stage.width + 5 }, bubble: right_of(stage.width) }),
  },
  'STAGE-STYLE-PANEL': {
    selector: '#stage-container',
    layout(stage) {
      const width = stage.width + STYLE_PANEL_REACH;
      return { rect: { ...stage, width, height: stage.height - STAGE_FOOTER }, bubble: right_of(width) };
    },
  },
  WORKSPACE: {
    selector: '.blocklySvg',
    layout: (workspace) => ({
      rect: { ...workspace, width: workspace.width - 66 },
      bubble: { right: 0, bottom: 0, transformOrigin: '200px 300px' },
    }),
  },
};

/** Tells the area's layout now, and whenever its element changes size with the window. Returns what ends that. */
export function follow_area(area: HighlightArea, on_layout: (layout: GuideLayout) => void) {
  const { selector, layout } = areas[area];
  const element = document.querySelector(selector);
  if (!element) return undefined;
  const observer = new ResizeObserver(() => {
    const { top, left, width, height } = element.getBoundingClientRect();
    on_layout(layout({ top, left, width, height }));
  });
  observer.observe(element);
  return () => observer.disconnect();
}
