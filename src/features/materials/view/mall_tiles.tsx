/*
 * Draws the mall's two kinds of tile. A theme's tile hands the theme to the list controller, while
 * a material's tile opens the sub-dialog for collecting, as long as the frame limit is not
 * reached. What marks a material as collected comes from the item itself and from the chosen items
 * in the dialog state.
 */
import { memo } from 'react';
import { report_material_button_click } from '#app/reports/analytics.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { num_of_frames } from '../dialog/dialog_store.ts';
import { material_display_name } from '../material_item.ts';
import { type MaterialItem, type MaterialTheme, PAINTER_FRAME_LIMIT } from '../material_library.ts';
import { show_frame_limit } from '../material_toast.ts';
import { MaterialPreview, Thumbnail, useHover } from './material_preview.tsx';
import { useDialogState, useSession } from './session_context.ts';
import { MaterialSound } from './sound_control.tsx';

/**
 * The default stands in for undefined only, so an item without a count shows 0.
 */
export function TimesCollected({ count = 0 }: { count?: number }) {
  const text = useText();
  return <small className="material-used">{text('material_dialog/used', { num: count })}</small>;
}

export function ThemeTile({ theme }: { theme: MaterialTheme }) {
  const { list } = useSession();
  return (
    <li className="material-tile theme">
      <button type="button" className="material-tile-face" onClick={() => list.choose_theme(theme)}>
        <Thumbnail url={theme.cover_url} is_wide />
        <span className="material-name">{material_display_name(theme.name)}</span>
        <TimesCollected count={theme.n_collections} />
      </button>
    </li>
  );
}

/** A material of the mall: it is not chosen, but collected into a group. */
export const MallTile = memo(function MallTile({ item }: { item: MaterialItem }) {
  const text = useText();
  const { store, show_subdialog } = useSession();
  // The tile's item has the mall's id, so it is compared with the mall_id of the chosen items and
  // not with their own id.
  const chosen = useDialogState((state) => state.chosen_items.some(({ mall_id }) => mall_id === item.id));
  const { is_hovered, hover_events } = useHover();
  // Either sign is enough: a material among the chosen items shows as collected even while its own
  // flag is not set. This changes the icon and the label only; the button can still be clicked.
  const is_collected = chosen || item.is_collected;
  const collect = () => {
    report_material_button_click('采集', '采集');
    // The store is read at the click, so the tile need not follow the number of frames. Reaching
    // the limit exactly is refused already; with one frame left the sub-dialog still opens.
    if (num_of_frames(store.get()) >= PAINTER_FRAME_LIMIT) show_frame_limit();
    else show_subdialog({ name: 'collect', item });
  };
  // The price is shown only above zero. A missing one becomes NaN, and NaN > 0 is false, so it is
  // left out just like '0'.
  return (
    <li className={class_names('material-tile mall', chosen && 'chosen')} {...hover_events}>
      <div className="material-tile-face">
        <MaterialPreview item={item} is_animated={is_hovered} />
        <span className="material-name">{material_display_name(item.name)}</span>
        <TimesCollected count={item.n_collections} />
      </div>
      {item.file_type === 'AUDIO' && <MaterialSound item={item} />}
      {item.file_type === 'MULTI_IMAGE' && <Icon id="#iconmultiframe" size={20} class_name="material-mark" />}
      {Number(item.price) > 0 && <span className="material-price">${item.price}</span>}
      <button
        type="button"
        className="material-collect"
        aria-label={text(`material_dialog/content/${is_collected ? 'collected' : 'collect'}`)}
        onClick={collect}
      >
        <Icon id={is_collected ? '#iconbaise1' : '#iconicn_sucaishangchang'} size={16} />
      </button>
    </li>
  );
});
