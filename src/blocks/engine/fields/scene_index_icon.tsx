import { useAppSelector } from '#app/store/app_store.ts';
import { SVG_NAMESPACE } from '#app/utils/svg.ts';

const HEIGHT = 24;
/** What the badge needs beside its text. */
const FRAME = 16;
const DIGIT = 8;
const TEXT_STYLE = {
  fill: '#375bbb',
  font: '600 12px "Noto Sans CJK SC", "Noto Sans SC", sans-serif',
  textAnchor: 'middle',
  dominantBaseline: 'middle',
} as const;

/** A small stage with its curtains. No style sheet colours it, since images of scripts are drawn without the page's. */
function parts_of_badge(width: number) {
  const end = { y: 6, width: 2, height: 12, rx: 1, fill: '#9db5f1' };
  return {
    rects: [
      { x: 3, ...end },
      { x: 6, y: 4, width: width - 12, height: 16, rx: 2, fill: '#e0eafe' },
      { x: width - 5, ...end },
    ],
    text: { x: width / 2, y: 13 },
  };
}

function svg_element(tag: string, attributes: Record<string, string | number>, text = ''): SVGElement {
  const element = document.createElementNS(SVG_NAMESPACE, tag);
  for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, String(value));
  element.textContent = text;
  return element;
}

const badge_width = (number: number) => FRAME + DIGIT * String(number).length;

/** The number of a scene as a badge for the menus of blocks. */
export function build_scene_index_icon(number: number) {
  const width = badge_width(number);
  const { rects, text } = parts_of_badge(width);
  const svg = svg_element('g', { 'data-icon-id': '__CUSTOM__broadcast_scene_index' });
  const label = svg_element('text', text, String(number));
  Object.assign(label.style, TEXT_STYLE);
  svg.append(...rects.map((shape) => svg_element('rect', shape)), label);
  return { svg, width, height: HEIGHT };
}

/** The same badge for the current scene, beside the editor's own lists. */
export function SceneIndexIcon() {
  const { scenes_order, current_scene } = useAppSelector((state) => state.theatre_state);
  const number = scenes_order.indexOf(current_scene) + 1;
  const width = badge_width(number);
  const { rects, text } = parts_of_badge(width);
  return (
    <svg width={width} height={HEIGHT} role="img" aria-label={String(number)}>
      {rects.map((shape) => (
        <rect key={shape.x} {...shape} />
      ))}
      <text {...text} style={TEXT_STYLE}>
        {number}
      </text>
    </svg>
  );
}
