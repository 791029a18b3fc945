import './colour_palette_popup.css';
import { useState } from 'react';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { action_set_theatre_magnifier, action_set_theatre_mask } from '#document/theatre/theatre_actions.ts';
import { TypedInput } from '#ui_kit/inputs/typed_input.tsx';
import { hex_to_rgb, read_channel_text, read_hex_text, to_hex_pair } from '#ui_kit/palette/color_text.ts';
import { palette_colors } from '#ui_kit/palette/palette_colors.ts';
import type { PaletteState } from '#ui_kit/palette/palette_state.ts';
import { get_palette_place } from './colour_palette.ts';
import { useClosing, usePlaceBeside } from './popup.ts';

/** Colours for a field of a block: from the table, as numbers, or taken from the stage. */
export function ColourPalettePopup() {
  const palette = useAppSelector((state) => state.palette_state);
  return palette.show && <ColourPalette key={`${palette.left} ${palette.top}`} palette={palette} />;
}

const channels = ['r', 'g', 'b'] as const;
const write = (color: ReturnType<typeof hex_to_rgb>) =>
  `#${channels.map((name) => to_hex_pair(color[name] ?? 0)).join('')}`;

/** Never enlarged; at the window's right edge it moves only as far as it has to. */
const AS_LARGE_AS_DRAWN = { scale: 1, field_width: Number.POSITIVE_INFINITY };

function ColourPalette({ palette }: { palette: PaletteState }) {
  const { default_color, select_color, dispose_callback } = palette;
  const [place] = useState(() => ({ position: get_palette_place(palette), block_info: AS_LARGE_AS_DRAWN }));
  const element = usePlaceBeside(place);
  const [chosen, choose] = useState(() => (default_color || '#FFFFFF').toUpperCase());
  /** What is typed as long as it is no colour yet. */
  const [unfinished, type_unfinished] = useState<string>();
  const dispatch = useDispatch();
  useClosing(element);

  const take = (color: string) => {
    choose(color);
    type_unfinished(undefined);
    select_color(color);
  };
  const type_hex = (typed: string) => {
    const digits = read_hex_text(typed);
    if (digits === undefined) return;
    if (digits.length === 6) take(`#${digits.toUpperCase()}`);
    else type_unfinished(digits.toUpperCase());
  };
  const rgb = hex_to_rgb(chosen);
  const type_channel = (name: (typeof channels)[number], typed: string) => {
    const value = read_channel_text(typed);
    if (value !== undefined) take(write({ ...rgb, [name]: value }));
  };
  const pick_from_stage = () => {
    dispose_callback();
    dispatch(action_set_theatre_mask({ show_mask: true }));
    dispatch(
      action_set_theatre_magnifier({ show_magnifier: true, set_pallete_color: (color) => select_color(color ?? null) }),
    );
  };
  return (
    <div ref={element} className="colour-palette" role="dialog" tabIndex={-1}>
      <div className="colours">
        {palette_colors.map((column) => (
          <div key={column[0]}>
            {column.map((color) => (
              <button
                key={color}
                type="button"
                tabIndex={-1}
                aria-label={color}
                aria-pressed={color === chosen}
                style={{ background: color }}
                onClick={() => take(color)}
              />
            ))}
          </div>
        ))}
      </div>
      <div className="values">
        <label className="hex">
          <span>
            #<TypedInput value={unfinished ?? chosen.slice(1)} onChange={(event) => type_hex(event.target.value)} />
          </span>
          Hex
        </label>
        {channels.map((name) => (
          <label key={name}>
            <TypedInput
              value={rgb[name]}
              inputMode="numeric"
              onChange={(event) => type_channel(name, event.target.value)}
            />
            {name.toUpperCase()}
          </label>
        ))}
        <button type="button" className="pick" aria-label={chosen} onClick={pick_from_stage}>
          <Eyedropper colour={chosen} />
        </button>
      </div>
    </div>
  );
}

const Eyedropper = ({ colour }: { colour: string }) => (
  <svg width="20" height="20" viewBox="0 0 24 24" fill="none" stroke="currentColor" strokeWidth="2" aria-hidden="true">
    <path className="picker_color" d="M8 12l8 0l-7.7 7.7h-4v-4z" fill={colour} stroke="none" />
    <path d="M11 7l6 6M4 16l11.7-11.7a1 1 0 0 1 1.4 0l2.6 2.6a1 1 0 0 1 0 1.4l-11.7 11.7h-4z" />
  </svg>
);
