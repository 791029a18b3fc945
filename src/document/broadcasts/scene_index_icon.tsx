import './scene_index_icon.css';
import { useAppSelector } from '#app/store/app_store.ts';

const HEIGHT = 24;
/** What the badge needs beside its text. */
const FRAME = 16;
const DIGIT = 8;
const SVG = 'http://www.w3.org/2000/svg';

/** The parts of the badge for a text of this width, by their classes. */
function parts_of_badge(width: number) {
  const end = { y: 6, width: 2, height: 12, rx: 1 };
  return {
    rects: [
      { class_name: 'blocklySceneSub', x: 3, ...end },
      { class_name: 'blocklySceneMain', x: 6, y: 4, width: width - 12, height: 16, rx: 2 },
      { class_name: 'blocklySceneSub', x: width - 5, ...end },
    ],
    text: { x: width / 2, y: 13, 'dominant-baseline': 'middle' },
  };
}

function svg_element(tag: string, attributes: Record<string, string | number>, text = ''): SVGElement {
  const element = document.createElementNS(SVG, tag);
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
  svg.append(
    ...rects.map(({ class_name, ...shape }) => svg_element('rect', { class: class_name, ...shape })),
    svg_element('text', { class: 'blocklySceneText', ...text }, String(number)),
  );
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
      {rects.map(({ class_name, ...shape }) => (
        <rect key={shape.x} className={class_name} {...shape} />
      ))}
      <text className="blocklySceneText" x={text.x} y={text.y} dominantBaseline="middle">
        {number}
      </text>
    </svg>
  );
}
