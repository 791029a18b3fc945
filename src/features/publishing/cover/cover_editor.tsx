import './cover_editor.css';
import { clamp } from '#app/utils/numbers.ts';
import { on_each_press } from '#ui_kit/double_click.ts';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { CoverList, type CoverListProps } from './cover_list.tsx';
import { CropView } from './crop_view.tsx';
import { type Framing, MAX_SCALE } from './framing.ts';

type CoverEditorProps = CoverListProps & {
  url: string;
  size: number;
  framing: Framing;
  /** Without it the image cannot be moved or scaled. */
  on_frame?(framing: Framing): void;
};

const ZOOM_STEP = 1 / 8;

/** Lets the user choose and frame a square image. */
export function CoverEditor({ url, size, framing, on_frame, ...list }: CoverEditorProps) {
  const text = useText();
  const zoom_to = (scale: number) => on_frame?.({ ...framing, scale: clamp(scale, 1, MAX_SCALE) });
  const zoom_button = (icon: string, label: string, step: number) => (
    <button type="button" aria-label={text(label)} {...on_each_press(() => zoom_to(framing.scale + step))}>
      <Icon id={icon} size={13} />
    </button>
  );
  return (
    <div className="cover-editor" style={{ width: size }}>
      <CropView {...{ url, size, framing, on_frame }} />
      <div className="cover-tools">
        <CoverList {...list} />
        {on_frame && (
          <div className="cover-scale">
            {zoom_button('#icon_zoom_out', 'properties_panel/shrink', -ZOOM_STEP)}
            <input
              type="range"
              aria-label={text('properties_panel/expand')}
              min={1}
              max={MAX_SCALE}
              step={0.01}
              value={framing.scale}
              onChange={({ currentTarget }) => zoom_to(currentTarget.valueAsNumber)}
            />
            {zoom_button('#icon_zoom_in', 'properties_panel/expand', ZOOM_STEP)}
          </div>
        )}
      </div>
    </div>
  );
}
