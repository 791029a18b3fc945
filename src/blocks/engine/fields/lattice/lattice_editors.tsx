/*
 * Two pop-ups that edit the image of a light board through a `WidgetRequest`: one turns through
 * pages of ready images, the other switches lights. Both stand beside the field and end through
 * the shared hooks, and both read their JSON text with `read_image`, so a broken text shows dark
 * lights instead of failing. The picker hands on a ready image's text as it is and takes its mark
 * from the request. The setter keeps the text in its own state, rewrites it with `set_lights` and
 * reports each change at once.
 */
import './lattice_editors.css';
import { useState } from 'react';
import type { WidgetRequest } from '#blocks/definitions/building/widget_request.ts';
import { list_choices } from '#plyk';
import { class_names } from '#ui_kit/class_names.ts';
import { on_each_press } from '#ui_kit/double_click.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useClosing, usePlaceBeside } from '../popup.ts';
import { read_image, set_lights } from './lattice_image.ts';

const ON_A_PAGE = 20;

/** The ready images, page by page. */
export function LatticePicker({ request }: { request: WidgetRequest }) {
  const element = usePlaceBeside(request, 'middle');
  useClosing(element);
  const images = list_choices(request.option);
  // Compared by index and not by text, so other lights under the same index still count as that
  // image. A text without an index matches no numbered image and gives -1.
  const chosen = images.findIndex(({ value }) => read_image(value).index === read_image(request.value).index);
  // Opens on the page of the chosen image: place 45 is on page 2. For -1 the floor is -1 too,
  // which `Math.max` lifts to the first page.
  const [page, turn_to] = useState(Math.max(0, Math.floor(chosen / ON_A_PAGE)));
  // `to` is off where its page would begin past the last image: of 40 images page 1 is the last,
  // since page 2 would begin at 40.
  const turner = (to: number, rotate: number, name: string) => (
    <button
      type="button"
      className="lattice-turner"
      aria-label={name}
      disabled={to < 0 || to * ON_A_PAGE >= images.length}
      {...on_each_press(() => turn_to(to))}
    >
      <Icon id="#iconicon_down1" size={16} rotate={rotate} />
    </button>
  );
  return (
    <div ref={element} className="lattice-editor" role="dialog" tabIndex={-1}>
      {turner(page - 1, 90, '←')}
      <div className="lattice-images">
        {images.slice(page * ON_A_PAGE, (page + 1) * ON_A_PAGE).map(({ text, value }, index) => (
          <button
            key={value}
            type="button"
            className="lattice-image"
            title={text}
            aria-pressed={page * ON_A_PAGE + index === chosen}
            onClick={() => request.set_value(value)}
          >
            <Lights text={value} />
          </button>
        ))}
      </div>
      {turner(page + 1, -90, '→')}
    </div>
  );
}

function Lights({ text }: { text: string }) {
  const lights = read_image(text).value.map((lit, index) => ({ lit, place: index }));
  return (
    <span className="lattice-lights">
      {lights.map(({ lit, place }) => (
        <i key={place} className={class_names('lattice-light', lit === 1 && 'lit')} />
      ))}
    </span>
  );
}

/** One's own image: a press switches a light, the two buttons below all of them. */
export function LatticeSetter({ request }: { request: WidgetRequest }) {
  const element = usePlaceBeside(request, 'middle');
  useClosing(element);
  const [text, show] = useState(request.value);
  const change = (light_at: (lit: number, index: number) => number) => {
    // Built from the text in state, so `show` has to follow, or the next press would start from
    // the old lights.
    const changed = set_lights(text, light_at);
    show(changed);
    request.set_value(changed, true);
  };
  const lights = read_image(text).value.map((lit, index) => ({ lit, place: index }));
  return (
    <div ref={element} className="lattice-editor setter" role="dialog" tabIndex={-1}>
      <div className="lattice-lights">
        {lights.map(({ lit, place }) => (
          <button
            key={place}
            type="button"
            className={class_names('lattice-light', lit === 1 && 'lit')}
            aria-label={String(place + 1)}
            aria-pressed={lit === 1}
            onClick={() => change((is_lit, index) => (index === place ? 1 - is_lit : is_lit))}
          />
        ))}
      </div>
      <div className="lattice-switches">
        <button type="button" className="lattice-switch" aria-label="○" onClick={() => change(() => 0)} />
        <button type="button" className="lattice-switch lit" aria-label="●" onClick={() => change(() => 1)} />
      </div>
    </div>
  );
}
